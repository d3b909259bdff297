// How the camera of a customization screen stands when the screen opens, and how it gets back there.
#pragma once

#include "engine/events/event.h"
#include "engine/math/curve.h"
#include "engine/ui/pointer_event.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/garage_store/garage/cameras/orbit_pose.h"

// These cameras move like their rig blends.
class CustomizationCamEase {
public:
    static Curve CurveOf(const Component& camera);  // without keys where there is no rig above it
    static float Evaluate(const Curve& curve, float t) { return Clamp01(curve.Keys().size() < 2 ? t : curve.At(Clamp01(t))); }
};

// Points the camera beside it at a part of the active car.
class CustomizationCamFollowTargetSetter : public Component {
public:
    Ref<Transform> target;  // an empty object, which is moved to the part
    CustomizationType customizationType = CustomizationType::BodyColor;

    void SetFollowTarget();
};

class CustomizationCamValueSetter : public Component {
public:
    CustomizationCamState customizationCamState = CustomizationCamState::BodyColor;  // its screen
    float xCamValue = 0, yCamValue = 0;                                              // degrees round the car, and above it
    float camFieldOfView = 40;
    float reselectBlendTime = 0.5f;  // s back there, when the open screen is chosen again
    bool resetAimOffset = false;
    Ref<CustomizationCamFollowTargetSetter> customizationCamFollowTargetSetter;  // none: it stays on the whole car

    void OnEnable();
    void Update();
    void OnDisable();

private:
    void OnScreenSelected(CustomizationCamState state);
    void ApplyOpeningPose(float share);

    OrbitPose from, written;
    std::optional<float> easeElapsed;  // s; none while it is not on its way
    Subscriptions subscriptions{this};
};

// Tells of every click on its object, also of those that a toggle there ignores.
class TabClickRelay : public Component, public PointerClickHandler {
public:
    Event<> Clicked;

    void OnPointerClick(PointerEvent&) override { Clicked(); }
};

// A click on the tab of the screen that is open already puts its camera straight again.
class CustomizationCamReselectButton : public Component {
public:
    Ref<SceneObject> tabButton;  // empty where the screens are not there

    void OnTabClicked();

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    Ref<TabClickRelay> relay;
};
