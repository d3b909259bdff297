#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

// On a panel that covers an edge of the screen. The menu's cameras show the car in what all such panels leave free.
class CameraFrameBlocker : public Component {
public:
    enum class Edge { Left, Right, Bottom, Top };
    Edge edge = Edge::Left;

    // In pixels from the lower left corner; none while no blocker is shown. With `shownPose`, screens that are still sliding in
    // count as if they had arrived.
    static std::optional<Rect> TryGetFreeArea(bool shownPose);

    void OnEnable();
    void OnDisable();

private:
    bool IsShown() const;
    std::optional<Bounds> TryGetScreenRect() const;  // round all that it draws
    std::optional<Bounds> MeasureShown(const Transform* from) const;
};
