#include "engine/render/contact_shadow.h"

#include "engine/render/mesh.h"

DESCRIBE(ContactShadow) {}

Mesh* ContactShadow::DrawnMesh() const {
    static const auto& box = *new Ref<Mesh>(Assets::Load<Mesh>("BoxMesh"));
    return box.Get();
}
