// The bars that warn of the police.
#pragma once

#include "engine/ui/slider.h"

// Fills while the player drives on the hard shoulder.
class EmergencyLaneHeatUI : public Component {
public:
    Ref<SceneObject> root;
    Ref<Slider> heatSlider;
    float lingerAfterExit = 1;  // s

    void Update();
};

// How near to a bust the police are that he has drawn there.
class EmergencyLanePoliceAlertUI : public Component {
public:
    Ref<SceneObject> root;
    Ref<Slider> bustedSlider;

    void Update();
};

// The graphic beside it swings between two colours.
class GraphicColorPingPong : public Component {
public:
    Color colorA{1, 0, 0, 1}, colorB{70 / 255.f, 76 / 255.f, 1, 1};
    float halfPeriod = 0.5f;  // s

    void OnEnable();
    void Update();

private:
    Ref<Graphic> graphic;
    double startTime = 0;
};

// A bar that never looks empty.
class InRaceBarSlider : public Slider {
public:
    void Set(float input, bool sendCallback = true) override {
        Slider::Set(std::max(input, Lerp(Least(), Most(), 0.1f)), sendCallback);
    }
};
