#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "vehicle_bridge/parts/car_component.h"

// On the player's car: muffles all cars' sounds in the cockpit, and lets them echo in a tunnel.
class RaceAudioStateController : public RaceCarComponent {
public:
    struct AudioEnvironment {
        float LowpassCutoffHz = 22000;
        float ReverbRoomDb = -10000;  // hundredths
    };

    AudioEnvironment exterior;
    AudioEnvironment cockpit = {2600, -1800};
    AudioEnvironment enclosed = {5000, -600};
    float cockpitBlendSeconds = 0.3f;

    static AudioEnvironment Combine(AudioEnvironment a, AudioEnvironment b);  // the duller and the more echoing of both

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCameraModeChanged(RaceCameraMode, RaceCameraMode) { Apply(cockpitBlendSeconds); }
    void OnZoneChanged(RaceAudioZoneKind kind, bool entered, float blendSeconds);
    void Apply(float blendSeconds) const;

    Ref<RaceCameraDirector> director;
    int activeZones = 0;
    Subscriptions subscriptions{this};
};
