// Light for the scene: a sun, lamps, and what surrounds everything.
#pragma once

#include "engine/objects/scene_object.h"
#include "engine/render/material.h"

class CubeTexture;

enum class LightType { Sun, Point, Spot };  // a sun shines along its object's forward axis, from everywhere
enum class LightShadows { Off, Hard, Soft };
// Where there are more lamps than the quality level draws, those per pixel come first and those per vertex last.
enum class LightRenderMode { Auto, PerPixel, PerVertex };

class Light : public Component {
public:
    LightType type = LightType::Sun;
    Color color = Color::White();
    float intensity = 1;
    float range = 10;                           // m; not for a sun
    float angle = 40;                           // of a spot's whole cone
    float innerAngle = 25;                      // within it the light is even
    LightShadows shadows = LightShadows::Soft;  // only suns throw them
    LightRenderMode renderMode = LightRenderMode::Auto;
    bool isWash = false;  // it fades evenly over its range, and spares the ground, which has most of a picture's pixels

    static const std::vector<Light*>& All();  // that are active
    static Light* Sun();                      // the brightest one; null for none

    void OnEnable();
    void OnDisable();
    ~Light() override { OnDisable(); }
};

enum class FogKind { Off, Linear, Exponential, ExponentialSquared };

// Sky, light from all around, and fog. Colours as on the screen.
struct Surroundings {
    Color skyTop = {0.20f, 0.42f, 0.75f, 1};
    Color skyHorizon = {0.72f, 0.82f, 0.90f, 1};
    Color ground = {0.33f, 0.33f, 0.32f, 1};  // what one sees below the horizon, and in reflections from there
    float skyIntensity = 1;
    float clouds = 0.45f;           // 0 to 1: how much of the sky
    float ambientIntensity = 1.1f;  // light from the sky and the ground
    float reflectionIntensity = 1;
    Ref<CubeTexture> reflection;  // what is mirrored where no probe holds; empty: these colours
    float lightBoxes = 0;  // how bright: long lamps overhead, as in a hall, that only reflections show
    float darkness = 0;    // 0 to 1: how many lamps are on by themselves, in windows say
    Ref<Material> sky;     // empty: the engine's own sky of these colours

    FogKind fog = FogKind::ExponentialSquared;
    Color fogColor = {0.72f, 0.80f, 0.88f, 1};
    float fogDensity = 0.0016f;
    float fogStart = 0, fogEnd = 300;  // m, for linear fog
};

// Those of a scene. Without one the defaults hold.
class Environment : public Component, public Surroundings {
public:
    static const Surroundings& Current();
    static Environment* Holding();  // the one that was enabled last; null for none
    void OnEnable();
    void OnDisable();
    ~Environment() override { OnDisable(); }
};
