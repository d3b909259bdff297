#pragma once

#include "engine/core/ordered_map.h"
#include "engine/events/event.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/app.h"

// Ends the managers of a scene in the order in which they registered, before another scene is loaded.
class SceneOrvanEventManager : public SubManager {
public:
    void InitAwake() override { functions.Clear(); }
    void OnEnableInit() override;
    void OnDisableInit() override;
    void CallFunctions(OrvanEventFunction function);

private:
    void Register(OrvanEventFunction function, Ref<Component> component, Handler<> step);
    void OnGameEvent(const std::string& name);
    void OnReloadGameStarted() { CallFunctions(OrvanEventFunction::Disable); }

    OrderedMap<OrvanEventFunction, List<std::pair<Ref<Component>, Handler<>>>> functions;
    Subscriptions subscriptions{this};
};
