#pragma once

#include "engine/objects/scene_object.h"

// Keeps its object where it would be as a child of another one. Each frame, after the updates, while it is enabled.
class ParentConstraint : public Component {
public:
    Ref<Transform> source;
    Vector3 translationOffset;  // in the source's frame
    Quaternion rotationOffset;
    Vector3 translationAxes = Vector3::One();  // of its real parent: 1 follows, 0 is left alone
    bool followsRotation = true;

    void LateUpdate();
};
