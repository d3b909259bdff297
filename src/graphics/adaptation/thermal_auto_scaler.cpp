/*
 * Lowers the render scale and caps the frame rate by the device's heat and, in Auto mode, by
 * missed frame budgets as well. Each frame is counted, and at every sample Decide() turns mode,
 * signal and average into a multiplier and a cap, which SetMultiplier() and SetCap() carry out.
 * The scale is written straight into the quality level, so the record in heat keeps the unscaled
 * value for putting it back.
 */
#include "graphics/adaptation/thermal_auto_scaler.h"

#include "engine/app/loop.h"
#include "engine/members/describe.h"
#include "engine/render/quality.h"
#include "engine/services/device.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "graphics/adaptation/device_thermal.h"
#include "graphics/adaptation/thermal_ladder.h"
#include "graphics/quality/auto_graphic_settings_manager.h"

using Scaler = ThermalAutoScaler;

DESCRIBE_ENUM(ThermalAutoScaler::Mode, Off, Lock, Auto);

namespace {

constexpr float kUnscaledFrom = 0.999f;

struct ScaledLevel {
    int level;
    float unscaled, applied;

    // Refers to the live setting of the level that was scaled, which needn't be the current one.
    float& RenderScale() const { return Quality::Levels().at(level).renderScale; }
    // An exact comparison is right here: any other value means that somebody else has set the
    // scale since, and theirs must stay.
    bool IsUntouched() const { return RenderScale() == applied; }
};

// What a look at the heat asks for.
struct Restraint {
    // The defaults restrain nothing, so Lock mode, which fills in only a cap, leaves the scale
    // alone.
    float multiplier = 1;
    int cap = 0;
    std::string reason;
};

struct ScalerState {
    int signal = -1;
    float multiplier = 1;
    int fpsCap = 0;
    float averageFps = 0;
    bool budgetMissed = false;

    ThermalAutoLadder ladder;
    ThermalLockHold lockHold;
    FrameBudget budget;
    std::optional<ScaledLevel> scaled;
    // What others asked for, and what was left of it after the cap. Both are needed to lift the
    // cap again.
    std::optional<int> requestedFps, writtenFps;
    double nextSample = 0, nextSignalRead = 0;
};
[[clang::no_destroy]] ScalerState heat;

// Called after each step, so that frames drawn under the old settings don't count against the new
// ones.
void ResetBudget() {
    heat.budget = {};
    heat.averageFps = 0;
    heat.budgetMissed = false;
}

int BudgetFps() {
    if (Scaler::BudgetFpsOverride >= 1) return Scaler::BudgetFpsOverride;
    const int fps = ThermalAutoLadder::Capped(heat.requestedFps.value_or(0), AutoGraphicSettingsManager::PanelMaxRefreshHz());
    return fps >= 1 ? fps : 60;
}

bool MissesBudget() {
    const std::optional<float> average = heat.budget.AverageFps();
    heat.averageFps = average.value_or(0);
    // Without an average yet, nothing counts as missed.
    return average && *average < static_cast<float>(BudgetFps()) * Scaler::BudgetRatio;
}

void ReadSignal(double now) {
    // An override is asked at every sample. The device is read less often, and the last signal
    // holds in between.
    if (Scaler::SignalOverride) {
        heat.signal = Scaler::SignalOverride();
    } else if (now >= heat.nextSignalRead) {
        heat.nextSignalRead = now + Scaler::AndroidSignalSeconds;
        heat.signal = DeviceThermal::Read();
    }
}

Restraint Decide(double now) {
    const Scaler::Mode mode = Scaler::CurrentMode();
    // Whatever the current mode doesn't use is reset, so a mode that is entered again starts
    // afresh.
    if (mode != Scaler::Mode::Auto) heat.ladder.Reset();
    if (mode != Scaler::Mode::Lock) heat.lockHold.Reset();
    if (mode == Scaler::Mode::Off) {
        heat.signal = -1;
        return {.reason = "off"};
    }
    ReadSignal(now);
    if (mode == Scaler::Mode::Lock)
        return {.cap = heat.lockHold.Step(now, heat.signal), .reason = Format("lock{0}", heat.signal)};

    heat.budgetMissed = MissesBudget();
    // Has to run before the return, where Level() gives the rung that this step has just reached.
    const bool changed = heat.ladder.Step(now, heat.signal, heat.budgetMissed);
    return {ThermalAutoLadder::ScaleMultiplier(Scaler::Level()),
            ThermalAutoLadder::FpsCap(Scaler::Level(), AutoGraphicSettingsManager::PanelMaxRefreshHz()),
            changed ? heat.ladder.Reason() : ""};
}

// These two answer whether it is another one than before.
bool SetMultiplier(float multiplier) {
    const bool changed = std::exchange(heat.multiplier, multiplier) != multiplier;
    // False after a switch of quality level or when somebody has overwritten the scale. It is then
    // applied again with the same multiplier, but not reported as a step.
    const bool isScaled = heat.scaled && heat.scaled->level == Quality::Level() && heat.scaled->IsUntouched();
    if (changed || (multiplier < kUnscaledFrom && !isScaled)) {
        Scaler::ApplyScale();
        Scaler::ScaleChanged();
    }
    return changed;
}

bool SetCap(int cap) {
    const bool changed = std::exchange(heat.fpsCap, cap) != cap;
    const int present = Time::TargetFrameRate();
    // As long as nothing has been written, the optional is empty and equals no rate.
    const bool isOurs = present == heat.writtenFps;  // otherwise somebody has asked for it since
    // While a cap holds, the rate is set at every sample, which catches newer requests. The
    // remembered request is passed on rather than the present rate: with 60 asked for and 30
    // written, passing 30 would make that the request.
    if (cap >= 1 || (changed && isOurs))
        Time::SetTargetFrameRate(Scaler::EffectiveFps(isOurs ? heat.requestedFps.value_or(present) : present));
    return changed;
}

void Sample(double now) {
    const Restraint wanted = Decide(now);
    const bool rescaled = SetMultiplier(wanted.multiplier);
    const bool recapped = SetCap(wanted.cap);
    if (!rescaled && !recapped) return;
    ResetBudget();
    if (Scaler::Log)
        Scaler::Log(Format("THERMAUTO step reason={0} dtMs={1:0.0} {2}", wanted.reason, Time::UnscaledDelta() * 1000,
                           Scaler::StatusText()));
}

void WatchHeat() {
    const double now = Time::Real();
    // Comes before the early return, as the average needs every frame and not just the sampled
    // ones.
    heat.budget.CountFrame(now);
    if (now < heat.nextSample) return;
    heat.nextSample = now + Scaler::SampleSeconds;
    Sample(now);
}

void HearTheSystem() {
    Loop::OnQuit += &Scaler::RestoreScale;
    // The time spent paused would otherwise count as slow frames.
    Loop::OnPause += +[](bool paused) {
        if (!paused) ResetBudget();
    };
}

const Loop::Part watchHeat(Phase::AfterSteps, WatchHeat);
const AtStart hearTheSystem(StartMoment::BeforeFirstScene, HearTheSystem);

}  // namespace

