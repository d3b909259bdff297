/*
 * Frees memory in steps after a low-memory warning, from unused assets to the second cameras and
 * then the textures' top mips. Install() names the host on which Trigger() runs the steps as a
 * routine, one run at a time. If enough memory is left to spare the textures, a second routine
 * keeps watching and takes that step later. MipOffset and the switch-off flag outlast a run, so
 * another warning skips what is already done until Reset() clears them.
 */
#include "graphics/adaptation/memory_pressure_brake.h"

#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/objects/component.h"
#include "engine/platform/counter.h"
#include "engine/render/texture.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"

using Brake = MemoryPressureBrake;

namespace {

constexpr double kWatchSeconds = 2;

[[clang::no_destroy]] Ref<Component> brakeHost;
[[clang::no_destroy]] RunningRoutine braking, watching;
// The watcher's mip step runs outside of braking, so IsBraking() needs this flag to see it.
bool watcherIsStepping = false;

bool IsBraking() { return braking || watcherIsStepping; }
// A counter that can't be read shows as 0.
double CountedMB(std::string_view counter) { return static_cast<double>(Counter::Read(counter).value_or(0)) / (1 << 20); }
double AllocatedMB() { return CountedMB("Total Used Memory"); }
double TextureMB() { return CountedMB("Texture Memory"); }

void SwitchSecondCameras(bool off) {
    Brake::ReflectionAndMirrorOff = off;
    CarRealtimeReflectionSettings::LowMemoryOff = off;
    CockpitMirrorSettings::LowMemoryOff = off;
}

Routine StepMips(int available, int footprintBefore) {
    // Set before the first wait, so that whoever checks it during the three seconds sees the step
    // as taken.
    Brake::MipOffset = Brake::MipStep;
    TextureDetail::SetMipLimit(TextureDetail::MipLimit() + Brake::MipStep);
    co_await RealSeconds(1);
    const int soon = Brake::FootprintMB();
    co_await RealSeconds(2);
    const int after = Brake::FootprintMB();
    Brake::Log(Format("BRAKE mip+{0} availMB={1} footMB1s={2} footMB3s={3} freedMB={4} texMB={5:0.0} mipLimit={6}",
                      Brake::MipStep, available, soon, after, Brake::Delta(footprintBefore, after), TextureMB(),
                      TextureDetail::MipLimit()));
}

// Unlike the run after a warning, this one acts only on a real reading.
Routine WatchHeadroom() {
    while (Brake::MipOffset == 0) {
        co_await RealSeconds(kWatchSeconds);
        // A brake that is running decides about the mips itself.
        if (IsBraking() || Brake::MipOffset != 0) continue;
        const int available = Brake::AvailableMB();
        if (available < 0 || available >= Brake::MipStepBelowAvailableMB) continue;
        watcherIsStepping = true;
        co_await StepMips(available, Brake::FootprintMB());
        watcherIsStepping = false;
    }
}

Routine StepMipsOrWatch(int footprint) {
    const int available = Brake::AvailableMB();
    // A missing reading, -1, is below the limit too: after a warning the step is taken unless
    // enough memory is known to be there.
    if (available < Brake::MipStepBelowAvailableMB) {
        co_await StepMips(available, footprint);
        co_return;
    }
    Brake::Log(Format("BRAKE mipSkip availMB={0} below={1}", available, Brake::MipStepBelowAvailableMB));
    if (!watching) watching = brakeHost->StartRoutine(WatchHeadroom());
}

Routine RunBrake(std::string reason) {
    const int atStart = Brake::FootprintMB();
    Brake::Log(Format("BRAKE start reason={0} engaged={1} footMB={2} allocMB={3:0} texMB={4:0.0} mipLimit={5}", reason,
                      Brake::Engaged() ? 1 : 0, atStart, AllocatedMB(), TextureMB(), TextureDetail::MipLimit()));
    co_await EndOfFrame();  // nobody is just about to use something
    Assets::ReleaseUnused();
    co_await NextFrame();
    int footprint = Brake::FootprintMB();
    Brake::Log(
        Format("BRAKE unload footMB={0} freedMB={1} allocMB={2:0}", footprint, Brake::Delta(atStart, footprint), AllocatedMB()));

    if (!Brake::ReflectionAndMirrorOff) {
        SwitchSecondCameras(true);
        co_await NextFrame();
        co_await NextFrame();
        // Moves the last reading to before and takes a new one, so that the log shows what this
        // step alone has freed.
        const int before = std::exchange(footprint, Brake::FootprintMB());
        Brake::Log(Format("BRAKE reflMirrorOff footMB={0} freedMB={1}", footprint, Brake::Delta(before, footprint)));
    }
    if (Brake::MipOffset == 0) co_await StepMipsOrWatch(footprint);

    footprint = Brake::FootprintMB();
    Brake::Log(Format("BRAKE end reason={0} footMB={1} freedTotalMB={2} warnings={3}", reason, footprint,
                      Brake::Delta(atStart, footprint), Brake::Warnings));
}

void StopWatching() {
    watching.Stop();
    // A routine stopped within StepMips() never gets to clear this itself, and Trigger() would
    // then refuse every later warning.
    watcherIsStepping = false;
}

}  // namespace

void Brake::Install(Component& host) {
    // A second call changes nothing, even with another host, so the warning is heard once.
    if (brakeHost) return;
    brakeHost = &host;
    Loop::OnLowMemory += &OnLowMemory;
}

void Brake::Uninstall() {
    Loop::OnLowMemory -= &OnLowMemory;
    braking.Stop();
    StopWatching();
    brakeHost = nullptr;
}

// The next scene's settings bring the textures back.
void Brake::Reset() {
    StopWatching();
    if (!Engaged()) return;
    MipOffset = 0;
    SwitchSecondCameras(false);
    Log("BRAKE reset");
}

void Brake::Trigger(std::string reason) {
    // A warning during a run is still counted by OnLowMemory(), but starts nothing.
    if (brakeHost && !IsBraking()) braking = brakeHost->StartRoutine(RunBrake(std::move(reason)));
}

void Brake::OnLowMemory() { Trigger(Format("lowMemory#{0}", ++Warnings)); }

// Positive when memory was freed: 900 and then 850 gives 50.
std::string Brake::Delta(int before, int after) { return before < 0 || after < 0 ? "?" : std::to_string(before - after); }
