// The mind behind Torvex_RivalAI: small parts that each keep their own state, and one step that calls them in order.
#pragma once

#include "career/opponents/police_behavior_profile.h"
#include "career/opponents/rival_common_settings.h"
#include "career/opponents/rival_difficulty.h"
#include "engine/physics/rigid_body.h"
#include "race_ai/core/own_car.h"
#include "race_ai/core/rival_ai.h"
#include "race_ai/driving/impact_absorber.h"
#include "race_ai/driving/physics_assist.h"
#include "race_ai/driving/race_start.h"
#include "race_ai/driving/steering.h"
#include "race_ai/driving/stuck_recovery.h"
#include "race_ai/driving/target_speed.h"
#include "race_ai/lanes/lane_tracker.h"
#include "race_ai/perception/obstacle_scan.h"
#include "race_ai/perception/player_view.h"
#include "race_ai/perception/traffic_ghost.h"
#include "race_ai/perception/traffic_view.h"
#include "race_ai/planning/gap_lock.h"
#include "race_ai/planning/gap_switch.h"
#include "race_ai/planning/lateral_moves.h"
#include "race_ai/planning/race_planner.h"
#include "race_ai/planning/race_split.h"
#include "race_ai/police/police_assists.h"
#include "race_ai/police/police_guards.h"
#include "race_ai/police/police_plow.h"
#include "race_ai/police/police_respawn.h"
#include "race_ai/police/police_speed.h"
#include "race_ai/police/police_tactics.h"

namespace RaceAI {

class RivalDriver {
public:
    explicit RivalDriver(Torvex_RivalAI& component) : component(component) {}

    Torvex_RivalAI& component;
    RivalCommonSettings common;
    RivalDifficultyRow row;  // of a rival; police have their profile
    float difficulty04 = -1;
    bool difficultyResolved = false;

    // What it knows
    OwnCar car{*this};
    LaneTracker lanes{*this};
    PlayerView player{*this};
    TrafficView traffic{*this};
    TrafficGhost ghost{*this};
    ObstacleScan scan{*this};

    // Where it wants to be
    LateralMoves moves{*this};
    GapSwitch gap{*this};
    RaceSplit split{*this};
    GapLock lock{*this};
    RacePlanner planner{*this};

    // How it gets there
    RaceStart start{*this};
    TargetSpeed speed{*this};
    Steering steering{*this};
    PhysicsAssist assist{*this};
    ImpactAbsorber impacts{*this};
    StuckRecovery recovery{*this};

    // What only the police do
    PoliceTactics tactics{*this};
    PoliceSpeed chaseSpeed{*this};
    PolicePlow plow{*this};
    PoliceGuards guards{*this};
    PoliceAssists chaseAssists{*this};
    PoliceRespawn respawn{*this};

    void Enable();
    void Disable();
    void OnModeChanged();
    void ResolveDifficulty();
    void Step(float seconds);

    bool HasCar() const { return car.controller && car.body; }
    bool IsPolice() const { return component.IsChasing(); }
    bool IsRival() const { return !IsPolice(); }
    const PoliceBehaviorProfileSO& Profile() const { return component.ActivePoliceBehavior(); }
    const PoliceCommonSettings& Police() const { return Profile().Common(); }
    float Bravery() const { return IsPolice() ? Profile().Bravery : Clamp01(row.bravery); }
    float Blend(float safe, float brave) const { return Lerp(safe, brave, Bravery()); }

    // The other police cars of the chase.
    template <class Use>
    void ForEachColleague(Use use) const {
        for (const Ref<Torvex_RivalAI>& other : Torvex_RivalAI::PoliceCars())
            if (other && other.Get() != &component && other->Driver().HasCar()) use(other->Driver().car);
    }

private:
    void Race(float seconds);
    void Chase(float seconds);
    void Drive(float seconds);
};

}  // namespace RaceAI
