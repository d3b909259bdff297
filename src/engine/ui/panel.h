#pragma once

#include "engine/ui/graphic.h"

// A drawn shape: a rectangle with round corners, a border and a shadow, sharp in every size.
class Panel : public Graphic {
public:
    float Radius() const { return radius; }              // of the corners, up to half the shorter side
    void SetRadius(float next) { Change(radius, next); }
    float Border() const { return border; }              // its width, inwards
    void SetBorder(float next) { Change(border, next); }
    Color BorderColor() const { return borderColor; }
    void SetBorderColor(Color next) { Change(borderColor, next); }
    Color LowerColor() const { return lowerColor; }      // multiplies the colour at the lower side
    void SetLowerColor(Color next) { Change(lowerColor, next); }
    float Slant() const { return slant; }                // how far the upper side is moved to the right of the lower one
    void SetSlant(float next) { Change(slant, next); }
    float Shadow() const { return shadow; }              // units over which it fades
    void SetShadow(float next) { Change(shadow, next); }
    Color ShadowColor() const { return shadowColor; }
    void SetShadowColor(Color next) { Change(shadowColor, next); }

    void BuildMesh(UiMesh& mesh) override;

private:
    float radius = 8, border = 0, slant = 0, shadow = 0;
    Color borderColor, lowerColor;
    Color shadowColor{0, 0, 0, 0.5f};
};
