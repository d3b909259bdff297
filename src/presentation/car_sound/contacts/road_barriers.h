#pragma once

#include "engine/objects/scene_object.h"

// Beside the collider of a road's barriers: tells what they are made of.
class RoadBarriers : public Component {
public:
    List<Vector3> railed;  // points of the road's middle that have guard rails at both sides
    float halfWidth = 0;   // m from the middle to them

    bool IsConcreteAt(Vector3 point) const;
};