Scaler::Mode Scaler::CurrentMode() {
    // An override beats AutoEnabled, which beats the lock for iPhones.
    if (ModeOverride) return *ModeOverride;
    if (AutoEnabled) return Mode::Auto;
    return IosLock && Device::Get().Model().starts_with("iPhone") ? Mode::Lock : Mode::Off;
}

int Scaler::Signal() { return heat.signal; }
int Scaler::Level() { return heat.ladder.Level(); }
float Scaler::Multiplier() { return heat.multiplier; }
int Scaler::FpsCap() { return heat.fpsCap; }
float Scaler::AverageFps() { return heat.averageFps; }
bool Scaler::BudgetMissed() { return heat.budgetMissed; }

std::string Scaler::StatusText() {
    return Format("mode={0} sig={1} lvl={2} mul={3:0.000} rs={4:0.000} cap={5} ", CurrentMode(), Signal(), Level(), Multiplier(),
                  Quality::Current().renderScale, FpsCap()) +
           Format("tfps={0} req={1} ", Time::TargetFrameRate(), heat.requestedFps ? ToText(*heat.requestedFps) : "-") +
           Format("fpsAvg={0:0.0} miss={1} {2}", AverageFps(), BudgetMissed() ? 1 : 0, DeviceThermal::Text());
}

// Only records and returns the rate: setting it is up to the caller. SetCap() later recognises its
// own rate by writtenFps.
int Scaler::EffectiveFps(int requested) {
    heat.requestedFps = requested;
    heat.writtenFps = ThermalAutoLadder::Capped(requested, heat.fpsCap);
    return *heat.writtenFps;
}

void Scaler::RestoreScale() {
    if (heat.scaled && heat.scaled->IsUntouched()) heat.scaled->RenderScale() = heat.scaled->unscaled;
    heat.scaled.reset();
}

void Scaler::ApplyScale() {
    // Has to come first, or the multiplier would be applied to a scale that is already lowered.
    RestoreScale();
    if (heat.multiplier >= kUnscaledFrom) return;
    const float unscaled = Quality::Current().renderScale;
    heat.scaled = {Quality::Level(), unscaled, ThermalAutoLadder::ScaledRenderScale(unscaled, heat.multiplier)};
    heat.scaled->RenderScale() = heat.scaled->applied;
}

void Scaler::ResetStatics() {
    heat = {};
    AutoEnabled = false;
    IosLock = true;
    ModeOverride.reset();
    SignalOverride = nullptr;
    BudgetFpsOverride = 0;
    Log = nullptr;
    ScaleChanged = {};
    DeviceThermal::ResetStatics();
}
