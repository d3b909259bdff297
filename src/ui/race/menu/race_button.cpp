/*
 * Runs the button that starts the selected race, from its price and difficulty to loading the
 * scene. While it is shown, OnActiveCarSet decides whether the car may race, and from that come
 * the difficulty and whether the button can be pressed. A click goes through payment to OnPaid,
 * and from there to StartRace or to whoever listens to OnRaceStart. The rival setter made on
 * enabling is kept until the start, where it supplies the opponents.
 */
#include "ui/race/menu/race_button.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/progression/ai_setter.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/events/car_system.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/race/menu/panels/difficulty_ui.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(RaceEntryButton) { FIELD(currencyText).MayBeEmpty(); }
DESCRIBE(RaceButton_Base) {}
DESCRIBE(RaceButton) { FIELD(difficulty); }

void RaceEntryButton::ShowEntryPrice(const Ref<Race_SO_Base>& race, std::string source) {
    // Without a race the price list is empty, but the controller is still set up.
    currencyButtonController->Init(race ? race->entryPrices : List<Ref<Currency>>(),
                                   Bind<&RaceEntryButton::CurrencyAvailableChanged>(this),
                                   RaceLauncher::EntryRecord(std::move(source)));
    currencyButtonController->OnEnableInit();
    if (!currencyText) return;
    std::string text;
    // Joins the prices with spaces and skips free ones, so a race that costs nothing leaves the
    // text empty and the label hidden.
    for (const Ref<Currency>& price : currencyButtonController->Currencies())
        if (!price.As<FreeCurrency>()) text += (text.empty() ? "" : " ") + price->PriceWithCurrencyCode();
    currencyText->object->SetActive(!text.empty());
    currencyText->SetText(std::move(text));
}

void RaceEntryButton::OnDisableInit() {
    Button_Base::OnDisableInit();
    currencyButtonController->OnDisableInit();
}

void RaceButton_Base::OnEnableInit() {
    RaceEntryButton::OnEnableInit();
    ShowEntryPrice(RaceSelection::Race(), "race_button");
    // Comes after the price is set up, so that without a race the button ends up disabled.
    if (!RaceSelection::Race()) SetInteractable(false);
}

void RaceButton_Base::RequirementAvailableChanged(bool available) {
    isRequirementAvailable = available;
    SetInteractable(available);
}

// --- while it is shown ---

void RaceButton::OnEnableInit() {
    RaceButton_Base::OnEnableInit();
    // This method also runs again on each click on a race card; without the clearing, each run
    // would add a second set of subscriptions.
    subscriptions.Clear();
    aISetterManager = RaceSelection::Series() ? RaceLauncher::NewRivalSetter() : nullptr;
    // Stores the car for this race first, because the next line reads it back as the selected one.
    SetPreRaceData();
    OnActiveCarSet(ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase());
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnActiveCarChangedForRace, Bind<&RaceButton::OnActiveCarSet>(this));
    // Another race has another price.
    subscriptions.Add(Quenbrel::UI::EventManager::OnRaceCardAsButtonClicked, [this](auto&&) { OnEnableInit(); });
}

void RaceButton::OnDisableInit() {
    RaceButton_Base::OnDisableInit();
    subscriptions.Clear();
}

void RaceButton::SetPreRaceData() { ActiveRaceVariablesHolder_SO::Instance()->SetSelectedCarDatabase(GetPlayingCar()); }
Ref<CarDatabase_SO> RaceButton::GetPlayingCar() const { return RaceSelection::CarFor(RaceSelection::Race()); }

void RaceButton::OnActiveCarSet(Ref<CarDatabase_SO> car) {
    // A car that is not allowed becomes null, which both disables the button and is what the
    // difficulty is then worked out with.
    playerCar = RaceSelection::Allows(RaceSelection::Race(), car) ? car : nullptr;
    SetDifficultyUI();
    RequirementAvailableChanged(static_cast<bool>(playerCar));
}

void RaceButton::SetDifficultyUI() {
    const Ref<Race_SO_Base> race = RaceSelection::Race();
    // A race is taken to imply a series, which is used here without a check.
    const bool isOffered = race && !RaceSelection::Series()->IsCategoryFinished();
    diffValue = isOffered ? RaceSelection::DifficultyOf(race, playerCar) : Difficulty::LOCKED;
    difficulty->Init(diffValue);
    // Written only for a race on offer, so LOCKED never ends up in the race itself.
    if (isOffered) race->RaceDifficulty = static_cast<int>(diffValue);
}

// --- the start ---

bool RaceButton::CanStartRace() const { return !RaceSelection::IsEventOver(); }

void RaceButton::OnClick() {
    RaceButton_Base::OnClick();
    // Checked at the click and before any payment, as an event can end while the button is on
    // screen.
    if (!CanStartRace()) return;
    currencyButtonController->SpendOrShowCurrencyPopUp(Bind<&RaceButton::OnPaid>(this));
    // Logs the click itself, whether or not the price was paid.
    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogButtonClick(AnalyticsScreenType::race_start_screen, "race");
}

void RaceButton::OnPaid() {
    // A listener takes over the start completely: StartRace is not called here then, so the
    // listener has to see to it.
    if (OnRaceStart.HasListeners()) OnRaceStart();
    else StartRace();
}

// Counts the play, records the series as the last played and asks for both saves, then sets up the
// race. Loading the scene comes last, once the race data and the car list are in place. A series
// must be selected.
void RaceButton::StartRace() {
    const Ref<RaceCategoryListHolder_SO> series = RaceSelection::Series();
    series->IncreaseRacePlayCount();
    GlobalVariablesHolder_SO::Instance()->LastPlayedRaceCategoryID = series->id;
    AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    SetRaceData();
    BeforeRaceStart();
    LoadRaceScene();
}

void RaceButton::SetRaceData() {
    // Asks for the car anew instead of using playerCar, which is null when the car is not allowed.
    if (const auto race = RaceSelection::Race()) RaceLauncher::SetRaceData(race, GetPlayingCar(), *aISetterManager, "race_button");
}

void RaceButton::BeforeRaceStart() {
    // Needs the setter that OnEnableInit made, and runs after SetRaceData has been given the same
    // one.
    ActiveRaceVariablesHolder_SO::Instance()->FillCarListByAI(aISetterManager->PreparedOpponents);
}
void RaceButton::LoadRaceScene() { RaceLauncher::LoadScene(); }
