#pragma once

#include "engine/ui/graphic.h"

// A glow along the edges of its rectangle, which fades towards a round outline within. Each side has its own colour.
class ScreenEdgeFadeGraphic : public Graphic {
public:
    ScreenEdgeFadeGraphic() { raycastTarget = false; }

    float bandRatio = 0.15f;    // its width, of the shorter side
    float roundness = 1;        // of the outline: 1 an ellipse, 0 nearly the rectangle
    float cornerSpread = 0.3f;  // of the width: how far the colours of the sides reach
    float falloffPower = 2;
    Color colorLeft, colorRight;
    float midAlpha = 1;

    void SetColors(Color left, Color right, float middle);
    void SetAlpha(float alpha) { SetTint(Color::White().WithAlpha(alpha)); }  // the mesh stays as it is

    void BuildMesh(UiMesh& mesh) override;

private:
    Color ColorAtX(float x, Rect rect, float band) const;
};
