#include "app/managers/cache_clear_manager.h"

#include "engine/ui/views/game_event.h"
#include "foundation/helpers/ui_names.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/adaptation/mip_streaming_budget.h"

DESCRIBE(CacheClearManager) {}

void CacheClearManager::OnEnableInit() {
    GameEvents::OnSent += Bind<&CacheClearManager::OnGameEvent>(this);
    MemoryPressureBrake::Install(*this);
    MipStreamingBudget::Install(*this);
}
void CacheClearManager::OnDisableInit() {
    GameEvents::OnSent -= Bind<&CacheClearManager::OnGameEvent>(this);
    MemoryPressureBrake::Uninstall();
    MipStreamingBudget::Uninstall(*this);
}

void CacheClearManager::OnGameEvent(const std::string& name) {
    if (name != GameEventNameStrings::StartLoadScene) return;
    MemoryPressureBrake::Reset();
    MipStreamingBudget::EndRace();
}
