/*
 * Runs the pause screen, and carries the pause over the gap between its closing and the countdown
 * of the race screen. When the view goes, it begins a hold; whoever claims that must call Release
 * later, and an unclaimed one releases itself. In multiplayer there is no hold, and blur, full
 * screen and restart are switched off.
 */
#include "ui/race/pause/pause_ui_view.h"

#include "app/boot/reference_manager_global.h"
#include "engine/tween/sequence.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/time_manager.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/menu/panels/objectives_ui.h"

DESCRIBE(PauseUIView) {
    FIELD(restartButton).MayBeEmpty();
    FIELD(objectiveUIs);
}

namespace {

Ref<TimeManager> GetTimeManager() {
    const Ref<ReferenceManager_Global> global = ReferenceManager_Global::Instance();
    return global ? global->timeManager : nullptr;
}

}  // namespace

void PauseExitHold::Begin() {
    // A second Begin while one is pending does nothing, so each hold pauses once and is released
    // once.
    if (isPending || !GetTimeManager()) return;
    isPending = true;
    GetTimeManager()->PauseGame(true);
    DelayedCall(0, ReleaseIfUnclaimed, true);
}

// Clearing the flag as it is read lets only one caller win: after a claim, the delayed release
// finds false and leaves the pause alone.
bool PauseExitHold::TryClaim() { return std::exchange(isPending, false); }

void PauseExitHold::ReleaseIfUnclaimed() {
    if (TryClaim()) Release();
}

void PauseExitHold::Release() {
    if (const Ref<TimeManager> time = GetTimeManager()) time->PauseGame(false);
}

void PauseUIView::FirstInit() {
    ViewManagerIuPdate::FirstInit();
    isMultiplayer = ActiveRace().IsMultiPlayer;
    if (const auto blur = GetUIComponent<BlurryBackgroundView>()) blur->Disabled = isMultiplayer;
    if (const auto fullScreen = GetUIComponent<FullscreenUIView>()) fullScreen->Disabled = isMultiplayer;
    if (restartButton && isMultiplayer) restartButton->SetActive(false);
}

void PauseUIView::OnBeforeComponentOnEnable() {
    for (const Ref<BeforeRaceObjectivesUI>& objectives : objectiveUIs) {
        objectives->ShowResultIcons = false;
        objectives->Init(ActiveRace().selectedRaceCategoryListHolder.Value(), PlayedRace());
    }
}

void PauseUIView::OnDisableInit() {
    // Must come before the base call, which shuts down the view's components: otherwise the game
    // could run for a moment between their pause and this one.
    if (!isMultiplayer) PauseExitHold::Begin();
    ViewManagerIuPdate::OnDisableInit();
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();  // the settings may have changed
}
