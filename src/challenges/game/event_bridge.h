// Listens to the game's hubs, and tells the challenges of races, earnings and upgrades.
#pragma once

#include "challenges/progress/game_events.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

class CarDatabase_SO;
class ChallengeRuntime;
class Race_SO_Base;
class ReferenceManager_RacingSystem;

class ChallengeEventBridge {
public:
    explicit ChallengeEventBridge(ChallengeRuntime& runtime) : runtime(runtime) {}
    ChallengeEventBridge(const ChallengeEventBridge&) = delete;
    ~ChallengeEventBridge() { Disable(); }

    void Enable();
    void Disable();

    // After the challenges have heard of it.
    [[clang::no_destroy]] static inline constinit Event<const RaceFinishedChallengeEvent&, const Race_SO_Base&> RaceReported;

private:
    struct RunningRace {
        std::string eventId;
        RaceChallengeStats stats;  // what is counted along the way
        int draftTicks = 0;
        int speedTrapNextIndex = 0, speedTrapTargetsHit = 0;
    };

    void OnRaceStarted();
    void OnSpeedTrapGatePassed(int index, float speedKmh, float targetKmh);
    void OnBonusAwarded(InGameBonusType type);
    void OnComboHit(bool drivesCombo);
    void OnBusted();
    void OnCurrencyEarn(LocalCurrencyType type, double amount, const AnalyticItemSource& source);
    void OnCarUpgraded(const Ref<CarDatabase_SO>& car, CarUpgradeType type);
    void ReportRace(bool abandoned);
    static RaceChallengeStats StatsOf(const RunningRace& counted, const ReferenceManager_RacingSystem& scene, bool abandoned);

    ChallengeRuntime& runtime;
    Subscriptions subscriptions{nullptr};
    std::optional<RunningRace> race;
};
