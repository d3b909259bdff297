/*
 * Keeps a wanted yaw, pitch and distance and moves the seen ones smoothly after them. LateUpdate
 * reads the devices first, then adds the idle turn, smooths, and places the camera from the seen
 * values. It runs on unscaled time, so slowing the game's clock does not slow it.
 */
#include "engine/camera/orbit_camera.h"

#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/time/clock.h"
#include "engine/ui/pointer_event.h"

DESCRIBE(OrbitCamera) {
    Order(1000);  // when everything has moved
    FIELD(target).MayBeEmpty();
    FIELD(focus);
    FIELD(yaw);
    FIELD(pitch);
    FIELD(lowestPitch);
    FIELD(highestPitch);
    FIELD(distance);
    FIELD(nearest);
    FIELD(farthest);
    FIELD(dragTurn);
    FIELD(stickTurn);
    FIELD(smoothTime);
    FIELD(idleTurn);
    FIELD(idleAfter);
    Operation("SetDistance", &OrbitCamera::SetDistance);
}

void OrbitCamera::OnEnable() {
    seenYaw = yaw, seenPitch = pitch, seenDistance = distance;
    // Starting at the limit lets the idle turn set in without the usual wait.
    idle = idleAfter;
}

void OrbitCamera::SetDistance(float metres) { distance = Clamp(metres, nearest, farthest); }

void OrbitCamera::Turn(Vector2 degrees) {
    if (degrees == Vector2()) return;
    yaw += degrees.x;
    pitch = Clamp(pitch + degrees.y, lowestPitch, highestPitch);
    idle = 0;
}

void OrbitCamera::Listen() {
    if (Ref<InputDevice> screen = InputDevices::Current("Touchscreen")) {
        bool down = screen->Read<bool>("press");
        // Decided at the press alone: a finger that comes down on the interface turns nothing
        // until it is lifted, even when it slides off.
        if (down && !wasDown) dragging = !Pointers::IsOverInterface();
        if (down && dragging) {
            Vector2 moved = screen->Read<Vector2>("delta") * (dragTurn / static_cast<float>(Window::Height()));
            Turn({moved.x, -moved.y});
        }
        wasDown = down;
    }
    float closer = 0;  // notches of the wheel
    if (Ref<InputDevice> pad = InputDevices::Current("Gamepad")) {
        Vector2 stick = pad->Read<Vector2>("rightStick") * (stickTurn * Time::UnscaledDelta());
        Turn({stick.x, -stick.y});
        closer += (pad->Read<float>("rightTrigger") - pad->Read<float>("leftTrigger")) * Time::UnscaledDelta() * 10;
    }
    if (Ref<InputDevice> mouse = InputDevices::Current("Mouse"); mouse && !Pointers::IsOverInterface(UiPointer::kMouse))
        closer += mouse->Read<Vector2>("scroll").y;
    // A notch takes a tenth off: 6 m become 5.4, then 4.86. Idle is not reset, so coming closer
    // does not stop the idle turn.
    SetDistance(distance * std::pow(0.9f, closer));
}

void OrbitCamera::LateUpdate() {
    if (!target) return;
    const float seconds = Time::UnscaledDelta();
    Listen();
    idle += seconds;
    // The turn grows over one second: half a second past the limit it runs at 3 of its 6 degrees
    // per second.
    if (idle > idleAfter) yaw += idleTurn * seconds * Clamp01(idle - idleAfter);

    // The exponential makes two short frames cover as much as one long one.
    const float share = smoothTime > 0 ? 1 - std::exp(-seconds / smoothTime) : 1;
    seenYaw = Lerp(seenYaw, yaw, share);
    seenPitch = Lerp(seenPitch, pitch, share);
    seenDistance = Lerp(seenDistance, distance, share);
    const Quaternion side = Quaternion::Euler(seenPitch, seenYaw, 0);
    transform->SetPose(target->Position() + focus - side * Vector3::Forward() * seenDistance, side);
}
