#include "ui/race/results/win_lose_ui.h"

#include "app/managers/tutorial_first_race_manager.h"
#include "career/active_race/race_reward_breakdown.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/catalogue/race_types.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/cash_constants.h"
#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/game_over_rewarded.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/results/game_over_car_snapshot_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/text_number_animator.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/menu/panels/bottom_panel.h"
#include "ui/race/menu/panels/chapter_background.h"
#include "ui/race/menu/panels/combatants.h"
#include "ui/race/menu/panels/objectives_ui.h"
#include "ui/race/results/rewarded_game_over_controller.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(WinLoseUI_Base::WinLoseVisuals) {
    FIELD(titleTerm);
    FIELD(titleColor);
    FIELD(accentColor);
    FIELD(titleBgSprite).MayBeEmpty();
    FIELD(stateOnlyObjects);
}
DESCRIBE(WinLoseUI_Base) {
    FIELD(winVisuals);
    FIELD(loseVisuals);
    FIELD(titleLocalize);
    FIELD(titleTexts);
    FIELD(titleBgImage).MayBeEmpty();
    FIELD(accentImages);
    FIELD(backgroundImageSpriteUIAddressedAtlas);
    FIELD(citySpriteUIAddressedAtlas).MayBeEmpty();
    FIELD(mainObjectivesUI).MayBeEmpty();
    FIELD(masteryObjectivesUI).MayBeEmpty();
    FIELD(combatantsUI);
    FIELD(bottomPanelUI);
    FIELD(rewardText).MayBeEmpty();
    FIELD(finishTimeText).MayBeEmpty();
    FIELD(allRewardsDetailButton);
    FIELD(rewardedGameOverControllerSpin).MayBeEmpty();
    FIELD(rewardedGameOverController).MayBeEmpty();
    FIELD(restartButtonGO);
    FIELD(masteryRestartButtonGO);
}

void WinLoseUI_Base::Init(bool success) {
    isWin = success;
    raceSO = PlayedRace();
    ApplyVisuals();
    DealWithObjectives();
    ShowFinishTime();
    // Once: enabled anew, as for another language, it must not offer the video a second time.
    if (!isInited) {
        SelectRewardedController();
        SetRewards();
    }
    SetRightBottomButtons();
}

void WinLoseUI_Base::FirstInit() {
    ElementBaseUpdate::FirstInit();
    allRewardsDetailButton->OnClick += [] {
        Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::GameOverAllRewardsPopUp);
    };
}

void WinLoseUI_Base::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    combatantsUI->InitWithRace(raceSO);
    combatantsUI->SetEliminated(!isWin, isWin && combatantsUI->HasDefeatedOpponent());
    combatantsUI->SetOpponentResultSpeech(isWin);
    combatantsUI->SetPlayerWinEffect(isWin);
    bottomPanelUI->Init(raceSO->raceCategoryListHolder, raceSO);
    ChapterBackground::Apply(
        backgroundImageSpriteUIAddressedAtlas, citySpriteUIAddressedAtlas,
        AllRaceListHolders_SO::Instance()->allChaptersHolder->GetChapterHolderByCategory(raceSO->raceCategoryListHolder));

    enabledParts = {combatantsUI, bottomPanelUI, activeRewardedGameOverController, mainObjectivesUI, masteryObjectivesUI};
    std::erase(enabledParts, nullptr);
    for (const Ref<ElementBaseUpdate>& part : enabledParts) part->OnEnableInit();
    if (rewardText) rewardText->OnEnableInit();

    subscriptions.Add(InGameHub::OnGameOverSnapshotsTaken, Bind<&WinLoseUI_Base::OnGameOverSnapshotsTaken>(this));
    ReferenceManager_RacingSystem::Instance()->gameOverCarSnapshotManager->Take(combatantsUI->OpponentCar);
}

void WinLoseUI_Base::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    subscriptions.Clear();
    for (const Ref<ElementBaseUpdate>& part : std::exchange(enabledParts, {})) part->OnDisableInit();
    if (rewardText) rewardText->OnDisableInit();
    ChapterBackground::Release(backgroundImageSpriteUIAddressedAtlas, citySpriteUIAddressedAtlas);
}

void WinLoseUI_Base::UpdateInit(float deltaTime) {
    for (const Ref<ElementBaseUpdate>& part : enabledParts) part->UpdateInit(deltaTime);
}

bool WinLoseUI_Base::IsBackgroundShown() const {
    const Picture& background = *backgroundImageSpriteUIAddressedAtlas->Image();
    return background.IsEnabled() && background.GetSprite();
}

