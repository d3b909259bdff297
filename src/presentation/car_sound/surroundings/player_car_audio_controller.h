#pragma once

#include "foundation/events/subscriptions.h"
#include "vehicle_bridge/parts/car_component.h"

// On the player's car: fades all cars' sounds in with the race, and out for a pause and at the end.
class PlayerCarAudioControllerComponent : public RaceCarComponent {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnPauseGame(bool paused);
    void OnRaceEnd();

    Subscriptions subscriptions{this};
};
