#include "ui/race/menu/race_category_view_managers.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/category_unlocks.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/events/in_game.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"
#include "ui/race/menu/cards/race_cards_controller.h"
#include "ui/race/menu/chapters/bosses.h"
#include "ui/race/menu/chapters/chapter_button.h"
#include "ui/race/menu/panels/chapter_background.h"
#include "ui/race/menu/panels/combatants.h"
#include "ui/race/menu/panels/event_pieces.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(RaceCategoryUIViewManagerBase) {
    FIELD(raceCategoryUIComponents);
    FIELD(eventCountdownTimer).MayBeEmpty();
}
DESCRIBE(RaceCategoryBeforeRaceUIViewManager) {}
DESCRIBE(RaceCategorySelectionRacesUIViewManager) { FIELD(raceCardsController); }
DESCRIBE(RaceCategorySelectionChapterUIViewManager) { FIELD(chapterButtons); }
DESCRIBE(RaceCategorySelectionBossesUIViewManager) {
    FIELD(bossSlots);
    FIELD(teamLeaderSlot);
    FIELD(cityNameText);
    FIELD(cityInfoText);
    FIELD(totalCityRewards);
    FIELD(speechBubble);
}
DESCRIBE(RaceCategorySelectionUIViewManager) { FIELD(showsCurrentChapter); }
DESCRIBE(RaceSelectionBackgroundViewManager) { FIELD(chapterBackground); }

namespace {
Ref<ChapterHolder_SO> CurrentChapter() { return AllRaceListHolders_SO::Instance()->allChaptersHolder->GetShownChapterHolder(); }
Ref<ChapterHolder_SO> ChapterToShow() {
    return RaceSelection::Chapter().Value() ? RaceSelection::Chapter().Value() : CurrentChapter();
}
}  // namespace

// --- what they share ---

void RaceCategoryUIViewManagerBase::OnBeforeComponentOnEnable() {
    raceCategory = RaceSelection::Series();
    raceEvent = ActiveRaceVariablesHolder_SO::Instance()->RaceEvent;
    selectedRace = RaceSelection::Race();
}

void RaceCategoryUIViewManagerBase::OnEnableInit() {
    using namespace Quenbrel;
    ViewManagerIuPdate::OnEnableInit();
    EnablePieces();
    ShowEventCountdown(eventCountdownTimer, raceEvent);
    subscriptions.Add(InGameSystem::EventManager::OnRaceCategoryUpdatedAfterRace,
                      Bind<&RaceCategoryUIViewManagerBase::OnRaceCategoryUpdatedAfterRace>(this));
}

void RaceCategoryUIViewManagerBase::EnablePieces() {
    for (const auto& piece : raceCategoryUIComponents)
        Guarded(*piece, [&] {
            if (const auto ofEvent = piece.As<EventRaceCategoryUIComponentBase>())
                ofEvent->Init(raceEvent, raceCategory, selectedRace);
            else piece->Init(raceCategory, selectedRace);
            piece->OnEnableInit();
        });
}

void RaceCategoryUIViewManagerBase::ShowAnew() {
    OnDisableInit();
    OnEnableInit();
}

void RaceCategoryUIViewManagerBase::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    subscriptions.Clear();
    for (const auto& piece : raceCategoryUIComponents) piece->OnDisableInit();
    if (eventCountdownTimer) eventCountdownTimer->OnDisableInit();
}

void RaceCategoryUIViewManagerBase::UpdateInit(float deltaTime) {
    ViewManagerIuPdate::UpdateInit(deltaTime);
    for (const auto& piece : raceCategoryUIComponents) piece->UpdateInit(deltaTime);
    if (eventCountdownTimer && eventCountdownTimer->IsObjectActive()) eventCountdownTimer->UpdateInit(deltaTime);
    LeaveEndedEvent();
}

void RaceCategoryUIViewManagerBase::OnRaceCategoryUpdatedAfterRace(Ref<RaceCategoryListHolder_SO> series, RaceType, RaceCategory,
                                                                   CarClass, bool) {
    if (series != RaceSelection::Series()) return;
    OnDisableInit();
    OnEnableInit();
}

// Screen by screen, also when it has ended beneath a pop-up or while another screen was shown.
void RaceCategoryUIViewManagerBase::LeaveEndedEvent() {
    if (!raceEvent || AllRaceListHolders_SO::Instance()->EventRaceCategoryLists.Contains(raceEvent)) return;
    ShowEventCountdown(eventCountdownTimer, nullptr);
    if (const Ref<Canvas> canvas = Get<Canvas>(); canvas && canvas->IsEnabled() && PopUps::Visible().empty()) BackButton::Execute();
}

// --- before the race ---

void RaceCategoryBeforeRaceUIViewManager::OnEnableInit() {
    ActiveRaceVariablesHolder_SO::Instance()->SetSelectedCarDatabase(
        RacePlayerCarResolver::Resolve(RaceSelection::Race(), AllCarsDatabase_SO::Instance()->ActiveCarDatabase()));
    RaceCategoryUIViewManagerBase::OnEnableInit();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->BeginRaceCard(selectedRace ? selectedRace->name : "");
}

