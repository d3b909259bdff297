#include "race/speed_traps/speed_trap_game_mode_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/track.h"
#include "foundation/events/hubs.h"
#include "foundation/sounds/audio_player_ui.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/speed_traps/speed_trap_gate.h"
#include "race/speed_traps/speed_trap_layout.h"
#include "race/track/check_points.h"
#include "race/track/finish_line.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(SpeedTrapGameModeController) { FIELD(gatePrefab); }

void SpeedTrapGameModeController::FirstInit() {
    objective = PlayedRace().GetObjectiveByType<SpeedTrapObjective>();
    UseCamera(GameOverCamType::LAST_CAR_POSITION);
}

void SpeedTrapGameModeController::OnSceneReadyToPlay() {
    FinishLineSwitch::DisableInScene();
    SpawnGates();
}

void SpeedTrapGameModeController::SpawnGates() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    const Track_SO& track = *scene.activeRaceVariablesHolder->trackSo;
    const SpeedTrapSettings& settings = RaceConstants_SO::Instance()->speedTrap;
    const auto traps =
        SpeedTrapLayout::Build(scene.standardCheckPointColliders->CheckPointColliders.colliderTransformList, track.StartCPIndex,
                               track.FinishCPIndex, settings.trapCount, objective->TargetAverageSpeedKmh(), settings);

    const Ref<SceneObject> parent = SceneObject::Make("Speed Traps");
    gates.clear();
    for (const SpeedTrapLayout::Trap& trap : traps) {
        const Ref<SpeedTrapGate> gate = Clone(gatePrefab, trap.Position, trap.Rotation, parent->transform)->Get<SpeedTrapGate>();
        gate->object->name = Format("Speed Trap {0} - {1:0} m", gates.Count() + 1, trap.DistanceMeters);
        gate->Init(gates.Count(), trap.TargetKmh, Bind<&SpeedTrapGameModeController::OnGatePassed>(this));
        gates.push_back(gate);
    }
    objective->SetTrapCount(gates.Count());
    nextGateIndex = 0;
}

void SpeedTrapGameModeController::OnGatePassed(SpeedTrapGate& gate) {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    if (scene.IsPlayerRaceOver()) return;
    const float kmh = std::abs(scene.playerActiveCarDravikValuesHolder->speed->Value);
    if (gate.Index == nextGateIndex) objective->RegisterTrapSpeed(kmh);
    nextGateIndex = std::max(gate.Index + 1, nextGateIndex);

    RaceHub::SpeedTrapGatePassed(gate.Index, kmh, gate.TargetKmh, objective->CurrentAverageKmh());
    AudioPlayerUI_SO::Instance()->Play(UiSound::SpeedTrapPassed);
    if (gate.Index + 1 == gates.Count()) scene.EndRaceForPlayer();
}
