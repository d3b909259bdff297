/*
 * Drives a body on wheels that are casts against the ground, each with a spring and a tyre.
 * Vehicle::Step shares out the mass, has Touch find the contacts, and goes through the step in
 * small parts: Press gives a wheel's load, Grip makes force of load and sliding, and Turn spins
 * the wheel against it. Spin and tyre bend stay in the WheelCollider from step to step, while a
 * Vehicle::Wheel lasts for one. At the end the body gets the summed change of velocity, and the
 * ground the opposite impulse.
 */
#include "engine/physics/wheel_collider.h"

#include "engine/core/scratch.h"
#include "engine/physics/detail/query.h"
#include "engine/physics/detail/vehicle.h"

DESCRIBE(FrictionCurve) {
    FIELD(extremumSlip);
    FIELD(extremumValue);
    FIELD(asymptoteSlip);
    FIELD(asymptoteValue);
    FIELD(stiffness);
}
DESCRIBE(SuspensionSpring) {
    FIELD(spring);
    FIELD(damper);
    FIELD(targetPosition);
}
DESCRIBE(WheelCollider) {
    FIELD(center);
    FIELD(radius);
    FIELD(mass);
    FIELD(suspensionDistance);
    FIELD(forceAppPointDistance);
    FIELD(wheelDampingRate);
    FIELD(suspensionSpring);
    FIELD(forwardFriction);
    FIELD(sidewaysFriction);
    FIELD(motorTorque);
    FIELD(brakeTorque);
    FIELD(steerAngle);
}

namespace {
constexpr float kBendLength = 0.25f;   // m that a tyre rolls until it has taken up a new slip
constexpr float kBendDamping = 0.08f;  // s; keeps a standing car from rocking on its tyres
constexpr float kSlow = 3;             // m/s; from here on rolling damps enough
constexpr float kStopStiffness = 8;    // of the bump stop, as a multiple of the spring's

float Sound(float value) { return std::isfinite(value) ? value : 0; }
}  // namespace

// --- grip ---

float FrictionCurve::At(float slip) const {
    // Up to the peak a cubic that flattens out there: half of extremumSlip gives 1 - 0.125 = 0.875
    // of extremumValue. Then a smooth fall, constant from asymptoteSlip on: between 1 at 0.4 and
    // 0.5 at 0.8, a slip of 0.6 gives 0.75. An asymptote that does not lie beyond the peak makes
    // the fall a jump.
    if (slip <= 0 || extremumSlip <= 0) return 0;
    if (slip < extremumSlip) {
        float rest = 1 - slip / extremumSlip;
        return stiffness * extremumValue * (1 - rest * rest * rest);
    }
    float part = asymptoteSlip > extremumSlip ? Clamp01((slip - extremumSlip) / (asymptoteSlip - extremumSlip)) : 1;
    return stiffness * LerpUnclamped(extremumValue, asymptoteValue, part * part * (3 - 2 * part));
}

// --- a wheel ---

void WheelCollider::OnEnable() {
    spin = turned = compression = 0;
    bend = {};
    grounded = false;
    PhysicsWorld::Get().Add(*this);
}
void WheelCollider::OnDisable() {
    grounded = false;
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Remove(*this);
}

float WheelCollider::Rpm() const { return spin * 30 / kPi; }

bool WheelCollider::GetGroundHit(WheelHit& into) const {
    if (grounded) into = hit;
    return grounded;
}

RigidBody* WheelCollider::AttachedBody() const {
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->FindWheels();
    return body;
}

void WheelCollider::GetWorldPose(Vector3& position, Quaternion& rotation) const {
    // The wheel hangs by the travel that is left: 0.3 m with 0.1 compressed puts it 0.2 below
    // `center`. Steering stands before rolling in the product, so that it rolls around the steered
    // axle.
    float out = std::max(0.f, suspensionDistance - compression);
    position = transform->ToWorld(center) - transform->Up() * out;
    rotation = transform->Rotation() * Quaternion::AngleAxis(steerAngle, Vector3::Up()) *
               Quaternion::AngleAxis(turned * kToDegrees, Vector3::Right());
}

Bounds WheelCollider::GetBounds() const {
    Vector3 position;
    Quaternion rotation;
    GetWorldPose(position, rotation);
    return {position, Vector3::One() * radius};
}

void WheelCollider::ConfigureVehicleSubsteps(float speedThreshold, int stepsBelow, int stepsAbove) {
    RigidBody* owner = AttachedBody();
    if (!owner) return;
    // Kept on the body, so the last call holds for all its wheels. Step divides by the number of
    // parts, hence at least 1.
    BodyCore& core = BodyCore::Of(*owner);
    core.substepSpeed = speedThreshold;
    core.substepsBelow = Clamp(stepsBelow, 1, 100);
    core.substepsAbove = Clamp(stepsAbove, 1, 100);
}

