/*
 * Plays a made-up course of heat to the thermal scaler during a drive and logs how the scaler
 * responds. The probe calls TellHeat, which installs at "start", uninstalls at "end" and logs a
 * status line at other points. Install sets the scaler's overrides and keeps the usual battery
 * levels in fakeHeat; while that is filled, the fake is in force. Uninstall takes the overrides
 * away and writes the battery levels back.
 */
#include "bench/knobs/thermal_auto_bench.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "engine/text/words.h"
#include "graphics/adaptation/device_thermal.h"
#include "graphics/adaptation/thermal_auto_scaler.h"

using Bench = CameraMotionBlurBench;
using Scaler = ThermalAutoScaler;

namespace {

struct FakeHeat {
    List<std::pair<float, int>> schedule;  // s since it began, level
    double start = 0;                      // s of real time
    std::array<float, 3> usualBattery;     // degrees
};
[[clang::no_destroy]] std::optional<FakeHeat> fakeHeat;

// Needs a filled fakeHeat. StatusLine and Uninstall test for it, and FakeSignal is only hooked in
// while it exists.
double HeatSeconds() { return Time::Real() - fakeHeat->start; }

void TellHeat(const BenchConfig& config, const std::string& at) {
    if (at == "start") ThermalAutoBench::Install(config);
    else if (at == "end") ThermalAutoBench::Uninstall();
    else BenchLog("{0}", ThermalAutoBench::StatusLine());
}
const GameplayProbe heatOfDrive(GameplayProbe::Heat, {.tell = TellHeat});

}  // namespace

void ThermalAutoBench::Install(const BenchConfig& config) {
    // With nothing asked for, fakeHeat is not filled by this call.
    if (config.ThermAuto.empty() && config.FakeTherm.empty() && config.ThermBat.empty() && config.ThermBudgetFps <= 0) return;
    // A second Install without an Uninstall between them takes over the levels saved first.
    // Otherwise it would save the changed levels as the usual ones.
    const auto usualBattery = fakeHeat ? fakeHeat->usualBattery : DeviceThermal::BatteryC;
    fakeHeat = {.start = Time::Real(), .usualBattery = usualBattery};

    static const std::map<std::string, Scaler::Mode> kModes = {
        {"off", Scaler::Mode::Off}, {"lock", Scaler::Mode::Lock}, {"auto", Scaler::Mode::Auto}};
    // A word that is not in the table leaves the override as it is.
    if (const auto mode = kModes.find(config.ThermAuto); mode != kModes.end()) Scaler::ModeOverride = mode->second;
    if (const auto schedule = TryParseSchedule(config.FakeTherm)) {
        fakeHeat->schedule = *schedule;
        Scaler::SignalOverride = FakeSignal;
    }
    const List<std::string> battery = Bench::SplitList(config.ThermBat);
    // At most three levels are taken. A list of two leaves the third as it was, and an entry that
    // cannot be read counts as 0.
    for (int i = 0; i < std::min(battery.Count(), 3); ++i) DeviceThermal::BatteryC[i] = Bench::TryFloat(battery[i]).value_or(0);
    Scaler::BudgetFpsOverride = config.ThermBudgetFps;
    Scaler::Log = [](const std::string& message) { Bench::Log(message); };

    const auto& levels = DeviceThermal::BatteryC;
    BenchLog("THERMAUTO install thermAuto={0} fake={1} bat={2},{3},{4} budgetFps={5} {6}",
             config.ThermAuto.empty() ? "game" : config.ThermAuto, config.FakeTherm.empty() ? "-" : config.FakeTherm, levels[0],
             levels[1], levels[2], config.ThermBudgetFps, Scaler::StatusText());
}

int ThermalAutoBench::FakeSignal() {
    int level = -1;
    // The last entry whose time has come wins, which relies on rising times. With "1@10,3@60" the
    // level is -1 at 5 s, 1 at 30 s and 3 from 60 s on.
    for (const auto& [seconds, next] : fakeHeat->schedule)
        if (seconds <= HeatSeconds()) level = next;
    return level;
}

std::string ThermalAutoBench::StatusLine() {
    return Format("THERMAUTO status t={0:0} {1}", fakeHeat ? HeatSeconds() : Time::Real(), Scaler::StatusText());
}

void ThermalAutoBench::Uninstall() {
    if (!fakeHeat) return;
    // This is logged first, because the time needs fakeHeat and the status should still show the
    // overrides.
    BenchLog("THERMAUTO end t={0:0} {1}", HeatSeconds(), Scaler::StatusText());
    Scaler::ModeOverride.reset();
    Scaler::SignalOverride = nullptr;
    Scaler::BudgetFpsOverride = 0;
    Scaler::Log = nullptr;
    DeviceThermal::BatteryC = fakeHeat->usualBattery;
    fakeHeat.reset();
}

std::optional<List<std::pair<float, int>>> ThermalAutoBench::TryParseSchedule(std::string_view text) {
    List<std::pair<float, int>> schedule;
    for (const std::string& item : Split(text, ",")) {
        const size_t at = item.find('@');
        if (at == std::string::npos) return {};
        const auto level = Bench::TryInt(std::string_view(item).substr(0, at));
        const auto seconds = Bench::TryFloat(std::string_view(item).substr(at + 1));
        // One bad entry refuses the whole text: levels run from -1 to 3, and seconds may not be
        // negative.
        if (!level || *level < -1 || *level > 3 || !seconds || *seconds < 0) return {};
        // Times must rise strictly, so "2@30,1@30" is refused. FakeSignal depends on this order.
        if (!schedule.empty() && *seconds <= schedule.back().first) return {};
        schedule.push_back({*seconds, *level});
    }
    return schedule;
}
