#pragma once

#include "engine/assets/layer_set.h"
#include "engine/audio/audio_source.h"
#include "vehicle_bridge/parts/car_component.h"

class RigidBody;

// On the player's car: the whoosh of traffic that he passes closely. It watches what lies ahead, and starts a clip so early
// that its loudest moment falls when the two are side by side.
class PassByAudio : public RaceCarComponent, public ICarComponentCollisionProxy {
public:
    struct PassByClip {
        Ref<AudioClip> clip;
        float peakTime = 0;  // s from its beginning
    };
    static constexpr size_t OverlapBufferSize = 16, MaxTracks = 8;

    List<PassByClip> passByClips;  // gaps are passed over
    Ref<AudioMixerGroup> mixerGroup;
    LayerSet trafficLayer = {1u << 20};
    float minPlayerSpeedKmh = 60, maxPlayerSpeedKmh = 250;  // from here on it watches; here it is loudest
    float lookAheadDistance = 30, scanHalfWidth = 3.5f;     // m
    float scanInterval = 0.066f;                            // s
    float trafficHalfWidth = 0.95f;                         // m

    float minSideDistance = 0.45f, maxSideDistance = 2.25f;  // m from the middle of the player's car to the other's flank
    float cancelSideHysteresis = 0.3f;                       // m beyond that, before a pass is called off
    float minClosingSpeed = 3;                               // m/s

    float maxVolume = 0.8f;
    float farVolumeMultiplier = 0.5f;       // at maxSideDistance
    float minSpeedVolumeMultiplier = 0.4f;  // at minPlayerSpeedKmh
    float pitchRandomness = 0.06f;
    LayerSet fadeOnCollisionLayers = {~0u};
    float collisionFadeTime = 0.08f, cancelFadeTime = 0.2f;  // s
    int voiceCount = 2;
    float spatialBlend = 1;
    float minDistance = 10, maxDistance = 100;  // m

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnDisableInit() override;
    void OnCollisionEnterProxy(const Collision& collision) override;
    void OnCollisionStayProxy(const Collision&) override {}
    void FixedUpdate();
    void Update();

private:
    static constexpr int kWaiting = -1, kOver = -2;  // in place of a voice's number

    struct Track {
        Ref<Transform> Vehicle;
        float LastZ = 0;  // m ahead
        double LastTime = 0;
        std::optional<float> Closing;  // m/s
        bool Seen = true;
        int Voice = kWaiting;
    };
    struct Fade {
        float StartVolume = 0;
        double StartTime = 0;
        float Duration = 0;  // s
    };
    struct Voice {
        Ref<AudioSource> Source;
        Ref<Transform> Follow;
        double StartDsp = -INFINITY;  // on the clock of the sound
        std::optional<Fade> Fading;

        void Stop();
    };

    void Scan();
    void UpdateTrack(const Ref<Transform>& vehicle, double now);
    void Judge(Track& track, float side);
    void DropUnseenTracks(double now);
    int PlayPassBy(const Ref<Transform>& vehicle, float side, float timeToAlongside);
    const PassByClip& PickClip(float timeToAlongside) const;
    int GetFreeVoiceIndex();
    void FadeVoice(int index, float duration);
    float PlayerKmh() const;

    Ref<RigidBody> carRigidbody;
    List<Track> tracks;
    List<Voice> voices;  // none: it has nothing to play
    double nextScanTime = 0;
};
