/*
 * Shows the win or loss header and the sign of a police bust. The header starts with what is known
 * or forecast when it appears, and corrects itself when the result is set. The bust sign checks
 * the race's flag each frame, but acts only on a change.
 */
#include "ui/race/results/finish_banners.h"

#include "engine/ui/animator.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/localization_helper.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(WinLoseHeader) {
    FIELD(winLoseTexts);
    FIELD(animator);
    FIELD(bgColors);
    FIELD(bgImage);
}
DESCRIBE(BustedGameOverUI) {
    FIELD(root);
    FIELD(policeBadge);
}

// The objectives are settled only after the last camera; until then the race's own forecast holds.
void WinLoseHeader::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(RaceHub::OnRaceResultSet, Bind<&WinLoseHeader::OnRaceResultSet>(this));
    SetWinLoseText(PlayedRace()->IsAllObjectivesSuccess() ||
                   ReferenceManager_RacingSystem::Instance()->gameModeManager->WouldPlayerWin());
}

void WinLoseHeader::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    animator->SetEnabled(false);
    // Forgotten so that the next showing plays its animation even for the same result.
    shownResult.reset();
}

void WinLoseHeader::OnRaceResultSet() { SetWinLoseText(PlayedRace()->IsAllObjectivesSuccess()); }

void WinLoseHeader::SetWinLoseText(bool won) {
    // An empty shownResult equals neither outcome, so the first call goes through. A result that
    // confirms the forecast stops here, and the animation does not play twice.
    if (std::exchange(shownResult, won) == won) return;
    for (const Ref<Label>& text : winLoseTexts) text->SetText(LocalizationHelper::GetTranslation(won ? "YOU_WIN" : "YOU_LOSE"));
    // The list needs two colours, the win first.
    bgImage->SetColor(bgColors[won ? 0 : 1]);
    animator->SetEnabled(true);
    animator->SetTrigger("play");
}

void BustedGameOverUI::Update() { Show(ActiveRace().EndedByPoliceBust); }

void BustedGameOverUI::Show(bool busted) {
    // Init and disable of the badge stay paired, as nothing happens while the root is already in
    // the wanted state.
    if (!root || root->IsActiveSelf() == busted) return;
    root->SetActive(busted);
    if (busted) policeBadge->OnEnableInit();
    else policeBadge->OnDisableInit();
}
