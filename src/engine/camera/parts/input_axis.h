#pragma once

#include "engine/objects/scene_object.h"

// An angle or a zoom of a camera that the player may change.
struct InputAxis {
    float value = 0;
    float center = 0;  // where it is at home
    Vector2 range{-180, 180};
    bool wrap = false;  // it goes round, in place of stopping at the ends

    float Clamped(float wanted) const {
        return wrap ? range.x + Repeat(wanted - range.x, range.y - range.x) : Clamp(wanted, range.x, range.y);
    }
    void Set(float wanted) { value = Clamped(wanted); }
};

class IInputAxisOwner {
public:
    virtual ~IInputAxisOwner() = default;
    virtual InputAxis* FindAxis(std::string_view name) = 0;  // null when it has none of that name
};

// Lets the devices move the axes of the parts beside it, while their camera is live.
class InputAxisController : public Component {
public:
    struct Input {
        std::string name;        // of the axis: "Look Orbit X", "Look Orbit Y", "Orbit Scale", "Look X", "Look Y"
        std::string control;     // "<Touchscreen>/delta/x"
        float scale = 1;         // from the control's unit to the axis's
        float gain = 1;          // on top of it, for whoever gates the input
        bool perSecond = false;  // the control tells a speed, as a stick does; otherwise a way, as a pointer does
    };
    List<Input> inputs;

    void Update();
};
