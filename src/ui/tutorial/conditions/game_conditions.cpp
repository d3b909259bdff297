// What a step can wait for in the game. Only content names these classes.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "ui/tutorial/conditions/latched_condition.h"

// The arguments after the name go to Join as they are. An event alone is joined whatever it
// carries; an event with a flag behind it is joined only for that value, as with the nitro event,
// where a notice that carries false leaves the condition unmet.
#define EVENT_CONDITION(Name, ...)                    \
    struct Name : OnQuenbrelEventCondition {          \
        void Listen() override { Join(__VA_ARGS__); } \
    };                                                \
    DESCRIBE(Name) {}

EVENT_CONDITION(OnBurnoutBeforeRaceCondition, RaceHub::OnBurnoutBeforeRace)
EVENT_CONDITION(OnShowButtonsBeforeRaceStartCondition, RaceHub::OnShowButtonsBeforeRaceStart)
EVENT_CONDITION(OnRaceStartCondition, RaceHub::OnRaceStarted)
EVENT_CONDITION(OnPlayerUseNitroCondition, RaceHub::OnPlayerCarUseNitro, true)
EVENT_CONDITION(OnGameOverCondition, RaceHub::OnRaceEnd)
EVENT_CONDITION(OnRaceResultSetCondition, RaceHub::OnRaceResultSet)
EVENT_CONDITION(OnSceneWillLoadCondition, CommonHub::OnWillStartLoadingScene)
EVENT_CONDITION(OnStoreItemBoughtCondition, Quenbrel::StoreSystem::EventManager::OnStoreItemBought)
#undef EVENT_CONDITION

struct OnSceneLoadCondition : OnQuenbrelEventCondition {
    void Listen() override {
        // Subscribed by hand, because Join has no way to pass kWhenReady on.
        subscriptions.Add(CommonHub::OnSceneReadyToPlay, Bind<&OnSceneLoadCondition::OnEvent>(this), kWhenReady);
    }
};
DESCRIBE(OnSceneLoadCondition) {}

// Asked once, when it is enabled; never met outside a race.
struct OnCurrentGameModeCondition : OnQuenbrelEventCondition {
    GameMode gameMode{};

    void Listen() override {
        const Ref<Race_SO_Base>& race = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace;
        // The order counts: the race is asked for its mode only once it is known to exist. Nothing
        // is subscribed to, so a mode that changes later goes unnoticed until the next enabling.
        isEventInvoked = ReferenceManager_RacingSystem::Instance() && race && race->GameMode() == gameMode;
    }
};
DESCRIBE(OnCurrentGameModeCondition) { FIELD(gameMode); }

struct OnCurrencyCondition : OnQuenbrelEventCondition {
    bool isGreater = false;  // the balance is at least the value; otherwise at most
    LocalCurrencyType localCurrencyType{};
    double referenceValue = 0;

    void Listen() override {
        // Asks for the balance at once, so that a player who already has enough, or little enough,
        // need not wait for a change. The amount is not used by Check, hence the zero.
        Check(localCurrencyType, 0);
        subscriptions.Add(CommonHub::OnCurrencyChange, Bind<&OnCurrencyCondition::Check>(this));
    }
    void Check(LocalCurrencyType changed, double) {
        if (changed != localCurrencyType) return;
        // The balance is read from the manager, and what the event carries besides the currency is
        // ignored.
        const double balance = LocalCurrencyManager_SO::Instance()->GetCurrencyValue(localCurrencyType);
        // Once met it stays met. With isGreater and a value of 100, a balance of 120 meets it, and
        // spending down to 50 does not undo that. A balance of exactly 100 meets it in both
        // directions.
        isEventInvoked |= isGreater ? balance >= referenceValue : balance <= referenceValue;
    }
};
DESCRIBE(OnCurrencyCondition) {
    FIELD(isGreater);
    FIELD(localCurrencyType);
    FIELD(referenceValue);
}

struct OnAutoGasControlCondition : TutorialStepCondition {
    bool IsConditionMet() override {
        const auto& settings = GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
        // Read anew each time it is asked, so unlike the event conditions it can become unmet
        // again when the player changes the setting.
        return settings->carControlSettings->SelectedCarControlType() == CarControlType::AUTO_GAS;
    }
};
DESCRIBE(OnAutoGasControlCondition) {}

struct OnOfflineRaceCondition : TutorialStepCondition {
    Ref<ActiveRaceVariablesHolder_SO> activeRaceVariablesHolderSo;

    bool IsConditionMet() override { return !activeRaceVariablesHolderSo->IsMultiPlayer; }
};
DESCRIBE(OnOfflineRaceCondition) { FIELD(activeRaceVariablesHolderSo); }

// For platforms on which the game does not run.
struct PlatformCondition : TutorialStepCondition {
    // A transition with this in its list cannot fire, and the conditions behind it in that list
    // are not asked.
    bool IsConditionMet() override { return false; }
};
DESCRIBE(PlatformCondition) {}
