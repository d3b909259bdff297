#include "engine/animation/pose.h"

#include "engine/objects/transform.h"

DESCRIBE(Pose) {
    FIELD(position);
    FIELD(rotation);
}

namespace {

Pose PoseBelow(const Transform* ancestor, const Transform* object) {
    Pose pose;
    for (; object != ancestor; object = object->Parent()) pose = Pose{object->LocalPosition(), object->LocalRotation()} * pose;
    return pose;
}

// What turns a direction of the space into one of the object's parent.
Quaternion ToParentOf(const Transform& object, const Transform& space) {
    return object.LocalRotation() * PoseIn(space, object).rotation.Inverse();
}

}  // namespace

Pose PoseIn(const Transform& space, const Transform& object) {
    const Transform* common = &space;
    while (common && !object.IsChildOf(common)) common = common->Parent();
    return PoseBelow(common, &space).Inverse() * PoseBelow(common, &object);
}

void SetRotationIn(const Transform& space, Transform& object, Quaternion rotation) {
    object.SetLocalRotation(ToParentOf(object, space) * rotation);
}

void TranslateIn(const Transform& space, Transform& object, Vector3 by) {
    object.SetLocalPosition(object.LocalPosition() + ToParentOf(object, space) * by);
}
