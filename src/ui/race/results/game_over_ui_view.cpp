/*
 * Runs the screen after a race: it sets up the win or lose part, picks the button in focus, logs
 * the economy and decides between the rating pop-up and an advert. UpdateInit then watches for the
 * moment when the screen hides the world and announces it once per opening. A lost race's delayed
 * advert waits for that same flag, so the flag must be reset before the routine starts.
 */
#include "ui/race/results/game_over_ui_view.h"

#include "engine/tween/sequence.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/view.h"
#include "engine/ui/views/view_base.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/results/game_over_world_releaser.h"
#include "services/ads/ad_events.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/animation/multi_tween_animation_controller.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/rate_us_pop_up.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/results/win_lose_ui.h"

DESCRIBE(GameOverUIView) {
    FIELD(multiTweenAnimationController);
    FIELD(winLoseUIBase);
    FIELD(homeButton);
    FIELD(mainButtons);
}

void GameOverUIView::FirstInit() {
    ViewManagerIuPdate::FirstInit();
    uiView = UIView();
}

void GameOverUIView::OnEnableInit() {
    ViewManagerIuPdate::OnEnableInit();
    const bool isWin = PlayedRace()->IsAllObjectivesSuccess();
    isWorldCoveredSent = false;
    winLoseUIBase->Init(isWin);
    winLoseUIBase->OnEnableInit();
    ChooseFirstFocus();
    LogEconomy();
    // The two exclude each other: when the rating pop-up is queued, no advert is arranged here.
    if (!DealWithRateUsPopup()) DealWithInterstitial(isWin);

    Layout::RebuildNow(*Get<RectTransform>());  // the animations end where they find things
    multiTweenAnimationController->ComeInAnimation();
    subscriptions.Add(ButtonMessage::OnSent, Bind<&GameOverUIView::BackControl>(this));
}

void GameOverUIView::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    winLoseUIBase->OnDisableInit();
    subscriptions.Clear();
}

void GameOverUIView::UpdateInit(float deltaTime) {
    ViewManagerIuPdate::UpdateInit(deltaTime);
    winLoseUIBase->UpdateInit(deltaTime);
    // The world counts as covered only when the view is fully visible, its background is shown and
    // the entry animation no longer plays.
    if (isWorldCoveredSent || uiView->GetVisibility() != Visibility::Visible || !winLoseUIBase->IsBackgroundShown()) return;
    if (multiTweenAnimationController->CreatedSequence()->IsPlaying()) return;
    isWorldCoveredSent = true;
    InGameHub::GameOverViewCovered();
}

void GameOverUIView::ChooseFirstFocus() {
    bool isChosen = false;
    for (const Ref<Button>& button : mainButtons) {
        // Exactly the first button that is active and can be pressed gets the focus. The others
        // are set to false, which clears a choice from an earlier opening.
        button->focusFirst = !isChosen && button->object->IsActiveSelf() && button->IsInteractableSelf();
        isChosen |= button->focusFirst;
    }
}

bool GameOverUIView::HasComeIn() const { return multiTweenAnimationController->CreatedSequence()->IsComplete(); }

void GameOverUIView::BackControl(const ButtonMessage& message) {
    // Back acts as the home button, but only once the entry animation is complete; before that it
    // is ignored.
    if (message.id.name == BackButton::kName && HasComeIn()) homeButton->Click();
}

void GameOverUIView::LogEconomy() {
    const Ref<AnalyticsManager> analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    analytics->LogEconomyCashEarning();
    analytics->LogEconomyGoldEarning();
    analytics->LogEconomyCashSpending();
    analytics->LogEconomyGoldSpending();
}

bool GameOverUIView::DealWithRateUsPopup() {
    GlobalVariablesHolder_SO& player = *GlobalVariablesHolder_SO::Instance();
    // Asks once, from the second session and the fifth race on, and only during a winning streak.
    if (player.IsRateUsShown || player.SessionCount < 2 || player.PlayedRaceCount < 5 || player.WinStreak < 1) return false;
    // Tested before the flag is set and saved, so that a pop-up that leads nowhere does not use up
    // the single chance.
    if (!RateUsPopup::LeadsSomewhere()) return false;
    player.IsRateUsShown = true;
    player.SaveAtEndOfTheFrame();
    Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::RateUsPopUp);
    return true;
}

// A winner sees his advert while the next scene loads, a loser at once.
void GameOverUIView::DealWithInterstitial(bool isWin) {
    // After a multiplayer loss this stores false, so the loading screen is not asked for an
    // advert, and none is started here either.
    if (isWin || ActiveRace().IsMultiPlayer) GlobalVariablesHolder_SO::Instance()->IsInterstitialNeedToShowOnLoading = isWin;
    else StartRoutine(ShowInterstitialDelayed());
}

// An advert needs memory: it gives the race's world a while to go first.
Routine GameOverUIView::ShowInterstitialDelayed() {
    co_await Seconds(0.6);
    const Ref<GameOverWorldReleaser> releaser = ReferenceManager_RacingSystem::Instance()->GameOverWorldReleaser;
    // Both waits have a limit in real time: up to 3 s for the cover, then up to 2.4 s for the
    // world's release. With the first 0.6 s the advert comes after about 6 s at the latest, even
    // if neither happens.
    for (const double end = Time::Real() + 3; !isWorldCoveredSent && Time::Real() < end;) co_await NextFrame();
    for (const double end = Time::Real() + 2.4; releaser && !releaser->IsReleased() && Time::Real() < end;) co_await NextFrame();
    // The player may have left the screen during the waits.
    if (Enabled) Quenbrel::StoreSystem::EventManager::ShowInterstitial();
}
