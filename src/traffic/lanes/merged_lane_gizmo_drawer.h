#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

// For authors, on the lane root: draws the lanes whose points are objects over the picture.
class MergedLaneGizmoDrawer : public Component {
public:
    static constexpr float SphereRadius = 0.35f;  // m
    static constexpr Color LaneColor = {1, 0, 0, 1};
    static constexpr Color SphereColor = {1, 0.9216f, 0.0157f, 1};

    bool showGizmos = true;

    void LateUpdate();

private:
    List<Ref<Transform>> lanes;
};

List<Vector3> ChildPositions(const Transform& parent);
// Balls joined by lines, for one frame; nothing for fewer than two.
void DrawLanePoints(const List<Vector3>& points, float radius, Color ballColor, Color lineColor);
