#pragma once

#include "engine/objects/scene.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class GlobalConstantsHolder_SO;
class GlobalVariablesHolder_SO;

// Keeps the global variables' notion of the current scene in step with the active one.
class ActiveSceneController : public SubManager {
public:
    Ref<GlobalVariablesHolder_SO> globalVariables;
    Ref<GlobalConstantsHolder_SO> globalConstants;

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void DealWithActiveScene(const std::string& sceneName);
    void SetSceneBaseNameEnum(const std::string& sceneName);  // throws for a scene that the constants do not name

private:
    void OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>& now);

    Subscriptions subscriptions{this};
};
