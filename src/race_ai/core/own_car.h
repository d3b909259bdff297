// The car that is driven: its measures, its pedals, and the pushes that the driver gives it.
#pragma once

#include "race_ai/core/driver_part.h"

class Collider;
class RigidBody;
class Torvex_CarController;
class Torvex_Inputs;

namespace RaceAI {

class OwnCar : public DriverPart {
public:
    explicit OwnCar(RivalDriver& driver);

    Ref<Torvex_CarController> controller;
    Ref<RigidBody> body;
    Ref<Torvex_Inputs> inputs;  // as written last

    float width = 0, halfLength = 0, wheelbase = 0;  // m
    float maxSteerAngleDeg = 40;

    // As the step found it
    Vector3 position, forward, right, up;
    Vector3 ahead;  // forward, seen from above

    Vector3 pushed;  // m/s: all that AddVelocityChange has ever added, to tell the driver's own doing from a knock

    void Find();
    void Measure();
    void Locate();
    void RememberAids();
    void TakeControl();
    void RestoreAids();

    float HalfWidth() const { return width / 2; }
    float CrabSweptWidthMargin() const;  // m that the body sweeps beyond its width at the largest crab angle
    float TopSpeedKmh() const;
    float SpeedKmh() const;  // negative backwards
    Vector3 Velocity() const;
    float YawRate() const;  // rad/s
    bool Owns(const Collider& collider) const;
    const List<Ref<Collider>>& Solids();  // its colliders that are no triggers

    void Drive(float throttle, float brake, float steer);
    void AddVelocityChange(Vector3 change);
    void SetYawRate(float rate);
    void Accelerate(Vector3 acceleration);
    void AccelerateTurn(Vector3 angularAcceleration);
    void BringUpTo(float speedKmh);  // at once, along the road; nothing when it is faster already

private:
    std::optional<List<Ref<Collider>>> solids;
    List<float> ownSteerSpeeds;  // of its axles
    bool ownCounterSteering = false, ownSteeringLimiter = false;
};

}  // namespace RaceAI
