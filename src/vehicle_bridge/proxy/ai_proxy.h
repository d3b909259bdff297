#pragma once

#include "vehicle_bridge/proxy/proxy_controller.h"

// The proxy of a rival's or a police car.
class AIDravikProxyController : public MovingDravikProxyControllerBase {
public:
    int aiIndex = 0;            // among the race's AI cars; -1 for late police
    int aiCount = 0;            // cars in the race's list
    bool IsLatePolice = false;  // it joins a running race, and says nothing until then

    bool isPlayer() const override { return false; }
    bool AutomaticGear() const override { return true; }
    bool AutoGas() const override { return false; }

    using DravikProxyControllerBase::Init;
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;

    void MarkLatePolice() { IsLatePolice = true; }
    void ActivateLatePolice();  // it may drive, and the race hears of it

    void OnSpawn();
    void Start() override { OnSpawn(); }

private:
    void OnRaceStarted() override;
};
