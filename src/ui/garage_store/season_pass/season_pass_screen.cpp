#include "ui/garage_store/season_pass/season_pass_screen.h"

#include "app/boot/reference_manager_global.h"
#include "challenges/boards/schedule_service.h"
#include "challenges/game/season_challenge_service.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/seasons/season_pass_manager.h"
#include "economy/store/store_variables.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "foundation/currency/store_events.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/save/variables.h"
#include "foundation/sounds/audio_player_ui.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/buttons/spend_currency_button.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/race/rewards/all_reward_cards_controller.h"
#include "ui/race/rewards/reward_base_ui.h"

DESCRIBE(SeasonRewardSlotUI) {
    FIELD(cardParent);
    FIELD(dueMark);
    FIELD(lockMark);
    FIELD(claimedMark);
}
DESCRIBE(SeasonLevelUI) {
    FIELD(levelText);
    FIELD(progressFill);
    FIELD(reachedMark);
    FIELD(freeSlot);
    FIELD(premiumSlot);
}
DESCRIBE(SeasonChallengeRow) { FIELD(rewardText); }
DESCRIBE(SeasonPassViewManager) {
    FIELD(runningSeason);
    FIELD(betweenSeasons);
    FIELD(timeLeft);
    FIELD(timeToNext);
    FIELD(seasonNameText);
    FIELD(currentLevelText);
    FIELD(pointsText);
    FIELD(pointsFill);
    FIELD(levelStrip);
    FIELD(levelTemplate);
    FIELD(rewardCards);
    FIELD(dailyChallenges);
    FIELD(weeklyChallenges);
    FIELD(dailyClosed);
    FIELD(weeklyClosed);
    FIELD(challengeTemplate);
    FIELD(challengeColor);
    FIELD(claimButton);
    FIELD(premiumButton);
    FIELD(unlockLevelButton);
}
DESCRIBE(SeasonElitePassBenefitsPopUp) {
    FIELD(subHeaderText);
    FIELD(benefitsText);
}
DESCRIBE(SeasonPassNotificationUI) {}

namespace StoreHub = Quenbrel::StoreSystem::EventManager;

namespace {

SeasonPassManager& Seasons() { return *ReferenceManager_Global::Instance()->seasonPassManager; }
const SeasonPassLevelData& Progress() { return *StoreVariables_SO::Instance()->SeasonPassLevelData; }
float WayToNextLevel() { return Progress().HasNextLevel() ? Progress().currentXP->Value / Progress().XpForNextLevel() : 1; }

}  // namespace

// --- a level ---

void SeasonRewardSlotUI::Show(State state) {
    dueMark->SetActive(state == State::Due);
    lockMark->SetActive(state == State::NeedsPass);
    claimedMark->SetActive(state == State::Claimed);
}

void SeasonLevelUI::Init(const SeasonPassData& season, int index, AllRewardCardsController& cards) {
    level = index;
    levelText->SetText(std::to_string(level + 1));
    for (const auto& [slot, rewards] :
         {std::pair(freeSlot, &season.standartRewards), std::pair(premiumSlot, &season.extraRewards)}) {
        const Ref<Reward_Base> reward = level < rewards->Count() ? (*rewards)[level] : nullptr;
        slot->object->SetActive(static_cast<bool>(reward));
        if (reward) cards.SpawnReward(reward, slot->cardParent.Get());
    }
}

void SeasonLevelUI::Refresh() {
    using State = SeasonRewardSlotUI::State;
    const SeasonPassLevelData& progress = Progress();
    const int reached = progress.currentLevel->Value;
    const auto stateOf = [&](const List<bool>& claimed) {
        return claimed[level] ? State::Claimed : level < reached ? State::Due : State::Ahead;
    };
    reachedMark->SetActive(level < reached);
    progressFill->SetFillAmount(level < reached ? 1 : level == reached ? WayToNextLevel() : 0);
    freeSlot->Show(stateOf(progress.normalClaimed));
    premiumSlot->Show(progress.IsPremiumState() ? stateOf(progress.extraClaimed) : State::NeedsPass);
}

bool SeasonLevelUI::HasDueReward() const {
    return freeSlot->dueMark->IsActiveSelf() || premiumSlot->dueMark->IsActiveSelf();
}

