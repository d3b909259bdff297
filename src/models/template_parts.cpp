#include "models/template_parts.h"

#include "engine/assets/content.h"
#include "engine/physics/collider.h"

SceneObject& BeginTemplate(std::string name) { return *Life::Begin(std::move(name), nullptr, nullptr); }

SceneObject& AddPart(SceneObject& parent, std::string name, std::string_view layer) {
    SceneObject& part = *Life::Begin(std::move(name), parent.transform, nullptr);
    part.layer = LayerNamed(layer);
    return part;
}

SceneObject& AddCopy(SceneObject& parent, const SceneObject& original) {
    Copies by;
    return *Life::Copy(original, parent.transform, nullptr, by);
}

SceneObject& AddCopy(SceneObject& parent, const std::string& templateName, const Json& set) {
    if (set.IsNull()) return AddCopy(parent, *NamedAsset<SceneObject>(templateName));
    const Ref<SceneObject> changed =
        MakeContent(Json::MakeObject({{"template", templateName}, {"set", set}}), parent.name).As<SceneObject>();
    SceneObject& copy = AddCopy(parent, *changed);
    Life::End(*changed);
    return copy;
}

void AddTrigger(SceneObject& part, Vector3 center, Vector3 size) {
    const Ref<BoxCollider> box = part.Add<BoxCollider>();
    box->SetTrigger(true);
    box->SetCenter(center);
    box->SetSize(size);
}
