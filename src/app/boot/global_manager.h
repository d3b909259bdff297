#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"

class GlobalManager_AfterFetch;
class ReferenceManager_Global;

// Starts the managers that need no saved state. The others follow when the fetch of remote values has ended, well or badly.
class GlobalManager : public Component {
public:
    Ref<GlobalManager_AfterFetch> globalManager_AfterFetch;  // the template of the second part
    Ref<ReferenceManager_Global> referenceManager_Global;
    bool isInited = false;           // its first frame has come
    bool afterFetchStarted = false;  // the end of the fetch was reported

    void Awake();
    void OnEnable();
    void Start() { isInited = true; }
    void Update();
    void OnDisable();

private:
    void Init();
    void OnRemoteConfigFetch(bool fetched);
    Routine StartAfterFetch();

    Subscriptions subscriptions{this};
};
