#pragma once

#include "foundation/events/subscriptions.h"
#include "race/scoring/in_race_bonus_controller_base.h"

class Race_SO_Base;

// Holds one controller for each kind of bonus that the race has, and steps them from its start.
class InRaceBonusManager : public SubManager, public IUpdateInit {
public:
    List<Ref<InRaceBonusController_Base>> raceBonusControllerBases;
    const List<Ref<InRaceBonusController_Base>>& GetAvailableBonuses() const { return raceBonusControllerBases; }

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnRaceStarted() { isRaceStarted = true; }

    bool isRaceStarted = false;
    Subscriptions subscriptions{this};
};

class RaceFollowerReward {
public:
    static int BonusPoints(const List<Ref<InRaceBonusController_Base>>& bonuses);  // those that were driven for
    static int Calculate(const Ref<Race_SO_Base>& race, const List<Ref<InRaceBonusController_Base>>& bonuses, bool live);
};
