#pragma once

#include "engine/audio/voices.h"

// How the props of a scene sound when they are hit.
struct PropImpactAudioSettings {
    List<Ref<AudioClip>> defaultImpactClips;  // for kinds that have none of their own
    Ref<AudioMixerGroup> audioMixerGroup;
    int audioSourceCount = 6;
    float impactVolume = 0.8f;
    float pitchJitter = 0.12f;
    float minSecondsBetweenImpactSounds = 0.05f;        // unscaled
    float audioMinDistance = 5, audioMaxDistance = 60;  // m

    float AudioMaxDistance() const { return std::max(audioMaxDistance, audioMinDistance + 1); }
};

// The voices that all props share: a row of cones gives a quick series of knocks, but never a roar.
class PropImpactAudioPool {
public:
    PropImpactAudioPool(Transform* parent, PropImpactAudioSettings settings);

    // One of a kind's clips, or else of the default ones.
    void PlayImpactSound(const List<Ref<AudioClip>>& impactClips, Vector3 position, float intensity01, float volumeScale);
    void Play(const Ref<AudioClip>& clip, Vector3 position, float intensity01, float volumeScale);
    static Ref<AudioClip> PickImpactClip(const List<Ref<AudioClip>>& clips);  // it may have gaps

private:
    PropImpactAudioSettings settings;
    VoiceRing sources;
    double lastPlayTime = -INFINITY;
};
