#include "presentation/race_cameras/rig/cam_rig_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "engine/camera/camera_brain.h"
#include "engine/render/camera.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/car_references.h"
#include "presentation/race_cameras/finish/game_over_camera.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "presentation/race_cameras/rig/camera_mode_set.h"
#include "presentation/race_cameras/rig/camera_switcher.h"
#include "presentation/race_cameras/start/cinematic_controller.h"
#include "race/core/reference_manager_racing_system.h"

DESCRIBE(CamRigRaceCamera_Base) { FIELD(countdown3DObjects).MayBeEmpty(); }
DESCRIBE(CamRigRaceCamera_Street) {}
DESCRIBE(CamRigBrainController) { FIELD(camRigBrain); }
DESCRIBE(PlayerCamRigCameraBinder) {}

DESCRIBE(GameTypeCamRigManagerHolder) {
    FIELD(cinematicController);
    FIELD(camRigRaceCamera_Base);
    FIELD(raceCameraModeSet);
}

DESCRIBE(CamRigManager) {
    FIELD(gameTypeCamRigManagerHolders);
    FIELD(multiplayerCinematicController).MayBeEmpty();
}

// --- choosing by the game mode ---

void CamRigManager::FirstInit() {
    race = ReferenceManager_RacingSystem::Instance()->activeRaceVariablesHolder;
    for (const GameTypeCamRigManagerHolder& holder : gameTypeCamRigManagerHolders)
        holder.camRigRaceCamera_Base->EnableSceneObject(false);
    SetSelectedCamRig();
}

void CamRigManager::OnEnableInit() {
    if (Enabled) return;
    MonoInit_Base::OnEnableInit();
    subscriptions.Add(CommonHub::OnSceneReadyToPlay, Bind<&CamRigManager::OnSceneReadyToPlayEarly>(this), kWhenReady);
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&CamRigManager::OnPlayerCarSpawn>(this));
    subscriptions.Add(RaceHub::OnStartGameOverCam, Bind<&CamRigManager::OnStartGameOverCam>(this));
}

void CamRigManager::OnDisableInit() {
    if (!Enabled) return;
    MonoInit_Base::OnDisableInit();
    subscriptions.Clear();
    if (!selected) return;
    if (selected->cinematicController) selected->cinematicController->OnDisableInit();
    if (selected->camRigRaceCamera_Base) selected->camRigRaceCamera_Base->OnDisableInit();
    if (IsMultiPlayer() && multiplayerCinematicController) multiplayerCinematicController->OnDisableInit();
}

bool CamRigManager::IsMultiPlayer() const { return race->IsMultiPlayer; }

void CamRigManager::SetSelectedCamRig() {
    if (selected || !race || !race->PlayedRace) return;
    const GameMode mode = race->PlayedRace->GameMode();
    const auto holder = std::ranges::find(gameTypeCamRigManagerHolders, mode, &GameTypeCamRigManagerHolder::gameMode);
    if (holder == gameTypeCamRigManagerHolders.end())
        return LogError(Format("No GameTypeCamRigManagerHolder found for GameMode {0}.", mode));
    selected = *holder;
    if (!selected->raceCameraModeSet) LogError(Format("GameMode {0} icin RaceCameraModeSet_SO atanmamis.", mode));
}

// --- the player's rig; it and the notice of his car may come in either order ---

void CamRigManager::OnPlayerCarSpawn(Ref<IDravikProxy>) {
    SetSelectedCamRig();
    if (!selected)
        return LogError(
            "CamRigManager: GameMode icin in-race kamera cozulemedi. gameTypeCamRigManagerHolders eksik ya da RaceSo "
            "atanmamis.");
    TryBindPlayerCamera();
    selected->cinematicController->OnEnableInit();
    selected->camRigRaceCamera_Base->OnEnableInit();
    if (IsMultiPlayer() && multiplayerCinematicController) multiplayerCinematicController->OnEnableInit();
}

void CamRigManager::RegisterPlayerInRaceCamera(const Ref<InRaceCamRigCameraSwitcher>& switcher, const Ref<Transform>& carRoot) {
    playerSwitcher = switcher;
    switcher->Get<RaceCameraDirector>()->SetTrackingTarget(carRoot);
    TryBindPlayerCamera();
}