void SeasonChallengeRow::OnEnableInit() {
    ChallengeProgressRowBase::OnEnableInit();
    rewardText->SetText(
        LocalizationHelper::GetTranslation("SEASON PASS/PLUS_POINTS", {{"X", std::to_string(ToInt(challenge.RewardAmount))}}));
}

// --- the screen ---

void SeasonPassViewManager::FirstInit() {
    ViewManagerIuPdate::FirstInit();
    claimButton->OnClick += Bind<&SeasonPassViewManager::Claim>(this);
    premiumButton->OnClick += [] { Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::SeasonElitePassBenefits); };
    unlockLevelButton->Init([] { Seasons().UnlockLevel(); },
                            [] { return List<Ref<Currency>>{New<GoldCurrency>(Seasons().GetLevelUnlockPrice())}; },
                            {AnalyticItem{AnalyticItemType::season_pass, "level"}, {}});
}

void SeasonPassViewManager::OnEnableInit() {
    ViewManagerIuPdate::OnEnableInit();
    const Ref<SeasonPassData> season = Seasons().currentSeasonPassData;
    const bool runs = season && season->IsStarted();
    subscriptions.Add(StoreHub::OnSeasonChanged, Bind<&SeasonPassViewManager::OnSeasonChanged>(this));
    runningSeason->SetActive(runs);
    betweenSeasons->SetActive(!runs);
    if (!runs) return ShowWait();

    seasonNameText->SetText(season->NumberText() + ": " + season->LocalizedName());
    timeLeft->Init(UnbiasedTimerObject::CreateTimerObject("season:" + season->id, season->EndTime()));
    ShowLevels(*season);
    if (SeasonChallengeService::IsInitialized()) SeasonChallengeService::Refresh();
    ShowChallenges();
    Refresh();
    subscriptions.Add(SeasonChallengeService::Refreshed, Bind<&SeasonPassViewManager::ShowChallenges>(this));
    for (Event<>* change : {&StoreHub::OnSeasonPassXpAdd, &StoreHub::OnSeasonPassLevelUp, &StoreHub::OnSeasonPassBuy})
        subscriptions.Add(*change, Bind<&SeasonPassViewManager::Refresh>(this));
    subscriptions.Add(StoreHub::OnSeasonPassLevelUp, [this] {
        RevealLevel();
        AudioPlayerUI_SO::Instance()->PlayStarUp();
    });
}

void SeasonPassViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    subscriptions.Clear();
    unlockLevelButton->OnDisableInit();
}

void SeasonPassViewManager::ShowAnew() {
    OnDisableInit();
    OnEnableInit();
}

void SeasonPassViewManager::ShowWait() {
    const Ref<SeasonPassData> next =
        Seasons().currentSeasonPassData ? Seasons().currentSeasonPassData : Seasons().seasonPassHolder->GetNextSeasonPassData();
    timeToNext->transform->Parent()->object->SetActive(static_cast<bool>(next));
    if (next) timeToNext->Init(UnbiasedTimerObject::CreateTimerObject("season:" + next->id, next->StartTime()));
}

// What was shown before stays until here, so that the screen does not fade out empty.
void SeasonPassViewManager::ShowLevels(const SeasonPassData& season) {
    rewardCards->OnDisableInit();
    for (const auto& level : std::exchange(levels, {})) DestroyNow(level->object);
    rewardCards->OnEnableInit();
    for (int index = 0; index < Progress().MaxLevel(); ++index) {
        levels.push_back(Clone(levelTemplate, levelStrip->content.Get()));
        levels.back()->Init(season, index, *rewardCards);
    }
    levelStrip->SetPosition(Axis::Horizontal, 0);
    RevealLevel();
}

void SeasonPassViewManager::RevealLevel() {
    if (!levels.empty())
        levelStrip->Reveal(*levels[std::min(Progress().currentLevel->Value + 1, levels.Count() - 1)]->Get<RectTransform>());
}

