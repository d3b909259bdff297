#pragma once

#include "engine/ui/graphic.h"

// A scale of short bars on a circle, lit from its start up to a value.
class SegmentedArc : public Graphic {
public:
    SegmentedArc() { raycastTarget = false; }

    float fromAngle = -120, toAngle = 120;  // degrees from the top, to the right
    int segments = 32;
    Vector2 segmentSize{4, 9};  // units along the circle, and inwards from it
    Color unlitColor{1, 1, 1, 0.18f};
    float warningFrom = 1;      // share of the scale from which on it has the warning colour
    Color warningColor{1, 0.32f, 0.32f, 1};

    void SetPart(float part) { Change(lit, RoundToInt(Clamp01(part) * static_cast<float>(segments))); }
    void BuildMesh(UiMesh& mesh) override;

private:
    int lit = 0;
};
