/*
 * Sends one hook to a list of managers in the given order, each as a guarded step that is logged
 * under the manager's type name when it fails.
 */
#include "app/boot/manager_calls.h"

#include "engine/core/log.h"
#include "engine/core/type_name.h"
#include "foundation/init/hooks.h"

namespace {

// An object reached as IMonoInit has no InitAwake to call, so that hook passes over it without an
// error; the constexpr test keeps the call from being compiled for it.
template <class Owned>
void Call(ManagerHook hook, Owned& manager) {
    if (hook == ManagerHook::OnEnableInit) manager.OnEnableInit();
    else if (hook == ManagerHook::OnDisableInit) manager.OnDisableInit();
    else if constexpr (std::is_same_v<Owned, ISubManager>) manager.InitAwake();
}

std::string NameOf(const ManagerPlace& place) {
    std::string name = TypeName(*place.type);
    // The type is that of a pointer, so "TimeManager *" is cut to "TimeManager" for the log.
    name.resize(name.find_last_not_of(" *") + 1);
    return name;
}

}  // namespace

void CallManagers(ManagerHook hook, std::initializer_list<ManagerPlace> managers) {
    for (const ManagerPlace& place : managers) {
        if (!place.manager && hook == ManagerHook::OnDisableInit) continue;  // it has ended before its owner
        StartStep(NameOf(place).c_str(), [&] {
            // Thrown inside the step, so a missing manager is logged like a failing one and the
            // loop goes on.
            if (!place.manager) throw std::logic_error("the registry lacks it");
            // ISubManager is tried first, since InitAwake is reached through it alone.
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
