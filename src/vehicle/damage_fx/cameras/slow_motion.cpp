/*
 * Moves between normal, slowed and recovering time with two flags; scale and physics step are
 * captured on slowing, and both ways out lead back to these values.
 */
#include "vehicle/damage_fx/cameras/slow_motion.h"

#include "engine/math/numbers.h"
#include "engine/time/clock.h"

void SlowMotion::Begin(float scale) {
    if (timeCaptured) return;
    // Finishes a recovery still under way, so that the scale read next is the original and not a
    // half-recovered one.
    EndAtOnce();
    capturedTimeScale = Time::Scale();
    capturedFixedDeltaTime = Time::PhysicsDelta();
    Time::SetScale(capturedTimeScale * scale);
    Time::SetPhysicsDelta(capturedFixedDeltaTime * scale);
    timeCaptured = true;
}

void SlowMotion::End(float recoverSeconds) {
    if (!timeCaptured) return;
    if (recoverSeconds <= 0) return EndAtOnce();
    Time::SetPhysicsDelta(capturedFixedDeltaTime);
    timeCaptured = false;
    recovering = true;
    recoverStartUnscaled = Time::UnscaledNow();
    recoverFromScale = Time::Scale();
    recoverDuration = recoverSeconds;
}

void SlowMotion::Recover() {
    if (!recovering) return;
    const auto passed = static_cast<float>(Time::UnscaledNow() - recoverStartUnscaled);
    if (passed >= recoverDuration) EndAtOnce();
    else Time::SetScale(Lerp(recoverFromScale, capturedTimeScale, passed / recoverDuration));
}

void SlowMotion::EndAtOnce() {
    if (timeCaptured) Time::SetPhysicsDelta(capturedFixedDeltaTime);
    // Has to come before the flags are cleared; while neither is set, a scale set elsewhere stays
    // untouched.
    if (OwnsTime()) Time::SetScale(capturedTimeScale);
    timeCaptured = recovering = false;
}
