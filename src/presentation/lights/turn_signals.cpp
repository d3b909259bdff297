// A car's indicators: their timing, what their lamps are told, and the relay's click.
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/audio/audio_source.h"
#include "engine/render/material.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_profile.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

namespace {

// Which part of a signal lamp shines steadily between blinks: x whether any, y the z from which on.
constexpr Vector4 kNoDrl{}, kFrontHalfIsDrl{1, 0, 0, 0}, kWholeIsDrl{1, -1e6f, 0, 0};
constexpr float kShortestBlink = 0.05f;  // s, lit and dark

}  // namespace

float CarLightController::BlinkClock() { return static_cast<float>(Time::Now()); }
// The phase for a blink that begins now: IsSignalLit subtracts it from the same clock, which
// leaves about 0, the start of the lit part.
float CarLightController::CurrentSignalPhase(float rate) { return SteppedPhase(BlinkClock() * rate, 64); }

void CarLightController::PushSignalBlinkGlobal() {
    // Serves the lamps whose own _LampBlinkTiming is zero.
    ShaderGlobals::Values().SetVector("_QuenbrelCarSignalBlink", {SignalBlinkRate, SignalDutyCycle, 0, 0});
}

void CarLightController::OnTurnSignalPressed(TurnSignalButton button) {
    const TurnSignal wanted = button == TurnSignalButton::Left    ? TurnSignal::Left
                              : button == TurnSignalButton::Right ? TurnSignal::Right
                                                                  : TurnSignal::Hazard;
    // The same button again switches off; another one changes over at once.
    SetSignal(wanted == signal ? TurnSignal::Off : wanted);
}

void CarLightController::SetSignal(TurnSignal next, float phase) {
    // Only a new signal or a new phase is worth writing to all lamps again.
    if (next == signal && Approximately(phase, signalPhase)) return;
    signal = next;
    signalPhase = next == TurnSignal::Off ? 0 : phase;
    Apply();
}

// --- timing ---

bool CarLightController::WantsSequential() const { return profile && profile->sequentialSignals && profile->gradientShader; }

float CarLightController::SequentialLitTime() const {
    // The first segment lights at once, so three segments with steps of 0.1 s and a hold of 0.3 s
    // take 0.5 s.
    return profile->sequentialHoldTime + profile->sequentialStepTime * (SegmentCount() - 1);
}

float CarLightController::SequentialRate() const {
    // Steps in one lit time: 0.5 s with steps of 0.1 s gives 5. The floor of 0.01 s keeps a step
    // time of 0 from dividing by zero.
    return std::max(SequentialLitTime(), kShortestBlink) / std::max(profile->sequentialStepTime, 0.01f);
}

float CarLightController::SequentialStart(int segment, bool isTail) const {
    // Counts are held as floats, so 1.5 is the border between one segment and two.
    const float segments = isTail ? sequentialTailSteps.x : sequentialHeadSteps.x;
    // Here -1 means that the segment has no start of its own. Segments count from 1.
    if (!SequentialTimed() || segment <= 0 || segments < 1.5f) return -1;
    // A share of the lit time: at a rate of 5 the third segment starts at 0.4. A number past the
    // last segment starts with the last.
    return (std::min(segments, static_cast<float>(segment)) - 1) / SequentialRate();
}

Vector2 CarLightController::SignalTiming() const {
    if (!SequentialTimed()) return {SignalBlinkRate, SignalDutyCycle};
    const float lit = std::max(SequentialLitTime(), kShortestBlink);
    // Blinks per second, then the lit share: 0.5 s lit and 0.3 s dark give 1.25 and 0.625.
    return Vector2{1, lit} / (lit + std::max(profile->sequentialOffTime, kShortestBlink));
}

Vector4 CarLightController::OwnSignalTiming() const {
    // Zeros leave the lamp to the global timing of PushSignalBlinkGlobal.
    return HasOwnSignalTiming() ? Vector4{SignalTiming().x, SignalTiming().y, 0, 0} : Vector4();
}

bool CarLightController::IsSignalLit() const {
    // At 1.5 blinks a second, clock 10 and phase 0.25 leave 0.75 of a blink, which is dark if the
    // lit share is 0.5.
    return signal != TurnSignal::Off && Repeat(SignalTiming().x * BlinkClock() - signalPhase, 1) < SignalTiming().y;
}

