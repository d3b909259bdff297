#pragma once

#include "vehicle_bridge/proxy/proxy_controller.h"

// The proxy of a car that replays a recorded run. It begins with its physics switched off.
class GhostDravikProxyController : public DravikProxyControllerBase {
public:
    std::vector<uint8_t> GhostData;  // the run; given before the car is activated
    bool automaticGear = false;
    bool autoGas = false;

    bool isPlayer() const override { return false; }
    bool AutomaticGear() const override { return automaticGear; }
    bool AutoGas() const override { return autoGas; }

    using DravikProxyControllerBase::Init;
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;

    void OnSpawn();
    void Start() override;
};
