#include "presentation/race_cameras/start/cinematic_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "engine/audio/audio_source.h"
#include "engine/camera/camera_brain.h"
#include "engine/text/date_time.h"
#include "engine/timeline/timeline_player.h"
#include "foundation/events/hubs.h"
#include "presentation/race_cameras/start/intro_cameras.h"

DESCRIBE(SkipCinematicMarker) {}

DESCRIBE(CinematicControllerBase) {
    FIELD(raceStartDirector);
    FIELD(cameraListToAddFollowTargetPlayer);
    FIELD(cameraListToAddLookAtTargetPlayer);
    FIELD(cameraListToAddFollowTargetOpponent);
    FIELD(cameraListToAddLookAtTargetOpponent);
}

DESCRIBE(CinematicController) {
    FIELD(skippable);
    FIELD(introAnchor).MayBeEmpty();
    FIELD(removeCinematicFollowCam).MayBeEmpty();
    FIELD(raceStartAudioSource).MayBeEmpty();
    FIELD(countdown3DObjects).MayBeEmpty();
    Operation("BurnoutBeforeRace", &Self::BurnoutBeforeRace);
    Operation("ShowButtonsBeforeRaceStart", &Self::ShowButtonsBeforeRaceStart);
    Operation("OnPreRaceCinematicFinished", &Self::OnPreRaceCinematicFinished);
    Operation("StartRace", &Self::StartRace);
}

// --- cameras ---

void CinematicControllerBase::Init(RaceType, int opponentIndex, const Ref<CameraBrain>& brain) {
    AssignPlayerAndAI(opponentIndex);
    AssignActiveCamera(brain);
}

void CinematicControllerBase::AssignActiveCamera(const Ref<CameraBrain>& brain) {
    raceStartDirector->BindTrack(CameraTrackName, brain);
}

void CinematicControllerBase::AssignPlayerAndAI(int opponentIndex) {
    const ActiveRaceVariablesHolder_SO& race = *ActiveRaceVariablesHolder_SO::Instance();
    const bool hasRival = opponentIndex >= 0 && opponentIndex < race.OpponentCars.Count();
    const Ref<Transform> player = race.PlayerTransform();
    AssignTargets(player, hasRival ? race.OpponentCars[opponentIndex]->carDatabase->RuntimeTransform : player);
}

void CinematicControllerBase::AssignTargets(const Ref<Transform>& player, const Ref<Transform>& rival) {
    const auto assign = [](const Cameras& cameras, Ref<Transform> VirtualCameraBase::*target, const Ref<Transform>& car) {
        for (const Ref<VirtualCameraBase>& camera : cameras)
            if (camera) (*camera).*target = car;
    };
    assign(cameraListToAddFollowTargetPlayer, &VirtualCameraBase::follow, player);
    assign(cameraListToAddFollowTargetOpponent, &VirtualCameraBase::follow, rival);
    assign(cameraListToAddLookAtTargetPlayer, &VirtualCameraBase::lookAt, player);
    assign(cameraListToAddLookAtTargetOpponent, &VirtualCameraBase::lookAt, rival);
}

void CinematicControllerBase::BindInRaceShotCamera(const Ref<VirtualCameraBase>& camera) {
    if (const std::optional<std::string> name = TryGetInRaceShotExposedName(); name && camera)
        raceStartDirector->cameras[*name] = camera;
}

std::optional<std::string> CinematicControllerBase::TryGetInRaceShotExposedName() const {
    if (!raceStartDirector || !raceStartDirector->timeline) return std::nullopt;
    const CameraShotClip* last = nullptr;
    for (const TimelineTrack& track : raceStartDirector->timeline->tracks)
        for (const CameraShotClip& clip : track.clips)
            if (track.name == CameraTrackName && (!last || clip.start > last->start)) last = &clip;
    return last ? std::optional(last->camera) : std::nullopt;
}

void CinematicControllerBase::Play() { raceStartDirector->Play(); }
void CinematicControllerBase::Stop() { raceStartDirector->Stop(); }

// --- the course of the intro ---

void CinematicController::OnEnableInit() {
    if (Enabled) return;
    CinematicControllerBase::OnEnableInit();
    subscriptions.Add(RaceHub::OnSkipCinematic, Bind<&CinematicController::OnSkipCinematic>(this));
    raceStartDirector->OnStopped += Bind<&CinematicController::RaceStartDirectorOnstopped>(this);
}

void CinematicController::OnDisableInit() {
    CinematicControllerBase::OnDisableInit();
    subscriptions.Clear();
    raceStartDirector->OnStopped -= Bind<&CinematicController::RaceStartDirectorOnstopped>(this);
}

void CinematicController::Init(RaceType raceType, int opponentIndex, const Ref<CameraBrain>& brain) {
    CinematicControllerBase::Init(raceType, opponentIndex, brain);
    RaceHub::SetCinematicSkippable(skippable);
    if (introAnchor) introAnchor->SetTarget(ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform());
    RaceHub::RaceIntroStarted();
}

// Only forwards: from beyond the marker the race would start a second time.
void CinematicController::OnSkipCinematic() {
    if (!skippable || !raceStartDirector->IsPlaying()) return;
    const Ref<SkipCinematicMarker> marker = raceStartDirector->timeline->FindMarker<SkipCinematicMarker>();
    if (!marker) return LogError("The intro cannot be skipped: its timeline has no SkipCinematicMarker.");
    if (raceStartDirector->Position() >= marker->time) return;
    raceStartDirector->JumpTo(marker->time);
    if (countdown3DObjects) countdown3DObjects->SetActive(false);
    ShowButtonsBeforeRaceStart();
    if (raceStartAudioSource) raceStartAudioSource->SetEnabled(false);
}

void CinematicController::BurnoutBeforeRace(bool fullThrottle) {
    RaceHub::StartWheelSpin();
    RaceHub::BurnoutBeforeRace(ActiveRaceVariablesHolder_SO::Instance()->PlayedRace->RaceType(), fullThrottle);
}

void CinematicController::ShowButtonsBeforeRaceStart() { RaceHub::ShowButtonsBeforeRaceStart(); }

void CinematicController::OnPreRaceCinematicFinished() {
    if (!std::exchange(isPreRaceCinematicFinishedEventInvoked, true)) ShowButtonsBeforeRaceStart();
}

void CinematicController::StartRace() {
    RaceHub::RaceStarted();
    LogInfo(Format("RaceStarted: {0:yyyy-MM-dd HH:mm:ss.fff}", DateTime::Now()));
    if (removeCinematicFollowCam) removeCinematicFollowCam->follow = nullptr;
}

void CinematicController::RaceStartDirectorOnstopped() { raceStartDirector->object->SetActive(false); }
