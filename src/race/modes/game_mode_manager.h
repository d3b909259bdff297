#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/races.h"

class EmergencyLanePoliceController;
class GameModeController_Base;
class ObjectiveBase;
class ObjectiveController_Base;
class RaceContinueManager;

// Turns the played race's mode and objectives into what runs. The judges of all kinds of objective stand on its object.
class GameModeManager : public SubManager, public IUpdateInit {
public:
    List<Ref<GameModeController_Base>> gameModeControllerHolders;  // one for each mode

    List<Ref<ObjectiveController_Base>> objectiveControllerBases;  // in the order of the race's objectives
    Ref<GameModeController_Base> activeGameModeController;
    Ref<EmergencyLanePoliceController> emergencyLanePolice;  // empty in modes without them
    Ref<RaceContinueManager> RaceContinue;

    bool WouldPlayerWin() const;
    // Both do nothing once the player's race is over.
    void EndRaceAsFailed();
    void FailRaceByPolice();

    void InitAwake() override;
    void OnEnableInit() override;  // once the track is there
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    Ref<ObjectiveController_Base> ControllerFor(const ObjectiveBase& objective) const;
    Ref<GameModeController_Base> ControllerFor(GameMode mode) const;
    void OnObjectiveFailedTerminally(Ref<ObjectiveBase> objective);

    bool isReady = false;
    bool isHandlingTerminalFail = false;  // it is failing the other objectives just now
    Subscriptions subscriptions{this};
};
