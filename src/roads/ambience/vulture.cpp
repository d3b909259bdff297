/*
 * Flies a bird by pushing its rigid body along its nose while its heading turns towards a spot
 * beside the current wander point, which bends its path round that point. Start scatters the
 * points about the starting place, and chance moves the bird on from one to the next. Flapping
 * gives an upward impulse and sets a flag, from which the animator blends the wings between
 * gliding and beating.
 */
#include "roads/ambience/vulture.h"

#include "engine/math/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/debug_lines.h"

DESCRIBE(BirdAnimator) {
    FIELD(leftWing);
    FIELD(rightWing);
    FIELD(head);
}

DESCRIBE(Vulture) {
    FIELD(speed);
    FIELD(maxBankingAngle);
    FIELD(turnSpeed);
    FIELD(flapForce);
    FIELD(flapFrequency);
    FIELD(flapTime);
    FIELD(changelookEveryX);
    FIELD(enableWandering);
    FIELD(wanderRange);
    FIELD(wanderHeightOffset);
    FIELD(numberOfWanderPoints);
    FIELD(wanderPointProximity);
    FIELD(orbitDistance);
    FIELD(deadzoneRadius);
    FIELD(chanceToMoveOn);
    FIELD(debugMode);
    FIELD(rigidBody);
    FIELD(anim);
    FIELD(banker);
}

void BirdAnimator::Update() {
    constexpr Vector3 kLooks[] = {{0, 0, 0}, {10, -50, 0}, {10, 50, 0}, {45, 0, 0}};
    // A change between gliding and beating takes a quarter of a second. The wings glide at 8
    // degrees, and at full beat swing between -27 and 43.
    beating = MoveTowards(beating, flap ? 1 : 0, 4 * Time::Delta());
    const float lift = 8 + 35 * beating * static_cast<float>(std::sin(Time::Now() * 11));
    leftWing->SetLocalAngles({0, 180, lift});
    rightWing->SetLocalAngles({0, 0, lift});
    head->SetLocalRotation(RotateTowards(head->LocalRotation(), Quaternion::Euler(kLooks[look]), 180 * Time::Delta()));
}

void Vulture::Start() {
    GenerateWanderPoints();
    flapFrequency += static_cast<float>(Random::Range(0, 100)) * 0.02f;
}

void Vulture::GenerateWanderPoints() {
    if (!enableWandering) return;
    wanderPoints.clear();
    wanderIndex = 0;
    for (int i = 0; i < numberOfWanderPoints; ++i) {
        const Vector2 around = Random::InCircle() * wanderRange;
        wanderPoints.push_back(transform->Position() + Vector3{around.x, Random::Range(0.f, wanderHeightOffset), around.y});
    }
    if (wanderPoints.empty()) LogWarning(object->name + " has no points to wander to, and flies straight on.");
}

void Vulture::Update() {
    // Scaled by the frame time, this is an acceleration that mass does not alter: at speed 3, a
    // frame of 0.02 s adds 6 m/s.
    rigidBody->AddForce(transform->Forward() * (speed * 100 * Time::Delta()), ForceMode::VelocityChange);
    HandleWandering();

    timeSinceLastFlap += Time::Delta();
    if (timeSinceLastFlap > flapFrequency) Flap();
    // Both limits read the same timer, which Flap resets. The flag therefore drops only if
    // flapTime is shorter than flapFrequency.
    if (anim->flap && timeSinceLastFlap > flapTime) {
        anim->flap = false;
        if (debugMode) LogInfo("Vulture exiting flap");
    }

    timeLastLookChanged += Time::Delta();
    if (timeLastLookChanged <= changelookEveryX) return;
    timeLastLookChanged = 0;
    anim->look = Random::Range(0, 4);
}

void Vulture::Flap() {
    timeSinceLastFlap = 0;
    rigidBody->AddForce(transform->Up() * flapForce, ForceMode::Impulse);
    anim->flap = true;
    if (debugMode) LogInfo("Vulture entering flap");
}

// It aims beside its point, and so goes round it.
void Vulture::HandleWandering() {
    if (!enableWandering || wanderPoints.empty()) return;
    const Vector3 target = wanderPoints[wanderIndex], way = target - transform->Position();
    // A level vector square to the way, 20 m long by default. With the point 50 m ahead, the bird
    // aims about 22 degrees to the right of it; at 20 m, 45 degrees.
    const Vector3 aside = Cross(way - way.Normalized(), Vector3::Up()).Normalized() * -(wanderPointProximity * orbitDistance);
    const float most = turnSpeed * Time::Delta();
    // The lean follows how far to the side the point lies: none when it is straight ahead, the
    // full angle when it is square to the right or left.
    const Quaternion bank =
        Quaternion::AngleAxis(-Dot(transform->Right(), way.Normalized()) * maxBankingAngle, Vector3::Forward());
    banker->SetLocalRotation(RotateTowards(banker->LocalRotation(), bank, most));

    Quaternion heading = transform->Rotation();
    if (way.Length() > deadzoneRadius) heading = RotateTowards(heading, Quaternion::LookRotation(way + aside), most);
    // Roll is removed even inside the dead zone, so that only the banker leans and a flap does not
    // push the bird sideways.
    transform->SetRotation(Quaternion::Euler(heading.EulerAngles() * Vector3{1, 1, 0}));

    // The chance is drawn each frame: 0.002 means 500 frames near the point on average, about 8 s
    // at 60 frames a second.
    if (way.Length() < wanderPointProximity && Random::Chance(chanceToMoveOn))
        wanderIndex = (wanderIndex + 1) % wanderPoints.Count();
    if (!debugMode) return;
    DebugLines::Line(target, target + aside);
    DrawWanderPoints();
}

void Vulture::DrawWanderPoints() const {
    constexpr Color kRed = {1, 0, 0, 1}, kBlue = {0, 0, 1, 1}, kYellow = {1, 1, 0, 1}, kGreen = {0, 1, 0, 1};
    for (int i = 0; i < wanderPoints.Count(); ++i) {
        const bool reached = Distance(wanderPoints[i], transform->Position()) < wanderPointProximity;
        const Color color = i == wanderIndex ? (reached ? kGreen : kYellow) : (reached ? kBlue : kRed);
        DebugLines::Ball(wanderPoints[i], 0.3f, color);
        DebugLines::Ball(wanderPoints[i], wanderPointProximity, color);
        DebugLines::Line(wanderPoints[i], wanderPoints[(i + 1) % wanderPoints.Count()], kRed);
    }
}