// --- a vehicle ---

struct Vehicle::Wheel {
    WheelCollider* wheel;
    Vector3 normal, forward, right;
    Vector3 contact, grip;  // from the centre of mass to where the ground and the tyre push
    Vector3 groundVelocity;
    Vector3 impulse;  // on the body
    float compression, load;
};

// Goes by changes and not by values, so a parked car with its brake held may sleep.
void Vehicle::WakeWhenAsked(BodyCore& core) {
    bool asked = false;
    for (WheelCollider* wheel : core.wheels) {
        asked |= wheel->motorTorque != wheel->lastMotor || wheel->brakeTorque != wheel->lastBrake ||
                 wheel->steerAngle != wheel->lastSteer;
        wheel->lastMotor = wheel->motorTorque;
        wheel->lastBrake = wheel->brakeTorque;
        wheel->lastSteer = wheel->steerAngle;
    }
    if (asked && !core.body.isActive()) core.Wake();
}

// What each wheel carries when the body stands level: the flattest distribution that leaves the centre of mass in balance.
void Vehicle::ShareMass(BodyCore& core) {
    // Places are measured from the centre of mass along the object's axes. Wheels at x = ±1, two
    // at z = 1 and two at z = -2, give a = 5/18, b = 0, c = 1/18: the front ones carry 1/3 each,
    // the rear ones 1/6, and the moments cancel.
    Vector3 middle = core.frame.position;
    Quaternion back = core.now.rotation.Inverse();
    float n = 0, x = 0, z = 0, xx = 0, xz = 0, zz = 0;
    Scratch<Vector2> places;
    for (const WheelCollider* wheel : core.wheels) {
        Vector3 place = back * (wheel->transform->ToWorld(wheel->center) - core.now.position) - middle;
        places.push_back({place.x, place.z});
        n += 1, x += place.x, z += place.z;
        xx += place.x * place.x, xz += place.x * place.z, zz += place.z * place.z;
    }
    // share = a + b x + c z, with the sum 1 and no moment left.
    btMatrix3x3 sums(n, x, z, x, xx, xz, z, xz, zz);
    // A single wheel, or wheels in one line, leave the sums without an inverse, and the shares are
    // even.
    bool solvable = std::abs(sums.determinant()) > 1e-3f;
    btVector3 factors = solvable ? sums.inverse() * btVector3(1, 0, 0) : btVector3(1 / n, 0, 0);
    for (size_t i = 0; i < places.size(); ++i) {
        float share = factors.x() + factors.y() * places[i].x + factors.z() * places[i].y;
        // A centre of mass outside the wheels makes shares negative. Each wheel keeps at least a
        // twentieth of an even share.
        core.wheels[i]->sprungMass = core.mass * std::max(share, 0.05f / n);
    }
}

// Looks for the ground under a wheel.
bool Vehicle::Touch(const BodyCore& core, WheelCollider& wheel, Wheel& at) {
    Quaternion rotation = wheel.transform->Rotation();
    Vector3 up = rotation * Vector3::Up(), hub = wheel.transform->ToWorld(wheel.center);
    float reach = wheel.suspensionDistance + wheel.radius;
    RayHit ground;
    // The cast starts one radius above the hub, so that ground is found also when the hub has sunk
    // close to it. Surfaces tilted more than about 78° from the wheel's up do not carry it.
    wheel.grounded = wheel.radius > 0 && reach > 0 &&
                     CastWheel(core.owner, wheel.object->layer, hub + up * wheel.radius, hub - up * reach, ground) &&
                     Dot(ground.normal, up) > 0.2f;
    if (!wheel.grounded) {
        wheel.compression = 0;
        wheel.bend = {};
        return false;
    }
    // With 0.3 of travel and a radius of 0.35 `reach` is 0.65; a hit at 0.9 lies 0.55 below the
    // hub and leaves a compression of 0.1. It may exceed the travel, where Press adds the bump
    // stop.
    wheel.compression = reach - (ground.distance - wheel.radius);
    Vector3 axle = rotation * (Quaternion::AngleAxis(wheel.steerAngle, Vector3::Up()) * Vector3::Right());
    Vector3 middle = FromBullet(core.body.getCenterOfMassPosition());
    at.wheel = &wheel;
    at.normal = ground.normal;
    at.forward = Cross(axle, ground.normal).Normalized();
    at.right = Cross(ground.normal, at.forward);
    at.contact = ground.point - middle;
    at.grip = at.contact + up * wheel.forceAppPointDistance;
    at.compression = wheel.compression;
    at.load = 0;
    at.impulse = {};
    // Has to come before the collider is moved out of `ground`, since Body() reads it.
    RigidBody* below = ground.Body();
    at.groundVelocity = below ? below->PointVelocity(ground.point) : Vector3();
    wheel.hit.collider = std::move(ground.collider);
    wheel.hit.point = ground.point;
    wheel.hit.normal = ground.normal;
    wheel.hit.forwardDirection = at.forward;
    wheel.hit.sidewaysDirection = at.right;
    return true;
}

