// Owners call their managers in a fixed order:
//
//     CallManagers(ManagerHook::OnEnableInit, {registry->timeManager, registry->inputGlyphsManager});
//
// One that is missing or fails is logged, and the others get their call all the same: otherwise the game would never begin.
#pragma once

#include "engine/core/object.h"

enum class ManagerHook { InitAwake, OnEnableInit, OnDisableInit };

struct ManagerPlace {
    template <class T>  // may be only declared
    ManagerPlace(const Ref<T>& manager, const std::type_info& type = typeid(T*)) : manager(manager.Any()), type(&type) {}
    Object* manager;
    const std::type_info* type;
};

void CallManagers(ManagerHook hook, std::initializer_list<ManagerPlace> managers);

// A step that others follow whatever becomes of it: an error is logged.
void StartStep(const char* name, const std::function<void()>& step);
