// The driver of every computer-driven car that races the player or chases him. Once a physics step it decides throttle, brake
// and steering, and helps the tyres with small pushes. This is what others see of it; rival_driver.h has the rest.
#pragma once

#include "cars/spawning/car_component_controller.h"
#include "engine/math/vector.h"
#include "foundation/events/subscriptions.h"
#include "race_ai/core/police_chase_agent.h"
#include "race_ai/core/rival_tuning.h"

class IDravikProxy;
class RigidBody;
class TrafficCar;
namespace RaceAI {
class RivalDriver;
}

class Torvex_RivalAI : public Component, public ICarComponent, public IPoliceChaseAgent {
public:
    enum class OpponentMode { Race, PoliceChase };

    RivalTuning tuning;
    OpponentMode opponentMode = OpponentMode::Race;  // changed by SetOpponentMode
    Ref<PoliceBehaviorProfileSO> policeBehaviorProfile;
    static inline bool PoliceImpactForcesEnabled = false;  // added forces with which police crowd and ram the player

    Torvex_RivalAI();
    ~Torvex_RivalAI() override;

    // What traffic asks
    static const List<Ref<Torvex_RivalAI>>& RaceRivals();
    static const List<Ref<Torvex_RivalAI>>& PoliceCars();
    static bool IsRaceRivalActive();
    static bool IsRaceRival(const Ref<RigidBody>& body);
    static bool IsPolicePlowBody(const Ref<RigidBody>& body);  // a police car that knocks traffic aside just now
    static void NotePolicePlowed(const Ref<RigidBody>& body, const Ref<TrafficCar>& car);
    static bool IsTrafficSpawnBlocked(Vector3 point, float trafficSpeed);  // m/s; too close before a rival or a police car
    bool IsInSpawnKeepOut(Vector3 point, float trafficSpeed) const;
    Ref<RigidBody> Body() const;

    OpponentMode CurrentOpponentMode() const { return opponentMode; }
    void SetOpponentMode(OpponentMode mode);
    void SetRaceCatchUp(float catchUp, float leadSlowdownKmh);  // in place of the difficulty's
    const PoliceBehaviorProfileSO& ActivePoliceBehavior() const;
    RaceAI::RivalDriver& Driver() const { return *driver; }

    bool IsChasing() const override { return opponentMode == OpponentMode::PoliceChase; }
    void EnterPoliceChaseMode() override { SetOpponentMode(OpponentMode::PoliceChase); }
    void ExitPoliceChaseMode() override { SetOpponentMode(OpponentMode::Race); }
    void SetPoliceBehaviorProfile(Ref<PoliceBehaviorProfileSO> profile) override;
    bool TrySpawnNearPlayer(float leadDistance) override;
    void BeginPoliceGrace(float seconds) override;

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void FixedUpdate();

private:
    friend class RaceAI::RivalDriver;
    void JoinRaceRivals();
    void OnPlayerCarSpawned(Ref<IDravikProxy> proxy);
    void OnPlayerCarReset(Ref<Transform> car);

    std::unique_ptr<RaceAI::RivalDriver> driver;
    Subscriptions subscriptions{this};
    mutable Ref<PoliceBehaviorProfileSO> defaultProfile;
};