void SeasonPassViewManager::ShowChallenges() {
    for (const auto& row : std::exchange(challenges, {})) ElementBaseInstantiationHelper::DestroyElementBase(row, true);
    ShowBoard(SeasonChallengeService::Daily(), *dailyChallenges, *dailyClosed);
    ShowBoard(SeasonChallengeService::Weekly(), *weeklyChallenges, *weeklyClosed);
}

void SeasonPassViewManager::ShowBoard(const ChallengeBoardRefreshResult* board, Transform& parent, SceneObject& closed) {
    // The clock has gone back into it.
    const bool isClosed = board && board->Status == ChallengeBoardRefreshStatus::ActivationFailed;
    closed.SetActive(isClosed);
    if (isClosed || !board || !board->Board()) return;
    for (const ChallengeBoardSlotViewData& slot : board->Board()->Slots) {
        const auto fill = [&](SeasonChallengeRow& row) { row.Init(slot.Challenge, challengeColor); };
        challenges.push_back(ElementBaseInstantiationHelper::InstantiateElementBase(challengeTemplate, fill, &parent, true));
    }
}

void SeasonPassViewManager::Refresh() {
    const SeasonPassLevelData& progress = Progress();
    const bool isOpen = !Seasons().currentSeasonPassData->IsEnded();
    currentLevelText->SetText(std::to_string(progress.currentLevel->Value));
    pointsFill->SetFillAmount(WayToNextLevel());
    pointsText->SetText(progress.HasNextLevel()
                            ? Format("{0} / {1}", ToInt(progress.currentXP->Value), ToInt(progress.XpForNextLevel()))
                            : LocalizationHelper::GetTranslation("UPGRADE/MAXED"));
    for (const auto& level : levels) level->Refresh();
    claimButton->SetInteractable(Seasons().HasRewardsToClaim() || std::ranges::any_of(levels, &SeasonLevelUI::HasDueReward));
    for (int i = 0; i < levels.Count(); ++i)  // with nothing to claim, keys begin at the level that he is working on
        levels[i]->Get<Button>()->focusFirst = !claimButton->IsInteractableSelf() && i == progress.currentLevel->Value;
    premiumButton->object->SetActive(isOpen && !progress.IsPremiumState());
    unlockLevelButton->object->SetActive(isOpen && progress.HasNextLevel());
    if (progress.HasNextLevel()) unlockLevelButton->OnEnableInit();  // with the next level's price
    Focus::Renew();
}

void SeasonPassViewManager::Claim() {
    const List<Ref<Reward_Base>> due = Seasons().TryClaim();
    if (due.empty())
        Quenbrel::UI::EventManager::OpenInfoPopUpSmall(LocalizationHelper::GetTranslation("FUEL"),
                                                       LocalizationHelper::GetTranslation("SEASON PASS/FUEL_WAITS"));
    else StoreHub::ShowAndGiveRewards(due, {AnalyticItemSourceCategory::season_pass, Seasons().currentSeasonPassData->id}, {});
    Refresh();
}

// --- the premium pass ---

void SeasonElitePassBenefitsPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    subscriptions.Add(StoreHub::OnSeasonPassBuy, Bind<&SeasonElitePassBenefitsPopUp::HideWithEvent>(this));
    const Ref<SeasonPassData> season =
        Seasons().currentSeasonPassData ? Seasons().currentSeasonPassData : Seasons().seasonPassHolder->GetNextSeasonPassData();
    if (!season) return;
    std::string benefits;
    for (const std::string& key : season->benefitLocalizationKeys)
        benefits += "<color=#FFC94A>•</color> " + LocalizationHelper::GetTranslation(key) + "\n";
    subHeaderText->SetText(LocalizationHelper::GetTranslation(season->subHeaderKey));
    benefitsText->SetText(benefits);
}

void SeasonElitePassBenefitsPopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    subscriptions.Clear();
}

void SeasonPassNotificationUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    object->SetActive(Seasons().HasRewardsToClaim());
    subscriptions.Add(StoreHub::OnSeasonChanged, Bind<&SeasonPassNotificationUI::OnSeasonChanged>(this));
}

void SeasonPassNotificationUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void SeasonPassNotificationUI::OnSeasonChanged(Ref<SeasonPassData>, Ref<SeasonPassData>) {
    object->SetActive(Seasons().HasRewardsToClaim());
}
