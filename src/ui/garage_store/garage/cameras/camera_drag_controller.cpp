#include "ui/garage_store/garage/cameras/camera_drag_controller.h"

#include "engine/camera/parts/orbital_follow.h"
#include "engine/camera/parts/pan_tilt.h"
#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/text/words.h"
#include "engine/ui/pointer_event.h"
#include "foundation/events/hubs.h"

DESCRIBE(StateDrivenCameraDragController) {
    Order(-1);  // before the inputs are read
    FIELD(ignoreUiClicks);
    FIELD(dragThresholdPixels);
    FIELD(horizontalMultiplier);
    FIELD(verticalMultiplier);
    FIELD(zoomMultiplier);
    FIELD(degreesPerScreenWidth);
    FIELD(pinchZoomExponent);
    FIELD(clampVerticalToCeiling);
    FIELD(ceilingWorldY);
    FIELD(idleRotationEnabled);
    FIELD(idleRotationDelay);
    FIELD(idleRotationEaseTime);
    FIELD(idleRotationDegreesPerSecond);
}

DESCRIBE(PositionComposerZoom) {
    FIELD(RadialAxis);
    FIELD(resetOnScreen);
    FIELD(ceilingWorldY);
}

void StateDrivenCameraDragController::RefreshBindings() {
    controllers = GetAllInChildren<InputAxisController>(true);
    for (const Ref<OrbitalFollow>& orbit : GetAllInChildren<OrbitalFollow>(true))
        if (!authoredVerticalRanges.Contains(orbit)) authoredVerticalRanges[orbit] = orbit->verticalAxis.range;
    ApplyGains();
}

void StateDrivenCameraDragController::Update() {
    if (clampVerticalToCeiling) KeepBelowCeiling();
    ReadPointer();
    const Ref<InputDevice> pad = InputDevices::Current("Gamepad");
    isSteeredByStick = pad && pad->Read<Vector2>("rightStick") != Vector2();
    ApplyGains();
    if (wasPressed || isSteeredByStick) ResetIdleRotation();
    else if (idleRotationEnabled) RotateWhileIdle(Time::Delta());
}

// --- the player's hand ---

// The mouse drives a touch, so one device tells of both.
void StateDrivenCameraDragController::ReadPointer() {
    const InputDevice& screen = *InputDevices::Current("Touchscreen");
    const bool pressed = screen.Read<bool>("press");
    const Vector2 pointer = screen.Read<Vector2>("position");
    if (!std::exchange(wasPressed, pressed) && pressed && !(ignoreUiClicks && Pointers::IsOverInterface())) {
        gesture = Gesture::Press;
        pointerDownPosition = pointer;
    }
    if (gesture == Gesture::None || Pinches(pointer)) return;
    if (!pressed) gesture = Gesture::None;
    else if (Distance(pointer, pointerDownPosition) >= dragThresholdPixels) gesture = Gesture::Drag;
}

bool StateDrivenCameraDragController::Pinches(Vector2 pointer) {
    std::vector<TouchState> fingers;
    for (const Control* control : InputDevices::Find("<Touchscreen>/touch*"))
        if (const TouchState touch = control->Touch(); touch.phase == TouchPhase::Began || touch.phase == TouchPhase::Moved)
            fingers.push_back(touch);
    if (fingers.size() < 2) {
        if (gesture != Gesture::Pinch) return false;
        gesture = Gesture::Press;  // the finger that stays must travel the threshold anew
        pointerDownPosition = pointer;
        return false;
    }
    const std::pair ids(fingers[0].id, fingers[1].id);
    const float distance = Distance(fingers[0].position, fingers[1].position);
    if (gesture == Gesture::Pinch && ids == pinchTouchIds && distance > 1 && pinchPreviousDistance > 1)
        Zoom(std::pow(pinchPreviousDistance / distance, pinchZoomExponent));
    gesture = Gesture::Pinch;
    pinchTouchIds = ids;
    pinchPreviousDistance = distance;
    return true;
}

void StateDrivenCameraDragController::Zoom(float ratio) const {
    for (const auto& [orbit, range] : authoredVerticalRanges) orbit->radialAxis.Set(orbit->radialAxis.value * ratio);
    for (const Ref<PositionComposerZoom>& zoom : GetAllInChildren<PositionComposerZoom>(true)) zoom->ScaleZoom(ratio);
}