// --- lamps ---

void CarLightController::ApplySignals(Color head, Color tail) {
    const TierBrightness& tier = profile->GetTier(bloomTier);
    const auto write = [&](Lamp lamp, bool blinks, float idle, Color steady, Vector4 mode) {
        if (!copies[lamp]) return;
        Material& copy = *copies[lamp];
        // With the lights off neither a running signal nor the idle glow may show.
        if (lightsOff) blinks = false, idle = 0;
        copy.SetColor("_EmissionColor", profile->signalColor * (blinks ? tier.signalOn : idle));
        // The colour above already carries the full blink level, so idle is given as a share of
        // it: 1 of 4 becomes 0.25. A level of 0 would divide by zero.
        copy.SetVector("_LampBlink",
                       blinks ? Vector4{1, signalPhase, tier.signalOn > 0 ? idle / tier.signalOn : 0, 0} : Vector4());
        copy.SetVector("_LampSignalDrl", mode);
        copy.SetColor("_LampSignalDrlColor", steady);
        copy.SetVector("_LampBlinkTiming", OwnSignalTiming());
    };
    const bool isAmber = profile->signalHeadIsAmber && !lightsOff;
    for (const auto& [plain, inHead, inTail, blinks] : {std::tuple{LeftSignal, LeftHead, LeftTail, BlinksLeft(signal)},
                                                        {RightSignal, RightHead, RightTail, BlinksRight(signal)}}) {
        // The plain lamp takes on the steady light only if the car has no separate lamp for signal
        // and headlight on that side.
        write(plain, blinks, tier.signalIdle, head, profile->frontSignalIsDrl && !copies[inHead] ? kFrontHalfIsDrl : kNoDrl);
        // An amber one glows at its own idle level instead of showing the headlight's colour
        // between blinks.
        write(inHead, blinks, isAmber ? tier.signalHeadIdle : tier.signalIdle, head, isAmber ? kNoDrl : kWholeIsDrl);
        write(inTail, blinks, tier.signalIdle, tail, kWholeIsDrl);
    }
}

void CarLightController::ApplySequence() {
    const auto steps = [&](Vector4 layout) {
        // A layout with fewer than two steps has nothing to run through, and zeros switch the
        // sequence off.
        const bool runs = sequentialBound && layout.x >= 1.5f && SequentialTimed();
        return runs ? Vector4{SequentialRate(), layout.y, layout.z, layout.w} : Vector4();
    };
    for (const Lamp lamp : {LeftHead, RightHead})
        if (copies[lamp]) copies[lamp]->SetVector("_LampSeq", steps(sequentialHeadSteps));

    if (!copies[Tail] || !copies[Tail]->Has("_LampSeq")) return;
    Material& tail = *copies[Tail];
    // Both tail sides share one material, so it must be told which of them blink; the heads have a
    // copy for each side.
    const Vector4 sides{BlinksLeft(signal) ? 1.f : 0, BlinksRight(signal) ? 1.f : 0, signalPhase, sequentialLeftSign};
    tail.SetVector("_LampSeq", steps(sequentialTailSteps));
    tail.SetVector("_LampSeqTail", sequentialBound ? sides : Vector4());
    tail.SetColor("_LampSeqColor", profile->signalColor * profile->GetTier(bloomTier).signalOn);
    tail.SetVector("_LampBlinkTiming", sequentialBound ? OwnSignalTiming() : Vector4());
}

void CarLightController::ClickWithSignal() {
    const bool lit = IsSignalLit();
    // Clicks only when the state changes. It is noted before the clip is looked for, so a missing
    // clip is not made up for later. Switching off during a lit part clicks as well, since
    // IsSignalLit is then false.
    if (std::exchange(signalSoundLit, lit) == lit) return;
    const RaceConstants_SO& constants = *CarSystemConstantsHolder_SO::Instance()->raceConstants;
    const Ref<AudioClip>& click = lit ? constants.signalOnClip : constants.signalOffClip;
    if (!click) return;
    // Made at the first click, so a car that never signals carries no audio source.
    if (!signalAudio) {
        signalAudio = SceneObject::Make("Signal Audio", transform)->Add<AudioSource>();
        signalAudio->group = constants.signalMixerGroup;
    }
    signalAudio->PlayOneShot(click, constants.signalVolume);
}
