// The driver of every computer-driven car that races the player or chases him. Once a physics step it decides throttle, brake
// and steering, and helps the tyres with small pushes. docs/rivals.md tells how.
#pragma once

#include "engine/math/vector.h"
#include "engine/objects/component.h"
#include "race_ai/core/police_chase_agent.h"
#include "race_ai/tuning/rival_tuning.h"

class RigidBody;

class Torvex_RivalAI : public Component, public IPoliceChaseAgent {
public:
    enum class OpponentMode { Race, PoliceChase };

    RivalTuning tuning;
    OpponentMode opponentMode = OpponentMode::Race;  // changed by SetOpponentMode
    Ref<PoliceBehaviorProfileSO> policeBehaviorProfile;

    // What traffic asks
    static const List<Ref<Torvex_RivalAI>>& RaceRivals();
    static bool IsRaceRivalActive();
    static bool IsRaceRival(const Ref<RigidBody>& body);
    static bool IsPolicePlowBody(const Ref<RigidBody>& body);              // a police car that knocks traffic aside just now
    static void NotePolicePlowed(const Ref<RigidBody>& body, const Ref<class TrafficCar>& car);
    static bool IsTrafficSpawnBlocked(Vector3 point, float trafficSpeed);  // m/s; too close before a rival or a police car
    Ref<RigidBody> Body() const;

    OpponentMode CurrentOpponentMode() const { return opponentMode; }
    void SetOpponentMode(OpponentMode mode);
    void SetRaceCatchUp(float catchUp, float leadSlowdownKmh);  // in place of the difficulty's

    bool IsChasing() const override { return opponentMode == OpponentMode::PoliceChase; }
    void EnterPoliceChaseMode() override { SetOpponentMode(OpponentMode::PoliceChase); }
    void ExitPoliceChaseMode() override { SetOpponentMode(OpponentMode::Race); }
    void SetPoliceBehaviorProfile(Ref<PoliceBehaviorProfileSO> profile) override;
    bool TrySpawnNearPlayer(float leadDistance) override;
    void BeginPoliceGrace(float seconds) override;
};
