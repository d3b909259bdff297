#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "race/ghost/general_race_telemetry.h"
#include "vehicle_bridge/parts/car_component.h"

class CarReferenceHolderOnCarPrefab;
class GhostDravikProxyController;

// Moves a ghost's car along its recorded run, without physics. Where the run ends the car rolls on by itself.
class GhostCarController : public RaceCarComponent, public IUpdateInit {
public:
    bool IsPlaying() const { return isPlayingData; }
    void SetToInitial();
    void StopPlaying();

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnRaceStarted();
    void Move(float share, float deltaTime);  // of the way to the next sample
    void Steer(float share);
    void CountDrifts(float share);
    void SetNitro(bool on);

    GeneralRaceTelemetry generalRaceTelemetry;
    Ref<GhostDravikProxyController> ghostDravikProxyController;
    Ref<CarReferenceHolderOnCarPrefab> references;
    List<Ref<Transform>> wheelXRotations;  // what spins below each pivot
    bool isPlayingData = false;
    double raceStartTime = 0;  // s of game time
    int lastFrameIndex = 0;    // the sample before now
    bool isNitroOn = false;
    Subscriptions subscriptions{this};
};
