/*
 * Answers a low-memory warning with a routine on the host that releases unused assets at the end
 * of the frame.
 */
#include "graphics/memory_pressure_brake.h"

#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/objects/component.h"

namespace {

[[clang::no_destroy]] Ref<Component> owner;
[[clang::no_destroy]] RunningRoutine running;

Routine ReleaseUnused() {
    co_await EndOfFrame();  // nobody is just about to use something
    LogInfo("Memory runs short: " + std::to_string(Assets::ReleaseUnused()) + " unused assets are gone");
}

void OnLowMemory() {
    // Warnings that come while a release is still running start no second one.
    if (owner && !running) running = owner->StartRoutine(ReleaseUnused());
}

}  // namespace

void MemoryPressureBrake::Install(Component& host) {
    // While a host is set, another call must not add the handler twice.
    if (owner) return;
    owner = &host;
    Loop::OnLowMemory += &OnLowMemory;
}

void MemoryPressureBrake::Uninstall() {
    Loop::OnLowMemory -= &OnLowMemory;
    owner = nullptr;
}

void MemoryPressureBrake::Reset() { running.Stop(); }
