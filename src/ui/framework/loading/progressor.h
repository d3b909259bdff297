// Shows how far something is, from 0 to 100.
#pragma once

#include "engine/objects/component.h"

class Label;
class Picture;

class Progressor : public Component {
public:
    Ref<Picture> fill;
    Ref<Label> percentText;  // may be empty
    float speed = 240;       // percent a second at which the bar follows

    float Value() const { return value; }
    void SetValue(float percent, bool instantly = false);
    void Update();

private:
    void Draw();

    float value = 0, shown = 0;
};
