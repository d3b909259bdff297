/*
 * Swings the camera's pivot like a damped spring, with a fading rumble and a field of view kick on
 * top. Blows and shakes only add to velocities and decays, and MovePivot turns these into a pose
 * once per call. With the effects switched off, it eases the pivot back to rest instead.
 */
#include "vehicle/damage_fx/cameras/collision_spring.h"

#include "engine/math/noise.h"
#include "engine/math/random.h"
#include "engine/objects/transform.h"
#include "engine/time/clock.h"

DESCRIBE(CollisionSpring) {
    FIELD(enableCollisionEffects);
    FIELD(collisionSpringStiffness);
    FIELD(collisionSpringDamping);
    FIELD(collisionTranslationMultiplier);
    FIELD(collisionRotationMultiplier);
    FIELD(collisionRumbleIntensity);
    FIELD(collisionFOVKickStrength);
}

namespace {

constexpr float kLeastBlow = 500, kFullBlow = 20000;  // N·s
constexpr float kBlowCooldown = 0.4f;                 // s
constexpr float kLongestSwing = 0.1f;                 // s of one frame
constexpr float kSwingStep = 0.02f;                   // s; in longer steps the stiff views would swing up

// -1 to 1 on each axis, changing so many times a second.
Vector3 Jitter(float perSecond, float lane) {
    const float at = static_cast<float>(Time::Now()) * perSecond;
    // The axes read lanes 10 apart and callers choose lanes 30 apart, so that no two of them shake
    // in step.
    return Vector3{Noise(at, lane), Noise(at, lane + 10), Noise(at, lane + 20)} * 2 - Vector3::One();
}

}  // namespace

void CollisionSpring::TakeBlow(Vector3 impulse) {
    // Scrapes and the follow-up contacts of one crash are ignored, or they would pile up on the
    // spring.
    if (!enableCollisionEffects || collisionCooldown > 0 || impulse.Length() < kLeastBlow) return;
    // A blow of 10000 N·s has an intensity of 0.5, and from 20000 on it is 1.
    const float intensity = Clamp01(impulse.Length() / kFullBlow);
    const Vector3 push = impulse.Normalized() * intensity;
    collisionCooldown = kBlowCooldown;
    collisionPosVelocity += push * (collisionTranslationMultiplier * 20);
    // A push along the view pitches the camera; one from the side yaws it and rolls it the
    // opposite way.
    collisionRotVelocity += Vector3{push.z * 200, push.x * 96, push.x * -240} * collisionRotationMultiplier;
    collisionRumbleDecay = Clamp01(collisionRumbleDecay + 1.5f * intensity);
}

void CollisionSpring::TriggerCollisionShake(float intensity) {
    const Vector3 push = (Vector3::Up() * 0.2f - Vector3::Forward()) * intensity;
    if (!enableCollisionEffects) {
        // No spring runs in this case, so the offset is set outright and Relax lets it fade.
        collisionPos = push * 0.5f;
        collisionRot = Quaternion::Euler(5 * intensity, Random::Range(-2.f, 2.f) * intensity, 0);
        return;
    }
    collisionPosVelocity += push * 1.5f;
    collisionRotVelocity += Vector3{15, Random::Range(-8.f, 8.f), 0} * intensity;
    collisionRumbleDecay = Clamp01(collisionRumbleDecay + 0.2f * intensity);
    collisionFOVKickDecay = Clamp01(collisionFOVKickDecay + 0.15f * intensity);
}

float CollisionSpring::FieldOfViewKick() const {
    return enableCollisionEffects ? collisionFOVKickDecay * 10 * collisionFOVKickStrength : 0;
}

void CollisionSpring::ResetSpring() {
    pivotBaseLocalPosition = collisionPos = collisionPosVelocity = collisionRotEuler = collisionRotVelocity = {};
    collisionRot = {};
    collisionRumbleDecay = collisionFOVKickDecay = collisionCooldown = 0;
}

void CollisionSpring::MovePivot(Transform& pivot, const Scales& scales) {
    if (!enableCollisionEffects) return Relax(pivot);
    // After a long hitch only 0.1 s is made up for, which bounds the number of steps below.
    const float seconds = std::min(Time::Delta(), kLongestSwing);
    if (seconds <= 0) return;
    // A frame of 0.05 s is swung in steps of 0.02, 0.02 and 0.01 s.
    for (float left = seconds; left > 0; left -= kSwingStep) Swing(scales, std::min(left, kSwingStep));
    collisionCooldown = std::max(0.f, collisionCooldown - seconds);
    // A full rumble dies away in 0.25 s, a full field of view kick in about 0.29 s.
    collisionRumbleDecay = std::max(0.f, collisionRumbleDecay - 4 * seconds);
    collisionFOVKickDecay = std::max(0.f, collisionFOVKickDecay - 3.5f * seconds);

    Vector3 position = pivotBaseLocalPosition + collisionPos * (scales.translation * collisionTranslationMultiplier);
    Vector3 angles = collisionRotEuler * (scales.rotation * collisionRotationMultiplier);
    if (collisionRumbleDecay > 0) {
        const float rumble = collisionRumbleDecay * collisionRumbleIntensity;
        position += (Jitter(35, 0.3f) * 0.015f + Jitter(15, 30.3f) * 0.03f) * rumble;
        angles += Jitter(15, 60.3f) * (1.5f * rumble);
    }
    collisionRot = Quaternion::Euler(angles);
    pivot.SetLocalPosition(position);
    pivot.SetLocalRotation(collisionRot);
}

void CollisionSpring::Swing(const Scales& scales, float seconds) {
    const float stiffness = scales.stiffness * collisionSpringStiffness, damping = scales.damping * collisionSpringDamping;
    const auto swing = [&](Vector3& offset, Vector3& velocity) {
        // The velocity changes first and the offset then uses the new one, which keeps the spring
        // steadier than the other order. An offset of 0.1 at rest, with stiffness 60 and a step of
        // 0.02 s, gets a velocity of -0.12 and moves by -0.0024.
        velocity -= (offset * stiffness + velocity * damping) * seconds;
        offset += velocity * seconds;
    };
    swing(collisionPos, collisionPosVelocity);
    swing(collisionRotEuler, collisionRotVelocity);
}

void CollisionSpring::Relax(Transform& pivot) {
    const float seconds = Time::Delta();
    collisionPos = Lerp(collisionPos, {}, seconds * 5);
    collisionRot = Lerp(collisionRot, {}, seconds * 5);
    // Eased twice, first the offset and then the pivot towards it, so a shake shows softened.
    pivot.SetLocalPosition(Lerp(pivot.LocalPosition(), pivotBaseLocalPosition + collisionPos, seconds * 10));
    pivot.SetLocalRotation(Lerp(pivot.LocalRotation(), collisionRot, seconds * 10));
}
