/*
 * Turns touches into values for an input device: a button that is either 0 or 1, and a wheel whose
 * angle becomes a stick axis. The wheel's pointer events only note where the finger is; Update
 * does the turning, once a frame. It sends before it redraws, and it reads the angle back from the
 * picture, so the value sent is the one that the previous frame drew.
 */
#include "ui/race/on_screen_buttons.h"

#include "engine/math/numbers.h"

DESCRIBE(CustomOnScreenButton) {}
DESCRIBE(RotatingOnScreenButton) {
    FIELD(steeringWheel);
    FIELD(maxAngle);
    FIELD(wheelFreeSpeed);
    FIELD(centerDeadZoneRadius);
}

void CustomOnScreenButton::OnPointerDown(PointerEvent&) {
    // Only the first finger sends 1 and only the last one to leave sends 0; a second finger in
    // between changes nothing.
    if (counter++ == 0) SendValue(1);
}
void CustomOnScreenButton::OnPointerUp(PointerEvent&) {
    // The test for more than 0 keeps a late release, after OnDisable has cleared the count, from
    // making it negative.
    if (counter > 0 && --counter == 0) SendValue(0);
}
void CustomOnScreenButton::OnDisable() {
    counter = 0;  // nobody will tell of the fingers that are still on it
    OnScreenControl::OnDisable();
}

// --- the steering wheel ---

void RotatingOnScreenButton::OnEnable() {
    wheelRect = static_cast<RectTransform*>(steeringWheel->transform);
    wheelCenter = {wheelRect->Position().x, wheelRect->Position().y};
}

void RotatingOnScreenButton::OnDisable() {
    isHold = false;
    OnScreenControl::OnDisable();
}

void RotatingOnScreenButton::OnPointerDown(PointerEvent& event) {
    isHold = true;
    touchPos = event.position;
    // Taking hold turns nothing: only movement from this angle on counts.
    wheelTempAngle = FingerAngle();
}
void RotatingOnScreenButton::OnDrag(PointerEvent& event) { touchPos = event.position; }
void RotatingOnScreenButton::OnPointerUp(PointerEvent&) { isHold = false; }

float RotatingOnScreenButton::FingerAngle() const {
    const Vector2 way = touchPos - wheelCenter;
    return Angle(Vector3::Up(), {way.x, way.y, 0});
}

void RotatingOnScreenButton::Follow() {
    wheelCenter = {wheelRect->Position().x, wheelRect->Position().y};
    const float angle = FingerAngle();
    if (Distance(touchPos, wheelCenter) > centerDeadZoneRadius) {
        const float turned = angle - wheelTempAngle;
        // FingerAngle has no sign, so the side decides. Clockwise on the right, 80 to 100 degrees
        // gives +20; clockwise on the left, 100 to 80 gives -20, which is negated to +20 as well.
        wheelAngle = Clamp(wheelAngle + (touchPos.x > wheelCenter.x ? turned : -turned), -maxAngle, maxAngle);
    }
    wheelTempAngle = angle;  // also within the dead zone: leaving it is no jump
}

void RotatingOnScreenButton::Update() {
    if (isHold) {
        Follow();
    } else if (!Approximately(wheelAngle, 0)) {
        // With a speed of 20, a wheel let go at 50 passes 30 and 10 and then lands on exactly 0.
        // The picture follows in the next frame, which takes neither branch.
        if (std::abs(wheelAngle) <= wheelFreeSpeed) {
            wheelAngle = 0;
            return;
        }
        wheelAngle = MoveTowards(wheelAngle, 0, wheelFreeSpeed);
    }
    SendSteeringInput();
    wheelRect->SetLocalAngles({0, 0, -wheelAngle});
}

// Actions read a stick's axis from 0.125 to 0.925 as 0 to 1: so every turn of the wheel counts.
void RotatingOnScreenButton::SendSteeringInput() {
    float angle = wheelRect->LocalAngles().z;
    // A turn to the right may read as 315 rather than -45. It becomes -45, so steering is 0.5 and
    // 0.525 is sent; a full 90 degrees sends 0.925.
    if (angle > 180) angle -= 360;
    const float steering = angle / -90;
    SendValue(0.8f * steering + (steering > 0 ? 0.125f : -0.125f));
}
