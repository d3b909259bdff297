// Aids that make an ordinary car easier to hold.
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/stability.h"

namespace {

constexpr float kUsualSteeringLock = 40;  // degrees

}  // namespace

// Degrees of steering that belong to a full turn of the driver's wheel now.
float Torvex_Stability::SteeringLock(const Torvex_CarController& car, float steerAngle) const {
    // While the driver steers, the lock follows from the present angle: 12 degrees at an input of
    // 0.3 make 40. Near zero the division would give wild values or fail, so the axle's maximum is
    // used there, or the usual lock without a front axle.
    if (std::abs(car.steerInput_P) > 0.01f) return std::abs(steerAngle / car.steerInput_P);
    return frontAxle ? frontAxle->maxSteerAngle : kUsualSteeringLock;
}

// The wheels on the ground, with what they carry.
Torvex_Stability::Footing Torvex_Stability::FindFooting(Torvex_CarController& car) {
    // HelperStrength and SteeringHelper read this list, so it has to be refilled before either
    // uses it. Clearing it drops the wheels that have left the ground since the last call.
    contacts.clear();
    Footing footing;
    for (const Ref<Torvex_Axle>& axle : car.AxleManager()->Axles()) {
        if (!axle) continue;
        // Counts two wheels for an axle even if a collider is missing; such a wheel weakens the
        // help just like one in the air.
        footing.wheels += 2;
        for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider}) {
            WheelHit hit;
            if (!*wheel || !(*wheel)->WheelCollider() || !(*wheel)->WheelCollider()->GetGroundHit(hit)) continue;
            contacts.push_back({*wheel, hit.point, hit.force});
            footing.load += hit.force;
        }
    }
    return footing;
}

// Fewer wheels on the ground: less help, and at speed still less. It changes gently.
float Torvex_Stability::HelperStrength(int wheels, float speed, float fullSpeed) {
    const int grounded = static_cast<int>(contacts.size());
    float strength = Lerp(minSpeedHelperStrength, maxSpeedHelperStrength, fullSpeed);
    // With a wheel in the air the help shrinks further above the threshold, down to 0.4 of its
    // value once the speed is a whole safety range beyond it. The lower bound of 1 keeps the
    // division from failing on a range of zero.
    if (speed > highSpeedThreshold && grounded < wheels)
        strength *= 1 - 0.6f * Clamp01((speed - highSpeedThreshold) / std::max(highSpeedSafetyRange, 1.f));
    // With three of four wheels down this gives 0.75 to the power of 1.5, about 0.65. The caller
    // returns early without load, so there is at least one axle here and no division by zero.
    strength *= std::pow(static_cast<float>(grounded) / static_cast<float>(wheels), 1.5f);
    // The exchange stores the new count while comparing it with the old one, so the slower rate
    // applies just in the call in which the count changes. With a step of 0.02 s the rates close
    // 24 or 8 percent of the gap.
    const float rate = grounded == std::exchange(previousGroundedWheelCount, grounded) ? 12 : 4;
    const float next = Lerp(previousGroundedScaling, strength, Time::PhysicsDelta() * rate);
    previousGroundedScaling += Clamp(next - previousGroundedScaling, -0.15f, 0.15f);
    return previousGroundedScaling;
}

// Pushes each wheel against the way the car slides and, while it is steered, into the bend.
void Torvex_Stability::SteeringHelper(Torvex_CarController& car) {
    RigidBody& body = *car.Rigid();
    if (body.IsKinematic() || !car.AxleManager()) return;
    const float dt = Time::PhysicsDelta();
    const float speed = car.absoluteSpeed();
    const float weight = body.Mass() * Physics::Gravity().Length();

    const auto [wheels, load] = FindFooting(car);
    // Follows the part of the car's weight that the wheels carry, smoothed over several steps. Off
    // the ground it loses another 12 per second, so the help fades soon after a jump begins.
    wheelForceFactor = Lerp(wheelForceFactor, weight > 0 ? Clamp01(load / weight) : 0, 5.5f * dt);
    if (!car.IsGrounded()) wheelForceFactor = std::max(wheelForceFactor - 12 * dt, 0.f);
    // Also keeps the division by the load below from meeting zero.
    if (wheelForceFactor < 0.1f || load < 0.1f) return;
    const float fullSpeed = fullHelperSpeed > 0 ? Clamp01(speed / fullHelperSpeed) : 0;
    const float scaling = HelperStrength(wheels, speed, fullSpeed);

    const Vector3 right = transform->Right();
    const float sliding = Dot(body.Velocity(), right);  // m/s to the right
    const bool steered = std::abs(car.steerAngle) > minSteerAngleForAssist;
    const float ratio =
        steered ? std::copysign(Clamp01(std::abs(car.steerAngle) / SteeringLock(car, car.steerAngle)), car.steerAngle) : 0;
    const float ramp = InverseLerp(steerAssistMinSpeed, steerAssistMaxSpeed, speed);
    for (const Contact& contact : contacts) {
        if (contact.force < 5 + 10 * Clamp01(speed / 100)) continue;
        // A wheel counts in full from a quarter of the car's weight on, which is its even part on
        // four wheels; a lightly loaded one gets less.
        const float share = Clamp01(contact.force / (weight * 0.25f));
        const float gain = contact.force / load * steerHelperStrength * scaling * share * currentStabilityFactor;
        // The forces are remembered by wheel between steps, because each is blended from its own
        // last value.
        WheelForces& forces = wheelForces[contact.wheel];
        // The minus sign turns the push against the slide. The factor falls from 2.5 at rest to
        // 1.8 at full helper speed.
        const Vector3 lateral = right * (-sliding * gain * (2.5f - 0.7f * fullSpeed));
        forces.lateral = Lerp(forces.lateral, lateral, dt * steerHelperForceSmoothing);
        body.AddForceAtPosition(forces.lateral, contact.point);
        if (steered) {
            const Vector3 steer = right * (gain * ratio * ramp * 1.5f * body.Mass());
            forces.steer = Lerp(forces.steer, steer, dt * steerHelperForceSmoothing);
            body.AddForceAtPosition(forces.steer, contact.point);
        } else {
            // Nothing is pushed here; the stored force just fades at twice the rate, so that the
            // next bend doesn't begin with the push of the last one.
            forces.steer = Lerp(forces.steer, Vector3(), 2 * dt * steerHelperForceSmoothing);
        }
    }

    const float damping = 0.1f * steerHelperStrength * wheelForceFactor * scaling * currentStabilityFactor;
    Vector3 turning = body.AngularVelocity();
    // Takes a little of the turning about the vertical axis in each call: with strength and all
    // factors at 1 the damping is 0.1, halved by the last term, so 5 percent goes.
    turning.y *= 1 - damping * Clamp01(currentStabilityFactor * scaling * wheelForceFactor * 0.5f);
    body.SetAngularVelocity(turning);
}

