#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

// A tunnel, for what drives through it: between its two ends lamps take the place of sun and sky, also on the levels of quality
// that have no shadows. It may bend by up to a right angle. A picture knows only the one that is nearest to its camera.
class Roof : public Component {
public:
    static constexpr float kTwilight = 16;  // m from an end over which the daylight fades; Scene.glsl has it too

    Ref<Transform> entrance, exit;  // both look inwards
    float halfWidth = 20;           // m
    Color light = Color::White();   // of its lamps

    static const Roof* NearestTo(Vector3 place);  // null for none
    static float CoverAt(Vector3 place);          // 0 in the open, 1 deep inside

    std::array<Plane, 2> Ends() const;
    Vector3 Middle() const { return (entrance->Position() + exit->Position()) / 2; }
    float Reach() const { return Distance(entrance->Position(), Middle()) + halfWidth; }  // m: all of it lies within

    void OnEnable();
    void OnDisable();
    ~Roof() override { OnDisable(); }
};
