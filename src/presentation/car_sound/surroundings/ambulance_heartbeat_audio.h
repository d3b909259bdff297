#pragma once

#include "engine/audio/audio_source.h"

// The patient's heart, as the ambulance's driver hears it. The game mode says when it beats.
class AmbulanceHeartbeatAudio : public Component {
public:
    Ref<AudioClip> lubClip, dubClip, flatlineClip;
    Ref<AudioMixerGroup> mixerGroup;
    Vector2 heartbeatVolumeRange = {0.35f, 1};  // at rest and at the worst
    float flatlineVolume = 1;

    void Prepare();  // it is silent before
    void PlayLub(float intensity) { PlayBeat(lubClip, intensity); }
    void PlayDub(float intensity) { PlayBeat(dubClip, intensity); }
    void PlayFlatline();
    void Stop();

private:
    void PlayBeat(const Ref<AudioClip>& clip, float intensity);

    Ref<AudioSource> source;
};
