#include "presentation/race_cameras/feel/near_miss_feel.h"

DESCRIBE(NearMissFeel) {
    FIELD(nearMissShake);
    FIELD(nearMissSideOffset);
    FIELD(nearMissSideYaw);
    FIELD(nearMissFovPunch);
    FIELD(nearMissStrengthBySideDistance);
    FIELD(nearMissStrengthBySpeed);
    FIELD(nearMissAttackTime);
    FIELD(nearMissDecayTime);
    FIELD(nearMissSmoothTime);
    FIELD(nearMissAlongsideDistance);
    FIELD(nearMissMaxDelay);
}

void NearMissFeel::OnNearMiss(const Ref<Transform>& other, Vector3 offset, float speedKmh, const Ref<Transform>& player) {
    const float strength =
        Clamp01(nearMissStrengthBySideDistance.At(std::abs(offset.x))) * Clamp01(nearMissStrengthBySpeed.At(speedKmh));
    if (strength <= 0) return;
    if (!IsStillAhead(other, player)) return Begin(strength, Sign(offset.x));
    pending = Miss{std::max(strength, pending ? pending->strength : 0), Sign(offset.x)};
    pendingCar = other;
}

bool NearMissFeel::IsStillAhead(const Ref<Transform>& other, const Ref<Transform>& player) const {
    return other && player && player->ToLocal(other->Position()).z > nearMissAlongsideDistance;
}

// It goes on from what is left of the one before, without a jump.
void NearMissFeel::Begin(float strength, float side) {
    strength = std::max(strength, nearMissEnvelope);
    playing = Miss{.strength = strength, .side = side, .attackFrom = nearMissEnvelope / strength};
}

void NearMissFeel::Step(const Ref<Transform>& player, float seconds) {
    if (pending) {
        pending->elapsed += seconds;
        if (pending->elapsed >= nearMissMaxDelay || !IsStillAhead(pendingCar, player)) {
            Begin(pending->strength, pending->side);
            pending.reset();
        }
    }
    if (playing) StepEnvelope(seconds);
}

void NearMissFeel::StepEnvelope(float seconds) {
    constexpr float kFaint = 0.001f;
    playing->elapsed += seconds;
    nearMissShakeTime += seconds;
    const float decaying = playing->elapsed - nearMissAttackTime;
    const float share = decaying < 0 ? SmoothStep(playing->attackFrom, 1, playing->elapsed / nearMissAttackTime)
                                     : std::exp(-decaying / std::max(nearMissDecayTime, 0.01f));
    nearMissEnvelope = share * playing->strength;
    nearMissSigned =
        SmoothDamp(nearMissSigned, nearMissEnvelope * playing->side, signedVelocity, nearMissSmoothTime, INFINITY, seconds);
    if (decaying < 0 || nearMissEnvelope >= kFaint || std::abs(nearMissSigned) >= kFaint) return;
    nearMissEnvelope = nearMissSigned = signedVelocity = 0;
    playing.reset();
}