void StateDrivenCameraDragController::ApplyGains() const {
    for (const Ref<InputAxisController>& controller : controllers)
        for (InputAxisController::Input& input : controller->inputs) input.gain = GainOf(input);
}

float StateDrivenCameraDragController::GainOf(const InputAxisController::Input& input) const {
    if (gesture == Gesture::Pinch) return 0;
    if (Contains(input.name, "Scale") || Contains(input.name, "Z"))  // over a list the wheel scrolls that
        return input.perSecond || !Pointers::IsOverInterface(UiPointer::kMouse) ? zoomMultiplier : 0;
    const float multiplier = Contains(input.name, "X") ? horizontalMultiplier : verticalMultiplier;
    if (input.perSecond) return multiplier;
    if (gesture != Gesture::Drag) return 0;
    const float width = static_cast<float>(std::max(Window::Width(), 1));
    return multiplier * degreesPerScreenWidth / (std::max(horizontalMultiplier, 0.0001f) * LookPointerScale * width);
}

// --- by itself ---

void StateDrivenCameraDragController::KeepBelowCeiling() const {
    for (const auto& [orbit, authored] : authoredVerticalRanges) {
        const Ref<Transform> target = orbit->Get<VirtualCamera>()->FollowTarget();
        const float radius = orbit->radius * orbit->radialAxis.value;
        if (!target || orbit->style != OrbitalFollow::Style::Sphere || radius <= 0.01f) continue;
        const float headroom = ceilingWorldY - target->Position().y;
        const float highest = Clamp(std::asin(Clamp(headroom / radius, -1, 1)) * kToDegrees, authored.x, authored.y);
        orbit->verticalAxis.range.y = highest;
        orbit->verticalAxis.value = std::min(orbit->verticalAxis.value, highest);
    }
}

void StateDrivenCameraDragController::RotateWhileIdle(float seconds) {
    idleTimer += seconds;
    if (idleTimer < idleRotationDelay) return;
    currentIdleRotationSpeed =
        idleRotationDegreesPerSecond * Clamp01((idleTimer - idleRotationDelay) / std::max(idleRotationEaseTime, 0.01f));
    for (const auto& [orbit, range] : authoredVerticalRanges)
        if (orbit->style == OrbitalFollow::Style::Sphere)
            orbit->horizontalAxis.Set(orbit->horizontalAxis.value + currentIdleRotationSpeed * seconds);
}

// --- the zoom at a fixed distance ---

void PositionComposerZoom::Awake() { authoredDistance = Get<PositionComposer>()->cameraDistance; }

void PositionComposerZoom::OnEnable() {
    subscriptions.Add(CarHub::OnSetSelectedCustomizationFromMenuForCamera, Bind<&PositionComposerZoom::OnScreenSelected>(this));
}

void PositionComposerZoom::OnDisable() {
    subscriptions.Clear();
    if (const Ref<PositionComposer> composer = Get<PositionComposer>()) composer->cameraDistance = authoredDistance;
}

void PositionComposerZoom::OnScreenSelected(CustomizationCamState state) {
    if (state == resetOnScreen && !Get<VirtualCamera>()->IsLive()) RadialAxis.value = RadialAxis.center;
}

void PositionComposerZoom::Update() {
    RadialAxis.Set(RadialAxis.value);
    const float wanted = RadialAxis.value * std::max(authoredDistance, DistanceThatShows(heightToShow));
    Get<PositionComposer>()->cameraDistance = std::min(wanted, DistanceBelowCeiling());
}

float PositionComposerZoom::DistanceThatShows(float height) const {
    constexpr float kUncovered = 0.7f;  // of the screen, between the rows of controls
    return height / kUncovered / 2 / std::tan(Get<VirtualCamera>()->lens.fieldOfView / 2 * kToRadians);
}

float PositionComposerZoom::DistanceBelowCeiling() const {
    const Ref<PanTilt> turned = Get<PanTilt>();
    const Ref<Transform> target = Get<VirtualCamera>()->FollowTarget();
    const float rise = turned ? std::sin(turned->tiltAxis.value * kToRadians) : 0;
    if (rise <= 0.01f || ceilingWorldY <= 0 || !target) return INFINITY;
    return std::max(ceilingWorldY - target->Position().y - Get<PositionComposer>()->targetOffset.y, 0.1f) / rise;
}
