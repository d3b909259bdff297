#pragma once

#include "engine/math/vector.h"

class Transform;

// A place and a rotation, without a scale.
struct Pose {
    Vector3 position;
    Quaternion rotation;
    bool operator==(const Pose&) const = default;

    Vector3 operator*(Vector3 point) const { return position + rotation * point; }
    Pose operator*(const Pose& inner) const { return {*this * inner.position, rotation * inner.rotation}; }
    Pose Inverse() const {
        const Quaternion back = rotation.Inverse();
        return {back * -position, back};
    }
    Pose Mirrored() const {
        return {position * Vector3{-1, 1, 1}, {rotation.x, -rotation.y, -rotation.z, rotation.w}};
    }  // at x = 0
};

// Where an object stands in another one's space. Only what lies between the two in their tree counts, so it is as exact
// kilometres from the origin as at it. Scales are left out.
Pose PoseIn(const Transform& space, const Transform& object);
void SetRotationIn(const Transform& space, Transform& object, Quaternion rotation);
void TranslateIn(const Transform& space, Transform& object, Vector3 by);
