#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"

class GlobalVariablesHolder_SO;
class PlayerLevelConstants_SO;

// Adds the experience that the player earns, and lets the level rise.
class PlayerLevelManager : public Component, public ISubManager {
public:
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void AddXP(float amount);  // by one level at most, however much it is
    void LevelUp();

private:
    void OnPlayerEarnedXp(float amount);

    Ref<GlobalVariablesHolder_SO> globalVariables;
    Ref<PlayerLevelConstants_SO> playerLevelConstants;
    Subscriptions subscriptions{this};
};
