#include "engine/animation/two_bones.h"

Vector3 MiddleJoint(Vector3 root, Vector3 target, Vector3 hint, float firstLength, float secondLength) {
    const float reach = std::max(std::min(Distance(root, target), firstLength + secondLength), 1e-4f);
    const Vector3 way = (target - root).Normalized(), bend = ProjectOnPlane(hint - root, way).Normalized();
    const float along = (reach * reach + firstLength * firstLength - secondLength * secondLength) / (2 * reach);
    return root + way * along + bend * std::sqrt(std::max(0.f, firstLength * firstLength - along * along));
}
