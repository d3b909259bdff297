/*
 * Turns changes of speed into a pitch to aim for, and lets a damped spring carry the angle there.
 * Sample and Release set the aim and remember the speed; Swing moves the angle.
 */
#include "traffic/car/body_pitch.h"

#include "engine/math/numbers.h"
#include "engine/members/describe.h"

DESCRIBE(BodyPitch) {
    FIELD(brakeDivePerAccel);
    FIELD(accelSquatPerAccel);
    FIELD(maxBodyPitch);
    FIELD(bodyPitchFrequency);
    FIELD(bodyPitchDampingRatio);
    FIELD(bodyPitchMaxDistance);
}

void BodyPitch::Reset(float speed) {
    angle = velocity = 0;
    Release(speed);
}

void BodyPitch::Sample(float speed, float seconds) {
    // Braking from 20 to 19.9 m/s within 0.02 s is -5 m/s², which at 0.3 per m/s² aims 1.5 degrees
    // nose down.
    const float acceleration = (speed - lastSpeed) / seconds;
    lastSpeed = speed;
    target = Clamp(-acceleration * (acceleration < 0 ? brakeDivePerAccel : accelSquatPerAccel), -maxBodyPitch, maxBodyPitch);
}

void BodyPitch::Release(float speed) {
    target = 0;
    lastSpeed = speed;
}

void BodyPitch::Swing(float playerDistanceSqr, float seconds) {
    constexpr float kRest = 0.01f, kLongestStep = 0.05f, kOvershoot = 1.5f;
    const float aim = playerDistanceSqr > bodyPitchMaxDistance * bodyPitchMaxDistance ? 0 : target;
    if (aim == 0 && std::abs(angle) < kRest && std::abs(velocity) < kRest) {
        angle = velocity = 0;
        return;
    }
    // A long frame is cut short, as too large a step would make the spring swing ever wider.
    const float step = std::min(seconds, kLongestStep), turn = 2 * kPi * bodyPitchFrequency;
    velocity += step * (turn * turn * (aim - angle) - 2 * bodyPitchDampingRatio * turn * velocity);
    angle = Clamp(angle + step * velocity, -kOvershoot * maxBodyPitch, kOvershoot * maxBodyPitch);
}