void WinLoseUI_Base::OnGameOverSnapshotsTaken() {
    combatantsUI->SetOpponentCarImageOverride(
        ReferenceManager_RacingSystem::Instance()->gameOverCarSnapshotManager->OpponentSprite);
}

void WinLoseUI_Base::SelectRewardedController() {
    const Ref<RewardedGameOverController>&plain = rewardedGameOverController, &spin = rewardedGameOverControllerSpin;
    if (ActiveRace().RewardBreakdown.ObjectiveCash > 0 && !TutorialFirstRaceManager::IsPlaying())
        activeRewardedGameOverController = !plain || (spin && spin != plain && IsSpinDue()) ? spin : plain;
    for (const Ref<RewardedGameOverController>& offer : {plain, spin})
        if (offer) offer->object->SetActive(offer == activeRewardedGameOverController);
}

bool WinLoseUI_Base::IsSpinDue() const {
    const Ref<GameOverRewardedRemoteData> wheel = RewardedGameOverController::SpinRemoteData();
    if (!isWin || ActiveRace().IsMultiPlayer || !wheel || wheel->ShowSpinEachRaceCount < 1 || wheel->SpinData.empty())
        return false;
    GlobalVariablesHolder_SO& player = *GlobalVariablesHolder_SO::Instance();
    player.SaveAtEndOfTheFrame();
    return player.GameOverSpinRewardedCount++ % wheel->ShowSpinEachRaceCount == 0;
}

void WinLoseUI_Base::ApplyVisuals() {
    for (const Ref<SceneObject>& part : winVisuals.stateOnlyObjects) part->SetActive(isWin);
    for (const Ref<SceneObject>& part : loseVisuals.stateOnlyObjects) part->SetActive(!isWin);
    const WinLoseVisuals& visuals = isWin ? winVisuals : loseVisuals;
    titleLocalize->SetTerm(visuals.titleTerm);
    for (const Ref<Label>& title : titleTexts) {
        title->SetColor(visuals.titleColor);
        title->SetText(LocalizationHelper::GetTranslation(visuals.titleTerm));
    }
    if (const Ref<Picture> ground = titleBgImage.As<Picture>(); ground && visuals.titleBgSprite)
        ground->SetSprite(visuals.titleBgSprite);
    if (titleBgImage) titleBgImage->SetColor(visuals.accentColor);
    for (const Ref<Graphic>& accent : accentImages) accent->SetColor(visuals.accentColor);
}

void WinLoseUI_Base::ShowFinishTime() {
    if (!finishTimeText) return;
    const double seconds = ReferenceManager_RacingSystem::Instance()->playerActiveCarDravikValuesHolder->raceFinishTime->Value;
    finishTimeText->object->SetActive(isWin && seconds > 0);
    finishTimeText->SetValue("X", StringHelper::Score(seconds));
}

void WinLoseUI_Base::DealWithObjectives() {
    for (const Ref<BeforeRaceObjectivesUI>& objectives : {mainObjectivesUI, masteryObjectivesUI}) {
        if (!objectives) continue;
        objectives->ShowResultIcons = true;
        objectives->EarnedStarsMaskOverride = ActiveRace().MasteryRunResult.PreviouslyEarnedMask;
        objectives->Init(ActiveRace().selectedRaceCategoryListHolder.Value(), raceSO);
    }
}

void WinLoseUI_Base::SetRewards() {
    const RaceRewardBreakdown& breakdown = ActiveRace().RewardBreakdown;
    const int cashReward = ToInt(breakdown.TotalCash);
    if (rewardText) {
        rewardText->Play(0, CurrencyStringConverter::CashCurrency);
        rewardText->Play(cashReward);
    }
    allRewardsDetailButton->object->SetActive(!breakdown.Entries().empty());

    if (!activeRewardedGameOverController) return;
    const CashConstants_SO& cash = *CarSystemConstantsHolder_SO::Instance()->cashConstants;
    const int rewardedCashReward = RoundToInt(cash.GetRewardedPrice(static_cast<float>(cashReward)));
    activeRewardedGameOverController->Init(isWin && activeRewardedGameOverController->IsObjectActive(), rewardedCashReward,
                                           cashReward);
}

void WinLoseUI_Base::SetRightBottomButtons() {
    const RaceCategoryListHolder_SO& series = *raceSO->raceCategoryListHolder;
    const bool blocked = ActiveRace().IsMultiPlayer || TutorialFirstRaceManager::IsPlaying() ||
                         series.raceCategory == RaceCategory::Daily_Car_Delivery ||
                         series.raceCategory == RaceCategory::Sponsored_Race;
    restartButtonGO->SetActive(!blocked && !isWin);
    masteryRestartButtonGO->SetActive(!blocked && isWin && series.IsIncompleteMasteryRace(raceSO->raceIndex));
}