// With the car that the player has chosen for it.
void RaceCategoryBeforeRaceUIViewManager::ShowAnew() {
    ViewManagerIuPdate::ShowAnew();
    for (const auto& piece : raceCategoryUIComponents) piece->OnDisableInit();
    EnablePieces();
}

// At midnight the owner of another car may call.
void RaceCategoryBeforeRaceUIViewManager::UpdateInit(float deltaTime) {
    RaceCategoryUIViewManagerBase::UpdateInit(deltaTime);
    const Ref<CarDatabase_SO>& shown = ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase();
    if (!RacePlayerCarResolver::ForcesCar(selectedRace) || RaceSelection::CarFor(selectedRace) == shown) return;
    OnDisableInit();
    OnEnableInit();
}

void RaceCategoryBeforeRaceUIViewManager::OnDisableInit() {
    RaceCategoryUIViewManagerBase::OnDisableInit();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->EndRaceCard("back");
}

// --- race cards ---

void RaceCategorySelectionRacesUIViewManager::OnEnableInit() {
    RaceCategoryUIViewManagerBase::OnEnableInit();
    if (!raceCategory) return;
    raceCardsController->Init(raceCategory);
    raceCardsController->OnEnableInit();
}

void RaceCategorySelectionRacesUIViewManager::OnDisableInit() {
    RaceCategoryUIViewManagerBase::OnDisableInit();
    raceCardsController->OnDisableInit();
}

// --- chapters ---

void RaceCategorySelectionChapterUIViewManager::OnEnableInit() {
    RaceCategoryUIViewManagerBase::OnEnableInit();
    raceEvent = nullptr;  // the end of the one that was selected last is no reason to leave this screen
    const Ref<ChapterHolder_SO> shown = ChapterToShow();
    for (const auto& button : chapterButtons)
        if (button->Chapter() == shown) return button->Toggle()->SetOn(true);
}

void RaceCategorySelectionBossesUIViewManager::OnEnableInit() {
    RaceCategoryUIViewManagerBase::OnEnableInit();
    raceEvent = nullptr;
    const Ref<ChapterHolder_SO> chapter = ChapterToShow();
    List<Ref<Race_SO_Career>> races = chapter->GetBossRaces();
    const Ref<Race_SO_Career> leader = chapter->GetTeamLeaderRace();
    races.Remove(leader);
    const auto fill = [&](BossInfoFullUI& slot, const Ref<Race_SO_Career>& race) {
        slot.object->SetActive(static_cast<bool>(race));
        if (!race) return;
        slot.Init(chapter->chapterRaceCategoryList, race);
        slot.OnEnableInit();
    };
    cityNameText->SetText(chapter->chapterUIDetailData.LocalizedName());
    cityInfoText->SetText(LocalizationHelper::GetTranslation(chapter->chapterUIDetailData.infoLocalizeKey));
    for (int i = 0; i < bossSlots.Count(); ++i) fill(*bossSlots[i], i < races.Count() ? races[i] : nullptr);
    fill(*teamLeaderSlot, leader);
    speechBubble->Show(leader ? leader->bossDriverSo->FindMeMessage() : "");
    totalCityRewards->SetRewards(chapter->chapterRaceCategoryList);
    totalCityRewards->OnEnableInit();
}

void RaceCategorySelectionBossesUIViewManager::OnDisableInit() {
    RaceCategoryUIViewManagerBase::OnDisableInit();
    for (const auto& slot : bossSlots) slot->OnDisableInit();
    teamLeaderSlot->OnDisableInit();
    totalCityRewards->OnDisableInit();
}

void RaceCategorySelectionUIViewManager::OnEnableInit() {
    if (!raceCategoryUnlockController) raceCategoryUnlockController = New<RaceCategoryUnlockController>();
    raceCategoryUnlockController->OnEnableInit();
    raceCategoryUnlockController->UnlockCategories();
    if (showsCurrentChapter) RaceSelection::Chapter().SetValue(CurrentChapter());
    else GreetNewSeries();
    ViewManagerIuPdate::OnEnableInit();
}

// Most open after a race, where the player cannot see them yet.
void RaceCategorySelectionUIViewManager::GreetNewSeries() {
    static ptrdiff_t openAtLastVisit = PTRDIFF_MAX;
    const auto isOpen = [](const Ref<RaceCategoryListHolder_SO>& series) -> bool { return series->IsUnlocked; };
    const ptrdiff_t open = std::ranges::count_if(AllRaceListHolders_SO::Instance()->items, isOpen);
    if (open > std::exchange(openAtLastVisit, open)) AudioPlayerUI_SO::Instance()->PlayUnlockRaceCategory();
}

void RaceCategorySelectionUIViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    raceCategoryUnlockController->OnDisableInit();
}

// --- behind them ---

void RaceSelectionBackgroundViewManager::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    LoadBackground();
}

void RaceSelectionBackgroundViewManager::LoadBackground() {
    if (!chapterBackground->Enabled && ReferenceManager_MainMenu::Instance()) chapterBackground->OnEnableInit();
}

void RaceSelectionBackgroundViewManager::OnDestroy() {
    if (chapterBackground && chapterBackground->Enabled) chapterBackground->OnDisableInit();
}
