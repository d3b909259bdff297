// All dialogs about the online account: its name, its link to the platform, its deletion, and the way back from that.
#pragma once

#include "engine/routines/task.h"

namespace Quenbrel::UI {

class AccountFlow {
public:
    static constexpr int UsernameMaxLength = 16;

    static void Subscribe();  // once, before the first scene
    static void OpenDeleteAccount();
    static void OpenUsernameEditor();
    static Task<> LinkPlatformAsync();
};

}  // namespace Quenbrel::UI
