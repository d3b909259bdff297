#pragma once

#include "engine/objects/scene_object.h"

class Renderer;
class TrafficCar;

// Tells a traffic car's shaders whether it brakes, and how much of it is there: it comes out of the distance and melts into it
// again, in place of appearing and vanishing.
class TrafficCarShowing : public Component {
public:
    float appearsWithin = 0.9f;  // s
    float meltsWithin = 40;      // m before the distance at which it leaves
    Ref<Transform> glows;

    float Shown() const;  // 0 to 1

    void Awake();
    void OnEnable();
    void LateUpdate();

private:
    Ref<TrafficCar> car;
    List<Ref<Renderer>> renderers;
    double enabledAt = 0;
    std::optional<uint32_t> told;
};
