#pragma once

#include "economy/events/race_event_controller.h"
#include "economy/events/race_list_creator.h"
#include "foundation/events/subscriptions.h"

// Dares: an event for each open chapter, new in each window of time. The same window always has the same races.
class DareYouEventController : public RaceEventControllerBase {
public:
    struct AuthoredGameModeObjectives {
        GameMode gameMode = GameMode::StandardStreetRace;
        List<Ref<ObjectiveBase>> objectives;
    };

    Ref<ActiveCarDravikVariablesHolder_SO> playerActiveCarDravikValuesHolder;
    Ref<GameModeTrackHolder_SO> gameModeTrackHolderSo;
    Ref<EventRewards_SO_Base> eventRewardsSo;
    int raceCount = 10;
    List<GameMode> playableGameModes{GameMode::Delivery, GameMode::Ambulance};  // in turn
    List<AuthoredGameModeObjectives> authoredGameModeObjectives;                // deliveries cannot do without
    double entryFuelPrice = 1;
    int durationHours = 24;       // windows begin anew at midnight
    int testDurationMinutes = 0;  // from 1 on, in place of the hours

    ::RaceEventType RaceEventType() const override { return ::RaceEventType::DareYou_Event; }
    Duration GetDuration(const std::string& id, CarClass carClass) const override;
    int GetSeed(CarClass carClass, DateTime start, int seedModifier) const override;
    void OnEventFinished(const Ref<RaceEvent>&) override { SyncChapterEvents(); }

    void FirstInit() override { SyncChapterEvents(); }
    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    Ref<RaceEvent> NewEvent() const override;
    void SetRaceData(const Ref<RaceEvent>& event) override;

private:
    void SyncChapterEvents();

    Subscriptions subscriptions{this};
};