// Spins the wheel on. `stiffness` says how much the grip would grow with the wheel's speed, and keeps long steps stable.
void Vehicle::Turn(WheelCollider& wheel, float grip, float stiffness, float seconds) {
    // The part of the inertia that grows with `seconds` takes damping and grip at the end of the
    // step, so that a light wheel does not overshoot. Grip that drives the body forward holds the
    // wheel back, hence the minus. The brake comes last, through MoveTowards, which stops at 0 and
    // does not turn the wheel backwards.
    float radius = wheel.radius;
    float inertia = std::max(wheel.mass * radius * radius / 2, 1e-3f) +
                    seconds * (std::max(wheel.wheelDampingRate, 0.f) + stiffness * radius * radius);
    wheel.spin +=
        seconds * (Sound(wheel.motorTorque) - grip * radius - std::max(wheel.wheelDampingRate, 0.f) * wheel.spin) / inertia;
    wheel.spin = MoveTowards(wheel.spin, 0, seconds * std::max(Sound(wheel.brakeTorque), 0.f) / inertia);
}

// The spring, with its damping taken at the end of the part.
void Vehicle::Press(Wheel& at, Vector3 velocity, float weight, float part) {
    const WheelCollider& wheel = *at.wheel;
    const float pressing = -Dot(velocity, at.normal);
    const SuspensionSpring& spring = wheel.suspensionSpring;
    // The limit keeps part · sqrt(strength / sprung) at 1/2 or below, however stiff the spring:
    // 300 kg in parts of 0.02 s allow 187500 N/m.
    const float sprung = std::max(wheel.sprungMass, 1e-3f), strength = std::min(spring.spring, sprung / (4 * part * part));
    const float damper = spring.damper + strength * part;
    // The first term carries the mass, so at rest on level ground the spring's term is zero,
    // whatever its stiffness: a targetPosition of 0.5 with 0.3 of travel settles at 0.15. The
    // divisor keeps strong damping from reversing the motion within one part.
    float load = sprung * weight + strength * (at.compression - (1 - spring.targetPosition) * wheel.suspensionDistance) +
                 damper * pressing / (1 + part * damper / sprung);
    if (const float over = at.compression - wheel.suspensionDistance; over > 0) {
        const float stop = strength * kStopStiffness, rate = stop * part + 2 * std::sqrt(stop * sprung) * 0.5f;
        load += std::max(0.f, stop * over + rate * pressing / (1 + part * rate / sprung));
    }
    // The ground cannot pull. The compression is moved on by hand, since the ground is not cast
    // for again within the step.
    at.load = std::max(load, 0.f);
    at.compression += pressing * part;
}

// The tyre: its slips follow the ratio of sliding to rolling within a short way. Answers its force on the body.
Vector3 Vehicle::Grip(Wheel& at, Vector3 velocity, float part) {
    WheelCollider& wheel = *at.wheel;
    const float along = Dot(velocity, at.forward), across = Dot(velocity, at.right), rolling = wheel.spin * wheel.radius;
    const float speed = std::max(std::sqrt(along * along + across * across), std::abs(rolling));
    // Solved for the end of the part, which holds for long parts too. In steady rolling the bend
    // tends to sliding / speed: 11 m/s at the rim over ground passing at 10 gives 1/11. At a
    // standstill `settle` is 1 and the bend adds up like a spring, which can hold a car on a
    // slope.
    const float sliding = rolling - along, settle = 1 + part * speed / kBendLength;
    wheel.bend.x = (wheel.bend.x + part * sliding / kBendLength) / settle;
    wheel.bend.y = (wheel.bend.y + part * across / kBendLength) / settle;
    const float damping = kBendDamping * std::max(0.f, 1 - speed / kSlow) / kBendLength;
    const float slipX = wheel.bend.x + damping * sliding, slipY = wheel.bend.y + damping * across;

    const FrictionCurve &forward = wheel.forwardFriction, &sideways = wheel.sidewaysFriction;
    // Slips are counted in units of each curve's peak, so that driving and steering share one
    // grip: x = 0.6 and y = 0.8 make a slip of 1, and yield 0.6 of the forward peak and 0.8 of the
    // sideways one.
    const float x = slipX / std::max(forward.extremumSlip, 1e-3f), y = slipY / std::max(sideways.extremumSlip, 1e-3f);
    const float slip = std::sqrt(x * x + y * y);
    float driving = 0, steering = 0;
    if (slip > 1e-9f) {
        driving = at.load * forward.At(slip * forward.extremumSlip) / slip * x;
        steering = -at.load * sideways.At(slip * sideways.extremumSlip) / slip * y;
    }
    // Force for each unit of slip, times the slip that 1 m/s more at the rim brings within this
    // part.
    const float stiffness = std::abs(slipX) > 1e-6f ? driving / slipX * (part / kBendLength / settle + damping) : 0;
    Turn(wheel, driving, std::max(stiffness, 0.f), part);
    return at.forward * driving + at.right * steering;
}

