#include "app/boot/manager_calls.h"

#include "engine/core/log.h"
#include "engine/core/type_name.h"
#include "foundation/init/hooks.h"

namespace {

template <class Owned>
void Call(ManagerHook hook, Owned& manager) {
    if (hook == ManagerHook::OnEnableInit) manager.OnEnableInit();
    else if (hook == ManagerHook::OnDisableInit) manager.OnDisableInit();
    else if constexpr (std::is_same_v<Owned, ISubManager>) manager.InitAwake();
}

std::string NameOf(const ManagerPlace& place) {
    std::string name = TypeName(*place.type);
    name.resize(name.find_last_not_of(" *") + 1);
    return name;
}

void LogMissing(std::initializer_list<ManagerPlace> managers) {
    static std::set<std::string> known;
    std::string missing;
    for (const ManagerPlace& place : managers)
        if (!place.manager && known.insert(NameOf(place)).second) missing += (missing.empty() ? "" : ", ") + NameOf(place);
    if (!missing.empty()) LogInfo("Managers that the game does not have yet: " + missing);
}

}  // namespace

void CallManagers(ManagerHook hook, std::initializer_list<ManagerPlace> managers) {
    if (hook != ManagerHook::OnDisableInit) LogMissing(managers);
    for (const ManagerPlace& place : managers) {
        if (!place.manager) continue;
        StartStep(NameOf(place).c_str(), [&] {
            if (auto* sub = dynamic_cast<ISubManager*>(place.manager)) Call(hook, *sub);
            else if (auto* init = dynamic_cast<IMonoInit*>(place.manager)) Call(hook, *init);
            else throw std::logic_error("it has none of the hooks of a manager");
        });
    }
}

void StartStep(const char* name, const std::function<void()>& step) {
    try {
        step();
    } catch (const std::exception& error) {
        LogError(std::string(name) + " failed: " + error.what());
    }
}
