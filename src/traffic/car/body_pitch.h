#pragma once

// The spring by which a traffic car's nose dives when it brakes and lifts when it pulls away. Angles in degrees.
class BodyPitch {
public:
    float brakeDivePerAccel = 0.3f, accelSquatPerAccel = 0.2f;  // for each m/s²
    float maxBodyPitch = 2.5f;                                  // the spring may swing half as far again
    float bodyPitchFrequency = 1.8f;                            // Hz
    float bodyPitchDampingRatio = 0.4f;
    float bodyPitchMaxDistance = 120;  // m from the player; further off it rests

    void Reset(float speed);
    void Sample(float speed, float seconds);  // each physics step
    void Release(float speed);                // instead, while the car is a wreck
    void Swing(float playerDistanceSqr, float seconds);
    float Angle() const { return angle; }  // positive: nose down

private:
    float angle = 0, velocity = 0, target = 0;
    float lastSpeed = 0;
};
