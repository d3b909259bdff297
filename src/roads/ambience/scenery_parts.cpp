/*
 * Swings objects round each frame and runs a clock from 0 to 1 that hands each new value to its
 * event.
 */
#include "roads/ambience/scenery_parts.h"

#include "engine/math/random.h"
#include "engine/render/camera.h"

DESCRIBE(Billboard) { FIELD(cam).MayBeEmpty(); }
DESCRIBE(Rotate) {}
DESCRIBE(DisableGizmos) {}

DESCRIBE(Timer) {
    FIELD(timerMin);
    FIELD(timerMax);
    FIELD(timer);
    FIELD(randomStart);
    FIELD(timerEvent);
}

DESCRIBE(LandmarkPlaceholder) {
    FIELD(landmarkName);
    FIELD(realSizeMeters);
    FIELD(note);
}

void Billboard::Start() {
    if (!cam) cam = Camera::Main();
}

void Billboard::LateUpdate() {
    // It copies the camera's direction rather than looking at its position, so boards seen by one
    // camera stay parallel.
    if (cam) transform->SetRotation(Quaternion::LookRotation(cam->transform->Forward()));
}

void Rotate::Update() {
    constexpr float kDegreesASecond = 10;
    transform->Rotate({0, kDegreesASecond * Time::Delta(), 0});
}

void Timer::SetTheTime(float value) {
    // What overshoots is dropped: 1.02 becomes 0, while exactly 1 is still told.
    time = value > 1 ? 0 : value;
    timerEvent(time);
}

void Timer::Start() {
    timer = Random::Range(timerMin, timerMax);
    if (randomStart) SetTheTime(Random::Value());
}

void Timer::Update() { SetTheTime(time + Time::Delta() / timer); }
