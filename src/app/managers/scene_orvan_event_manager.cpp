#include "app/managers/scene_orvan_event_manager.h"

#include "app/boot/manager_calls.h"
#include "engine/ui/views/game_event.h"
#include "foundation/events/common.h"
#include "foundation/helpers/ui_names.h"

using namespace Quenbrel::Common;

DESCRIBE(SceneOrvanEventManager) {}

void SceneOrvanEventManager::OnEnableInit() {
    subscriptions.Add(EventManager::OnRegisterOrvanEventFunction, Bind<&SceneOrvanEventManager::Register>(this));
    subscriptions.Add(EventManager::OnReloadGameStarted, Bind<&SceneOrvanEventManager::OnReloadGameStarted>(this));
    subscriptions.Add(GameEvents::OnSent, Bind<&SceneOrvanEventManager::OnGameEvent>(this));
}
void SceneOrvanEventManager::OnDisableInit() { subscriptions.Clear(); }

void SceneOrvanEventManager::Register(OrvanEventFunction function, Ref<Component> component, Handler<> step) {
    functions[function].emplace_back(std::move(component), std::move(step));
}

void SceneOrvanEventManager::CallFunctions(OrvanEventFunction function) {
    const auto* registered = functions.Find(function);
    if (!registered) return;
    for (const auto& [component, step] : List<std::pair<Ref<Component>, Handler<>>>(*registered)) {
        if (!component) continue;  // its scene has gone
        StartStep("The end of the old scene", step);
        if (function == OrvanEventFunction::Disable) component->SetEnabled(false);
    }
}

void SceneOrvanEventManager::OnGameEvent(const std::string& name) {
    if (name != GameEventNameStrings::StartLoadScene) return;
    CallFunctions(OrvanEventFunction::Disable);
    functions.Clear();
}
