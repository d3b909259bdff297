// The intro of a race. Its timeline shows the cars, ends on the player's own camera, and at its signals calls the operations
// below. StartRace is the one place where a race begins.
#pragma once

#include "engine/timeline/timeline.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/races.h"

class AudioSource;
class CameraBrain;
class RaceStartIntroAnchor;
class TimelinePlayer;
class VirtualCameraBase;

// Where the timeline goes on after a skip.
class SkipCinematicMarker : public TimelineMarker {};

class CinematicControllerBase : public MonoInit_Base {
public:
    static constexpr const char* CameraTrackName = "CamRig Track";
    using Cameras = List<Ref<VirtualCameraBase>>;

    Ref<TimelinePlayer> raceStartDirector;
    Cameras cameraListToAddFollowTargetPlayer, cameraListToAddLookAtTargetPlayer;
    Cameras cameraListToAddFollowTargetOpponent, cameraListToAddLookAtTargetOpponent;

    virtual void Init(RaceType raceType, int opponentIndex, const Ref<CameraBrain>& brain);
    void AssignTargets(const Ref<Transform>& player, const Ref<Transform>& rival);
    void AssignActiveCamera(const Ref<CameraBrain>& brain);           // it shows the shots
    void BindInRaceShotCamera(const Ref<VirtualCameraBase>& camera);  // it becomes the last shot
    std::optional<std::string> TryGetInRaceShotExposedName() const;
    void Play();
    void Stop();

private:
    void AssignPlayerAndAI(int opponentIndex);  // the player's car stands in for a rival that is not there
};

class CinematicController : public CinematicControllerBase {
public:
    bool skippable = true;
    Ref<RaceStartIntroAnchor> introAnchor;
    Ref<VirtualCameraBase> removeCinematicFollowCam;  // stays behind when the race starts
    Ref<AudioSource> raceStartAudioSource;            // a skip silences it
    Ref<SceneObject> countdown3DObjects;              // and hides these

    void Init(RaceType raceType, int opponentIndex, const Ref<CameraBrain>& brain) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    // For the timeline's signals
    void BurnoutBeforeRace(bool fullThrottle);
    void ShowButtonsBeforeRaceStart();
    void OnPreRaceCinematicFinished();
    void StartRace();

private:
    void OnSkipCinematic();
    void RaceStartDirectorOnstopped();

    bool isPreRaceCinematicFinishedEventInvoked = false;
    Subscriptions subscriptions{this};
};
