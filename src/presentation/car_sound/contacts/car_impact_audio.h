#pragma once

#include "engine/audio/voices.h"
#include "presentation/car_sound/contacts/impact_audio_profile.h"
#include "vehicle_bridge/parts/car_component.h"

class CarScrapeAudio;

// The bang where a car hits another, a wall or a barrier. Of two cars that meet, only one sounds.
class CarImpactAudio : public RaceCarComponent, public ICarComponentCollisionProxy {
public:
    Ref<CarImpactAudioProfile_SO> profile;
    float maxVolume = 0.38f;
    float pitchRandomness = 0.08f;
    float cooldown = 0.1f;  // s
    bool suppressLightWhileScraping = true;
    int voiceCount = 3;
    float minDistance = 10, maxDistance = 100;  // m
    bool debugLogs = false;                     // of every decision

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void DelayInit() override;
    void OnDisableInit() override { sources.Stop(); }
    void OnCollisionEnterProxy(const Collision& collision) override;
    void OnCollisionStayProxy(const Collision&) override {}
    bool ShouldOwnContact(const SceneObject& other) const;

private:
    struct Hit {
        Vector3 point;
        float normalSpeed = 0;  // m/s
        ImpactSurface surface = ImpactSurface::None;
        std::optional<ImpactTier> tier;
    };
    std::string Sound(const Hit& hit);  // tells what came of it

    bool isActive = false;
    bool isPlayer = false;
    Ref<CarScrapeAudio> scrapeAudio;
    VoiceRing sources;
    double nextPlayTime = 0;
    Ref<AudioClip> lastClip;
};
