/*
 * Experience arrives as an event, is added to the player's level data in the global variables, and
 * may raise the level by one. InitAwake fetches the holders that the other methods use, so it must
 * run before experience is added. Saving is asked for once per event.
 */
#include "foundation/holders/player_level.h"

#include "foundation/events/common.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/player_level_manager.h"

using namespace Quenbrel::Common;

DESCRIBE(PlayerLevelData) {
    FIELD(currentLevel).Saved("cl");
    FIELD(xpGainedInThisLevel).Saved("xpt");
    FIELD(xpRequiredForNextLevel);
}
DESCRIBE(PlayerLevelConstants_SO) { FIELD(curve); }
DESCRIBE(PlayerLevelManager) {}

void PlayerLevelData::SetToDefaultValues() {
    currentLevel->Value = 1;
    xpGainedInThisLevel->Value = 0;
    // LevelPercantage divides by this, so it must not be 0.
    xpRequiredForNextLevel->Value = 1;
}

void PlayerLevelManager::InitAwake() {
    globalVariables = GlobalVariablesHolder_SO::Instance();
    playerLevelConstants = GlobalConstantsHolder_SO::Instance()->playerLevelConstants;
    PlayerLevelData& level = globalVariables->playerLevelData;
    // Derived from the level because it is not saved; the progress has to be loaded by now.
    level.xpRequiredForNextLevel->Value = playerLevelConstants->GetRequiredXPAtLevel(level.currentLevel->Value);
}
void PlayerLevelManager::OnEnableInit() {
    subscriptions.Add(EventManager::OnPlayerEarnedXp, Bind<&PlayerLevelManager::OnPlayerEarnedXp>(this));
}
void PlayerLevelManager::OnDisableInit() { subscriptions.Clear(); }

void PlayerLevelManager::OnPlayerEarnedXp(float amount) {
    // AddXP does not save by itself; whoever calls it directly has to see to that.
    AddXP(amount);
    globalVariables->SaveAtEndOfTheFrame();
}

void PlayerLevelManager::AddXP(float amount) {
    PlayerLevelData& level = globalVariables->playerLevelData;
    level.LastXpGained = amount;
    level.xpGainedInThisLevel->Value += amount;
    if (level.xpGainedInThisLevel->Value >= level.xpRequiredForNextLevel->Value) LevelUp();
}

void PlayerLevelManager::LevelUp() {
    PlayerLevelData& level = globalVariables->playerLevelData;
    ++level.currentLevel->Value;
    // Must come before the new requirement is set. With 130 gained of 100 required, 30 carry over;
    // a surplus that fills the next level too waits for the next AddXP.
    level.xpGainedInThisLevel->Value -= level.xpRequiredForNextLevel->Value;
    level.xpRequiredForNextLevel->Value = playerLevelConstants->GetRequiredXPAtLevel(level.currentLevel->Value);
    // Announced last, so listeners find the new level and requirement in place.
    EventManager::PlayerLevelUp(level.currentLevel->Value);
}
