/*
 * Installs the memory brake and the streaming budget while this manager is enabled, and gives both
 * a fresh start when a scene begins to load. Beside that, a routine looks at the device's memory
 * at fixed intervals until it is stopped on disabling.
 */
#include "app/managers/cache_clear_manager.h"

#include "engine/app/loop.h"
#include "engine/services/device.h"
#include "engine/ui/views/game_event.h"
#include "foundation/helpers/ui_names.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/adaptation/mip_streaming_budget.h"

DESCRIBE(CacheClearManager) {}

void CacheClearManager::OnEnableInit() {
    subscriptions.Add(GameEvents::OnSent, Bind<&CacheClearManager::OnGameEvent>(this));
    MemoryPressureBrake::Install(*this);
    MipStreamingBudget::Install(*this);
    watch = StartRoutine(WatchMemory());
}

void CacheClearManager::OnDisableInit() {
    subscriptions.Clear();
    MemoryPressureBrake::Uninstall();
    MipStreamingBudget::Uninstall(*this);
    watch.Stop();
}

void CacheClearManager::OnGameEvent(const std::string& name) {
    // Every game event that is sent arrives here, so the others are dropped first.
    if (name != GameEventNameStrings::StartLoadScene) return;
    MemoryPressureBrake::Reset();
    MipStreamingBudget::EndRace();
}

// A PC sends no notice when its memory runs short.
Routine CacheClearManager::WatchMemory() {
    constexpr double kSecondsBetweenLooks = 5;
    while (true) {
        co_await RealSeconds(kSecondsBetweenLooks);
        // No further notice is raised while the brake is engaged.
        if (!MemoryPressureBrake::Engaged() && Device::Get().Memory().low) Loop::OnLowMemory();
    }
}
