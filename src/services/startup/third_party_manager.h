// Services of other makers that need a start of their own. The start of the game waits until all of them have begun.
#pragma once

#include "foundation/events/hub.h"
#include "foundation/init/mono_init.h"

namespace Quenbrel::ThirdParty::EventManager {
EVENT(FirebaseInitialized);  // remote values, reports and messages can be used
}

class ThirdPartyManager : public SubManager {};

// Begins them one a frame, in their order, and then switches them all on.
class ThirdPartyGeneralManager : public Component {
public:
    List<Ref<ThirdPartyManager>> _thirdPartyGeneralManagers;
    bool IsInited = false;  // all of them are switched on

    static Ref<ThirdPartyGeneralManager> Instance();  // the last one made; empty when it has ended

    void Awake();
    Routine Start();
    void OnDestroy();
};
