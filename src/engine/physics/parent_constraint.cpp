#include "engine/physics/parent_constraint.h"

DESCRIBE(ParentConstraint) {
    FIELD(source);
    FIELD(translationOffset);
    FIELD(rotationOffset);
    FIELD(translationAxes);
    FIELD(followsRotation);
}

void ParentConstraint::LateUpdate() {
    if (!source) return;
    const Vector3 inWorld = source->ToWorld(translationOffset);
    const Vector3 wanted = transform->Parent() ? transform->Parent()->ToLocal(inWorld) : inWorld;
    const Vector3 present = transform->LocalPosition();
    transform->SetLocalPosition(present + (wanted - present) * translationAxes);
    if (followsRotation) transform->SetRotation(source->Rotation() * rotationOffset);
}
