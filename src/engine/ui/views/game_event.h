// Short messages by which screens, pop-ups and what follows them tell each other to go on.
//
//     GameEvents::Send("StartLoadScene");
//     GameEvents::OnSent += Bind<&CacheClearManager::OnGameEvent>(this);    // void OnGameEvent(const std::string& name)
#pragma once

#include "engine/events/event.h"

class GameEvents {
public:
    [[clang::no_destroy]] static inline constinit Event<const std::string&> OnSent;
    static void Send(const std::string& name) { OnSent(name); }
};
