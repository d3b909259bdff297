#pragma once

#include "engine/camera/parts/input_axis.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"

class OrbitalFollow;

// On the menu's rig: the player turns its cameras round the car by dragging or with a pad's stick, and zooms by pinching or with
// the wheel. It keeps them below the ceiling, and when he leaves them alone they circle the car.
class StateDrivenCameraDragController : public Component {
public:
    static constexpr float LookPointerScale = 0.1f;  // the `scale` of the inputs that a pointer moves

    bool ignoreUiClicks = true;  // a press on a control is none of the camera's
    float dragThresholdPixels = 8;
    float horizontalMultiplier = 1, verticalMultiplier = 1, zoomMultiplier = 1;
    float degreesPerScreenWidth = 360;
    float pinchZoomExponent = 1;

    bool clampVerticalToCeiling = true;
    float ceilingWorldY = 3;  // m

    bool idleRotationEnabled = true;
    float idleRotationDelay = 5, idleRotationEaseTime = 3;  // s
    float idleRotationDegreesPerSecond = -8;

    bool IsDragging() const { return gesture == Gesture::Drag || isSteeredByStick; }
    float CeilingWorldY() const { return clampVerticalToCeiling ? ceilingWorldY : INFINITY; }
    void RefreshBindings();  // after cameras were added below it
    void ResetIdleRotation() { idleTimer = currentIdleRotationSpeed = 0; }

    void OnEnable() { RefreshBindings(); }
    void Update();

private:
    enum class Gesture { None, Press, Drag, Pinch };

    void ReadPointer();
    bool Pinches(Vector2 pointer);
    void Zoom(float ratio) const;
    void ApplyGains() const;
    float GainOf(const InputAxisController::Input& input) const;
    void KeepBelowCeiling() const;
    void RotateWhileIdle(float seconds);

    List<Ref<InputAxisController>> controllers;
    OrderedMap<Ref<OrbitalFollow>, Vector2> authoredVerticalRanges;
    Gesture gesture = Gesture::None;
    bool wasPressed = false, isSteeredByStick = false;
    Vector2 pointerDownPosition;
    std::pair<int, int> pinchTouchIds;
    float pinchPreviousDistance = 0;  // pixels
    float idleTimer = 0, currentIdleRotationSpeed = 0;
};

// A zoom for a camera that keeps its distance by a PositionComposer.
class PositionComposerZoom : public Component, public IInputAxisOwner {
public:
    InputAxis RadialAxis{1, 1, {0.75f, 1.25f}};                          // factor on the distance
    CustomizationCamState resetOnScreen = CustomizationCamState::Decal;  // entering it, the zoom is at its centre
    float ceilingWorldY = 3.2f;                                          // m; 0: none
    float heightToShow = 0;                                              // m, for which it stands back; 0: as it is authored

    void ScaleZoom(float factor) { RadialAxis.Set(RadialAxis.value * factor); }
    InputAxis* FindAxis(std::string_view name) override { return name == "Orbit Scale" ? &RadialAxis : nullptr; }

    void Awake();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void OnScreenSelected(CustomizationCamState state);
    float DistanceThatShows(float height) const;
    float DistanceBelowCeiling() const;

    float authoredDistance = 0;
    Subscriptions subscriptions{this};
};
