#include "graphics/warmup/first_race_draw_warmup.h"

#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/scenes/load_policy.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "presentation/warmup/race_draw_warmup.h"

using FirstRace = FirstRaceDrawWarmup;

namespace {

[[clang::no_destroy]] std::map<std::string, std::string> warmedThisProcess;  // stamps, by their keys
const AtStart resetFirstRace(StartMoment::ResetStatics, FirstRace::ResetStatics);

std::string CustomSignature() {
    const auto& settings = GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
    const GraphicsUserSelection chosen = GraphicsSettingsResolver::SelectionFrom(*settings);
    if (!chosen.isCustom) return {};
    std::string signature;
    for (const int value : std::initializer_list<int>{
             chosen.resolution, chosen.fsrUpscaler, GraphicsSettingsResolver::ShadowRow(chosen.shadowsOn, chosen.shadows),
             chosen.rearMirror, chosen.mirrorQuality, chosen.reflections, chosen.reflectionQuality, chosen.motionBlur,
             chosen.motionBlurQuality, chosen.postMaster, chosen.colorGrading, chosen.bloom, chosen.bloomQuality, chosen.vignette,
             chosen.chromaticAberration, chosen.lensFlare, chosen.lensFlareQuality, chosen.antiAliasing, chosen.colorVision})
        signature += (signature.empty() ? "|c" : ",") + ToText(value);
    return signature;
}

// What is stored and remembered of the present tier.
struct StampState {
    int tier = GraphicsQualityLevels::CurrentTier();
    bool perProcess = LoadPolicy::FirstRaceWarmPerProcess;
    std::string id = WarmupEntryId(GraphicsQualityLevels::PlatformPrefix, tier);
    std::string key = FirstRace::StampKey(GraphicsQualityLevels::PlatformPrefix, tier);
    std::string stamp = FirstRace::Stamp(), saved = Preferences::GetText(key);
    std::string failed = perProcess && saved == stamp ? Preferences::GetText(FirstRace::FailKey(key)) : "";
    std::string warmedHere = warmedThisProcess[key];

    const char* RunReason() const {
        if (!LoadPolicy::FirstRaceDrawWarmup) return nullptr;
        return FirstRace::RunReason(FirstRace::Force, perProcess, stamp, saved, failed, warmedHere);
    }
    void Record(bool hasFailed) const {
        Preferences::SetText(key, stamp);
        if (hasFailed) {
            Preferences::SetText(FirstRace::FailKey(key), stamp);
        } else {
            warmedThisProcess[key] = stamp;
            Preferences::Delete(FirstRace::FailKey(key));
        }
        Preferences::Flush();
    }
};

// While it exists, the live warm-up writes to the same receiver.
struct SharedSink {
    const GraphicsLogSink own = RaceDrawWarmup::Sink;

    SharedSink() {
        if (FirstRace::Sink) RaceDrawWarmup::Sink = FirstRace::Sink;
    }
    ~SharedSink() { RaceDrawWarmup::Sink = own; }
};

// Ends the work when it throws or its time is over, and tells why.
Routine WithinLimit(Routine work, double seconds, std::string& failure) {
    SteppedRoutine stepped(std::move(work));
    for (const double end = Time::Real() + seconds; Time::Real() <= end;) {
        try {
            if (!stepped.Step()) co_return;
        } catch (const std::exception& error) {
            LogError(error.what());
            failure = TypeName(typeid(error));
            co_return;
        }
        co_await WaitAwaiter{stepped.At()};
    }
    LogWarning(Format("[FirstRaceDrawWarmup] stopped at the {0:0} s limit; the intro may compile the rest", seconds));
    failure = "timeout";
}

}  // namespace

std::string FirstRace::Stamp() { return Format("{0}|{1}{2}", BuildStamp(), ListVersion, CustomSignature()); }

const char* FirstRace::RunReason(bool force, bool perProcess, std::string_view stamp, std::string_view saved,
                                 std::string_view failed, std::string_view warmedHere) {
    if (force) return ReasonForce;
    if (saved != stamp) return ReasonStamp;
    return perProcess && warmedHere != stamp && failed != stamp ? ReasonProcess : nullptr;
}

const char* FirstRace::SkipReason(bool on, bool perProcess, std::string_view stamp, std::string_view failed,
                                  std::string_view warmedHere) {
    if (!on) return SkipOff;
    if (perProcess && warmedHere == stamp) return SkipProcess;
    return perProcess && failed == stamp ? SkipFailed : SkipStamp;
}

bool FirstRace::Due() { return StampState().RunReason() != nullptr; }

void FirstRace::LogSkip() {
    if (!Sink) return;
    const StampState state;
    const char* reason =
        SkipReason(LoadPolicy::FirstRaceDrawWarmup, state.perProcess, state.stamp, state.failed, state.warmedHere);
    Sink(Format("DRAWWARM first skip reason={0} perProcess={1} entry={2}", reason, int{state.perProcess}, state.id));
}

Routine FirstRace::Run(WarmupProgress progress) {
    const StampState state;
    const char* reason = state.RunReason();
    if (!reason) co_return LogSkip();

    bool complete = false;
    std::string failure;
    {
        const SharedSink sink;
        const std::function<void(bool)> done = [&complete](bool whole) { complete = whole; };
        co_await WithinLimit(RaceDrawWarmup::RunLive(progress, done), LimitSeconds, failure);
    }
    const bool isStamped = complete || !failure.empty();
    if (isStamped) state.Record(!failure.empty());
    if (Sink)
        Sink(Format("DRAWWARM first done reason={0} perProcess={1} entry={2} stamped={3} fail={4} force={5}", reason,
                    int{state.perProcess}, state.id, isStamped, failure.empty() ? "-" : failure, Force));
}

void FirstRace::ResetStatics() {
    Force = false;
    Sink = nullptr;
    warmedThisProcess.clear();
}
