// Spots that the game's own shaders light with, apart from the engine's lamps: for garages and showrooms.
#pragma once

#include "engine/objects/component.h"

// It shines along its object's forward axis.
class CustomSpotlight : public Component {
public:
    Color color = Color::White();
    float intensity = 1;
    float spotAngle = 30, innerSpotAngle = 10;  // degrees
    float range = 10;                           // m

    void OnEnable();
    void OnDisable();
};

// Tells all shaders of the first ten spots, in every frame.
class CustomSpotlightManager : public Component {
public:
    static constexpr int MaxLightCount = 10;
    static Ref<CustomSpotlightManager> Instance();  // made when there is none

    void Register(const Ref<CustomSpotlight>& spot);
    void Unregister(const Ref<CustomSpotlight>& spot) { customSpotlights.Remove(spot); }
    void Update();

private:
    List<Ref<CustomSpotlight>> customSpotlights;
    bool keywordState = false;
};