void Vehicle::Step(BodyCore& core, float seconds) {
    ShareMass(core);
    std::array<Wheel, 16> touching;
    size_t count = 0;
    for (WheelCollider* wheel : core.wheels)
        if (count < touching.size() && Touch(core, *wheel, touching[count])) ++count;

    btRigidBody& body = core.body;
    Vector3 velocity = FromBullet(body.getLinearVelocity()), turn = FromBullet(body.getAngularVelocity());
    Vector3 linearFactor = FromBullet(body.getLinearFactor()), angularFactor = FromBullet(body.getAngularFactor());
    // What else pulls at the body is handed to it by the solver; here it only counts as the wheels feel it.
    float lightness = body.getInvMass();
    const btMatrix3x3& ease = body.getInvInertiaTensorWorld();
    Vector3 pull = FromBullet(body.getTotalForce()) * lightness + (core.gravity ? Physics::Gravity() : Vector3()) * linearFactor;
    Vector3 twist = FromBullet(ease * body.getTotalTorque());
    float weight = std::abs(Dot(Physics::Gravity(), core.now.rotation * Vector3::Up()));

    int steps = velocity.Length() < core.substepSpeed ? core.substepsBelow : core.substepsAbove;
    float part = seconds / static_cast<float>(steps);
    Vector3 gained, turned;
    for (int step = 0; step < steps; ++step) {
        velocity += pull * part;
        turn += twist * part;
        Vector3 force, torque;
        for (Wheel& at : std::span(touching.data(), count)) {
            // Press goes first, since Grip needs the load. The wheels see the same velocity within
            // a part, and their forces are applied together after the loop, so their order does
            // not favour any.
            Press(at, velocity + Cross(turn, at.contact) - at.groundVelocity, weight, part);
            Vector3 grip = Grip(at, velocity + Cross(turn, at.grip) - at.groundVelocity, part), push = at.normal * at.load;
            force += grip + push;
            torque += Cross(at.grip, grip) + Cross(at.contact, push);
            at.impulse += (grip + push) * part;
        }
        Vector3 faster = force * linearFactor * (lightness * part);
        Vector3 twisting = FromBullet(ease * ToBullet(torque)) * angularFactor * part;
        velocity += faster;
        turn += twisting;
        // Without `pull` and `twist`, which the solver applies itself; they would count twice.
        gained += faster;
        turned += twisting;
        for (WheelCollider* wheel : core.wheels) {
            // Touching wheels have been turned by Grip already.
            if (!wheel->grounded) Turn(*wheel, 0, 0, part);
            wheel->turned += wheel->spin * part;
        }
    }
    body.setLinearVelocity(body.getLinearVelocity() + ToBullet(gained));
    body.setAngularVelocity(body.getAngularVelocity() + ToBullet(turned));

    for (Wheel& at : std::span(touching.data(), count)) {
        WheelCollider& wheel = *at.wheel;
        wheel.turned = std::remainder(wheel.turned, 2 * kPi);
        wheel.hit.force = at.load;
        wheel.hit.forwardSlip = Clamp(wheel.bend.x, -1, 1);
        // In steady rolling the sideways bend is the sine of the slip angle: 0.5 gives 0.52 rad.
        wheel.hit.sidewaysSlip = std::asin(Clamp(wheel.bend.y, -1, 1));
        if (RigidBody* below = wheel.hit.collider ? wheel.hit.collider->AttachedBody() : nullptr)
            below->AddForceAtPosition(-at.impulse, wheel.hit.point, ForceMode::Impulse);
    }
}
