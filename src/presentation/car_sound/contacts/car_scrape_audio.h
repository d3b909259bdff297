#pragma once

#include "foundation/init/hooks.h"
#include "presentation/car_sound/contacts/impact_audio_profile.h"
#include "vehicle_bridge/parts/car_component.h"

class AudioSource;

// The sound of a car's body sliding along something: louder and higher the faster it slides.
class CarScrapeAudio : public RaceCarComponent, public IUpdateInit, public ICarComponentCollisionProxy {
public:
    Ref<CarImpactAudioProfile_SO> profile;
    float maxVolume = 0.8f;
    float minSlideSpeed = 1, fullVolumeSlideSpeed = 15;  // m/s
    Vector2 pitchRange = {0.85f, 1.2f};                  // at those speeds
    float attackTime = 0.03f, releaseTime = 0.12f;       // s
    float contactTimeout = 0.08f;                        // s for which a contact counts
    float minDistance = 10, maxDistance = 100;           // m

    bool IsScraping() const { return isActive && currentVolume > 0.1f * maxVolume; }

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;
    void OnCollisionEnterProxy(const Collision& collision) override { HandleContact(collision); }
    void OnCollisionStayProxy(const Collision& collision) override { HandleContact(collision); }

private:
    void HandleContact(const Collision& collision);

    bool isActive = false;
    bool isPlayer = false;
    Ref<AudioSource> source;
    float currentVolume = 0;

    // The fastest contact of the last physics step that had any
    double lastContactTime = -INFINITY;
    float slideSpeed = 0;  // m/s
    ImpactSurface contactSurface = ImpactSurface::None;
};
