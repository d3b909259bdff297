// What the driver knows of the player's car. False while there is none.
#pragma once

#include "engine/math/shapes.h"
#include "race_ai/perception/footprint.h"

class Collider;
class RigidBody;
class Torvex_CarController;

namespace RaceAI {

class PlayerView : public DriverPart {
public:
    using DriverPart::DriverPart;

    // As the step found it
    Vector3 position, forward, velocity;
    Vector3 offset;             // from the own car to his
    float lead = 0, aside = 0;  // m that he is ahead of the own car and to its right, by its nose
    float speedKmh = 0;
    Sides contact;  // lasts a moment longer than the touch

    float halfLength = 2.3f, halfWidth = 0.95f;  // m from his origin

    explicit operator bool() const { return static_cast<bool>(target); }
    const Ref<Transform>& Target() const { return target; }
    const Ref<RigidBody>& Body() const { return body; }
    void SetTarget(const Ref<Transform>& car);
    void Look();
    void FeelContact(float seconds);

    float HalfLengths() const;  // m between the two origins when the bumpers touch
    float HalfWidths() const;   // and when the sides do
    bool IsNear() const;        // enough to be touching
    bool Owns(const Collider& collider) const;
    std::optional<Footprint> OnLane(float behind, float ahead);  // with the margins of other vehicles

    bool Stands() const { return speedKmh < 5; }  // or nearly
    bool IsTrackable() const;  // he goes where his nose points
    bool IsSliding() const;
    bool HasAxleInTheAir();

private:
    void ListSolids();
    void Measure();
    const std::optional<Bounds>& BodyBox();  // around his solid colliders, in his body's space

    Ref<Transform> target;
    Ref<RigidBody> body;
    Ref<Torvex_CarController> controller;
    bool controllerMissed = false;
    List<Ref<Collider>> solids;
    double listAgainAt = 0;
    std::optional<Bounds> bodyBox;
    int collidersInBox = -1;
    float contactReleaseTimer = 0;  // s
};

}  // namespace RaceAI
