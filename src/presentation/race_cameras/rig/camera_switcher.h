#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/races.h"

class IDravikProxy;
class RaceCameraDirector;
class RaceCameraModeSet_SO;
class RaceCameraTuning;
class RaceCameraTuningApplier;
class RaceCameraTuningRanges_SO;
class VirtualCameraBase;

// The player's hand on the race camera: the mode in which a race starts, the next one at a key, and looking back, which also
// happens by itself while he reverses.
class InRaceCamRigCameraSwitcher : public MonoInit_Base {
public:
    Ref<RaceCameraDirector> director;  // on the same object
    bool autoReverseView = true;
    float reverseEnterSpeed = 8;     // km/h backwards from which it looks back ...
    float reverseEnterDelay = 0.3f;  // ... after so many seconds
    float reverseExitSpeed = 3;      // km/h

    // From Configure on
    Ref<RaceCameraModeSet_SO> modeSet;  // without one the rig's own blends and its fallback mode hold
    Ref<RaceCameraTuningApplier> tuningApplier;
    Event<RaceCameraMode, RaceCameraMode> ModeChanged;  // the director's, once the tuning has followed

    // The tuning is that of the settings: it must outlive the car.
    void Configure(const Ref<RaceCameraModeSet_SO>& modes, RaceCameraMode preferred, const RaceCameraTuning& playerTuning,
                   const Ref<RaceCameraTuningRanges_SO>& ranges);
    RaceCameraMode ActiveMode() const;
    Ref<VirtualCameraBase> InRaceCamera() const;  // the whole rig as one camera
    bool SetMode(RaceCameraMode mode, bool cut);
    void ApplyStartMode();
    void CycleMode();

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void Update();

private:
    void OnIntroStarted();
    void OnIntroEnding();
    void TakeBlendsOf(const RaceCameraModeSet_SO& modes);
    void OnDirectorModeChanged(RaceCameraMode previous, RaceCameraMode current);
    void OnLookBackCamera(bool held);
    void OnPlayerCarResetPlaced(Ref<Transform> car, Vector3 position, Quaternion rotation);
    std::string OnChangeDravikCameraMode(std::string modeName);
    bool WantsReverseView();
    void ApplyLookBack(bool cut);

    RaceCameraMode preferredMode = RaceCameraMode::Unset;
    const RaceCameraTuning* tuning = nullptr;
    Ref<IDravikProxy> vehicle;
    bool isLookBackHeld = false, isReversing = false;
    float reverseTimer = 0;  // s
    Subscriptions subscriptions{this};
};
