// The cameras of a race from its first picture to its last: the intro, the rig on the player's car, the shot at the end.
#pragma once

#include "cars/catalogue/game_mode_element.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/races.h"
#include "vehicle_bridge/parts/car_component.h"

class ActiveRaceVariablesHolder_SO;
class CameraBrain;
class CamRigGameOverFinishLine;
class CinematicController;
class CinematicControllerBase;
class IDravikProxy;
class InRaceCamRigCameraSwitcher;
class RaceCameraModeSet_SO;

// What is switched on while the player drives: his rig, and what stands in the scene for the start.
class CamRigRaceCamera_Base : public MonoInit_Base {
public:
    Ref<MonoInit_Base> countdown3DObjects;
    Ref<InRaceCamRigCameraSwitcher> inRaceCamRigCameraSwitcher;  // once the car is there

    void EnableSceneObject(bool on) { object->SetActive(on); }
    void SetInRaceCamRigCameraSwitcher(const Ref<InRaceCamRigCameraSwitcher>& switcher);
    void StartInit();
    void OnEnableInit() override;
    void OnDisableInit() override;
};

class CamRigRaceCamera_Street : public CamRigRaceCamera_Base {};

struct GameTypeCamRigManagerHolder : GameModeTypeElementHolder {
    Ref<CinematicController> cinematicController;
    Ref<CamRigRaceCamera_Base> camRigRaceCamera_Base;
    Ref<RaceCameraModeSet_SO> raceCameraModeSet;
};

class CamRigManager : public MonoInit_Base {
public:
    List<GameTypeCamRigManagerHolder> gameTypeCamRigManagerHolders;
    Ref<CinematicControllerBase> multiplayerCinematicController;  // plays in place of the mode's

    const Ref<InRaceCamRigCameraSwitcher>& PlayerSwitcher() const { return playerSwitcher; }
    bool IsMultiPlayer() const;

    void RegisterPlayerInRaceCamera(const Ref<InRaceCamRigCameraSwitcher>& switcher, const Ref<Transform>& carRoot);
    void DisableActiveRacingCamRig();  // another camera takes over
    void EnableActiveRacingCamRig();   // in the view that the player had
    void OnStartRaceForMultiplayer();

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetSelectedCamRig();
    void OnPlayerCarSpawn(Ref<IDravikProxy> car);
    void TryBindPlayerCamera();
    void BindCinematicHandoverCamera();
    void OnSceneReadyToPlayEarly();
    void StartCamRigAnimation();
    void OnStartGameOverCam();

    Ref<ActiveRaceVariablesHolder_SO> race;
    std::optional<GameTypeCamRigManagerHolder> selected;
    Ref<CamRigGameOverFinishLine> gameOverFinishLineStateDrivenCamera;
    Ref<InRaceCamRigCameraSwitcher> playerSwitcher;
    bool isPlayerCameraBound = false, isRacingCameraDisabled = false;
    RaceCameraMode interruptedMode = RaceCameraMode::Unset;
    Subscriptions subscriptions{this};
};

// Moves the main camera when the race says so: after its cars.
class CamRigBrainController : public Component {
public:
    Ref<CameraBrain> camRigBrain;

    void LateUpdateInit();
};

// On the player's car: switches its rig on, and hands it to the race.
class PlayerCamRigCameraBinder : public RaceCarComponent {
public:
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
};