// While the driver catches a slide the front wheels hold less, so that the car doesn't snap to the other side.
void Torvex_Stability::TractionHelper(Torvex_CarController& car) {
    const RigidBody& body = *car.Rigid();
    if (!car.IsGrounded() || body.IsKinematic() || !frontAxle) return;
    const float dt = Time::PhysicsDelta();

    const Vector3 up = transform->Up();
    const Vector3 along = ProjectOnPlane(body.Velocity(), up);
    float target = 1;
    // Below 0.01 m/s the direction of travel means nothing and can't be normalized, so the target
    // stays at full grip.
    if (along.LengthSquared() >= 0.0001f) {
        const float slide =
            std::asin(Clamp(Dot(Cross(transform->Forward(), along.Normalized()), up), -1, 1));  // rad, to the right
        const float steer = frontAxle->steerAngle;
        // Equal signs mean that the front wheels point to the side the car slides to, which is how
        // a slide is caught.
        if (slide * steer > 0) {
            const float fullSpeed = fullHelperSpeed > 0 ? Clamp01(car.absoluteSpeed() / fullHelperSpeed) : 0;
            const float ratio = Clamp01(std::abs(steer) / SteeringLock(car, steer));
            const float intensity = Clamp01(currentStabilityFactor * (0.7f + 0.5f * fullSpeed) * (0.4f + 0.6f * ratio) *
                                            std::abs(body.AngularVelocity().y) * tractionHelperStrength);
            // Full intensity leaves 0.3 of the grip at low speed and 0.15 at full helper speed;
            // half of it at low speed gives 0.65.
            target = Lerp(1, 0.3f - 0.15f * fullSpeed, intensity);
        }
    }
    // Grip is taken away faster than it is given back, and it returns a little faster once the
    // slide is no longer being caught.
    const float rate = target == 1 ? 8 : target < smoothedTractionStiffness ? 10 : 6;
    smoothedTractionStiffness = Lerp(smoothedTractionStiffness, target, dt * rate);
    frontAxle->tractionHelpedSidewaysStiffness = smoothedTractionStiffness;
}

void Torvex_Stability::AngularDragHelper(Torvex_CarController& car) {
    RigidBody& body = *car.Rigid();
    if (body.IsKinematic()) return;
    float damping = car.absoluteSpeed() * angularDragHelperStrength / 1000;
    if (!car.IsGrounded()) damping *= 4;
    // At 100 km/h and a strength of 1 the damping comes to 1, or 4 in the air; it can't pass 10.
    damping = 10 * Clamp01(damping);
    // Wheels that are steered further than the driver asks for are catching a slide: then it stays out of the way.
    const float caught = std::min((std::abs(car.steerInput_V) - std::abs(car.steerInput_P)) * 100, 1.f);
    // A difference of 0.0055 between the two inputs makes caught 0.55 and leaves 0.7 of the
    // damping; from 0.01 on 0.4 remains.
    if (caught > 0.05f) damping *= 1 - 0.6f * Clamp01((caught - 0.1f) / 0.9f);
    body.SetAngularDamping(Lerp(body.AngularDamping(), damping * currentStabilityFactor, 2 * Time::PhysicsDelta()));
}

void Torvex_Stability::LimitDriftAngle(Torvex_CarController& car) {
    RigidBody& body = *car.Rigid();
    if (!car.IsGrounded() || Angle(body.Velocity(), transform->Forward()) <= maxDriftAngle) return;
    // Bound to 1, so that a long step or a large factor can stop the turning but never reverse it.
    const float share = Clamp01(Time::PhysicsDelta() * driftAngleCorrectionFactor * groundedFactor * currentStabilityFactor);
    body.SetAngularVelocity(body.AngularVelocity() * (1 - share));
}
