// Deletes the player's progress and keeps what was answered about privacy, and the settings.
#pragma once

#include "engine/standard.h"

namespace Quenbrel::Managers {

class LocalProgress {
public:
    static bool WipePending();     // it was asked for, and no save has been loaded since
    static bool NoticePending();   // the player is to be told
    static bool ReloadRequired();  // this run still holds what was deleted
    static void Request(bool notice);
    static void BeforeSaveLoad();  // finishes what an earlier run could not
    static void ClearNotice();
    static void Delete();

private:
    static bool loadStarted;  // in this run
};

}  // namespace Quenbrel::Managers