void CamRigManager::TryBindPlayerCamera() {
    if (isPlayerCameraBound || !playerSwitcher || !selected) return;
    isPlayerCameraBound = true;
    selected->camRigRaceCamera_Base->SetInRaceCamRigCameraSwitcher(playerSwitcher);
    const SettingsVariablesHolder_SO& settings = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
    playerSwitcher->Configure(selected->raceCameraModeSet, static_cast<RaceCameraMode>(settings.PreferredRaceCameraModeValue()),
                              settings.raceCameraTuning, settings.raceCameraTuningRanges);
    BindCinematicHandoverCamera();
    if (selected->camRigRaceCamera_Base->Enabled) playerSwitcher->OnEnableInit();
}

void CamRigManager::BindCinematicHandoverCamera() {
    if (playerSwitcher) selected->cinematicController->BindInRaceShotCamera(playerSwitcher->InRaceCamera());
}

void CamRigManager::DisableActiveRacingCamRig() {
    if (!isPlayerCameraBound || std::exchange(isRacingCameraDisabled, true)) return;
    // From outside the car is seen whole again, with its windows.
    interruptedMode = playerSwitcher->ActiveMode();
    if (interruptedMode == RaceCameraMode::Cockpit) playerSwitcher->SetMode(playerSwitcher->director->fallbackMode, true);
    selected->camRigRaceCamera_Base->OnDisableInit();
    selected->camRigRaceCamera_Base->EnableSceneObject(false);
    playerSwitcher->object->SetActive(false);
}

void CamRigManager::EnableActiveRacingCamRig() {
    if (!std::exchange(isRacingCameraDisabled, false)) return;
    playerSwitcher->object->SetActive(true);
    selected->camRigRaceCamera_Base->OnEnableInit();
    playerSwitcher->SetMode(interruptedMode, true);
}

// --- start and end ---

void CamRigManager::OnSceneReadyToPlayEarly() {
    gameOverFinishLineStateDrivenCamera = ReferenceManager_RacingSystem::Instance()->gameOverFinishLineStateDrivenCamera;
    gameOverFinishLineStateDrivenCamera->FirstInit();
    if (!selected) return;
    StartCamRigAnimation();
    selected->camRigRaceCamera_Base->StartInit();
}

void CamRigManager::StartCamRigAnimation() {
    const Ref<IOpponentObjective> rival = race->PlayedRace->GetObjectiveByType<IOpponentObjective>();
    BindCinematicHandoverCamera();
    selected->cinematicController->Init(race->PlayedRace->RaceType(), rival ? rival->OpponentIndex() : 0,
                                        Camera::Main()->Get<CameraBrain>());
    if (IsMultiPlayer() && multiplayerCinematicController) multiplayerCinematicController->Play();
    else selected->cinematicController->Play();
}

void CamRigManager::OnStartRaceForMultiplayer() { selected->cinematicController->Play(); }

void CamRigManager::OnStartGameOverCam() {
    if (selected) selected->cinematicController->object->SetActive(false);
    gameOverFinishLineStateDrivenCamera->StartGameOverCam();
}

// --- its helpers in the scene and on the car ---

void CamRigRaceCamera_Base::SetInRaceCamRigCameraSwitcher(const Ref<InRaceCamRigCameraSwitcher>& switcher) {
    inRaceCamRigCameraSwitcher = switcher;
}

void CamRigRaceCamera_Base::StartInit() {
    if (countdown3DObjects) countdown3DObjects->OnEnableInit();
}

void CamRigRaceCamera_Base::OnEnableInit() {
    MonoInit_Base::OnEnableInit();
    EnableSceneObject(true);
    if (inRaceCamRigCameraSwitcher) inRaceCamRigCameraSwitcher->OnEnableInit();
}

void CamRigRaceCamera_Base::OnDisableInit() {
    MonoInit_Base::OnDisableInit();
    if (countdown3DObjects) countdown3DObjects->OnDisableInit();
    if (inRaceCamRigCameraSwitcher) inRaceCamRigCameraSwitcher->OnDisableInit();
}

void CamRigBrainController::LateUpdateInit() {
    if (camRigBrain && camRigBrain->IsActiveAndEnabled() && camRigBrain->manualUpdate) camRigBrain->Step();
}

void PlayerCamRigCameraBinder::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    const CarReferenceHolderOnCarPrefab& car = *controller->Get<CarReferenceHolderOnCarPrefab>();
    car.cameraRig->SetActive(true);
    if (const Ref<ReferenceManager_RacingSystem> race = ReferenceManager_RacingSystem::Instance())
        race->camRigManager->RegisterPlayerInRaceCamera(car.inRaceCamRigCameraSwitcher, controller->transform);
}
