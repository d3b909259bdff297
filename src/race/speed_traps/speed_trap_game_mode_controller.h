#pragma once

#include "race/modes/game_mode_controllers.h"

class SpeedTrapGate;
class SpeedTrapObjective;

// Puts gates along the route in place of the finish. They count only in their order, and the last one ends the race.
class SpeedTrapGameModeController : public GameModeController_Base {
public:
    Ref<SceneObject> gatePrefab;  // with a SpeedTrapGate

    List<Ref<SpeedTrapGate>> gates;

    ::GameMode GameMode() const override { return GameMode::SpeedTrap; }
    void FirstInit() override;

protected:
    void OnSceneReadyToPlay() override;

private:
    void SpawnGates();
    void OnGatePassed(SpeedTrapGate& gate);

    Ref<SpeedTrapObjective> objective;
    int nextGateIndex = 0;
};
