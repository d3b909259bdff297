// Sources that code makes for itself.
#pragma once

#include "engine/audio/audio_source.h"

// The fields of AudioSource, as most sounds in the world want them.
struct VoiceSettings {
    Ref<AudioMixerGroup> group;
    float minDistance = 1, maxDistance = 500;  // m
    AudioRolloff rolloff = AudioRolloff::Linear;
    Curve rolloffCurve;  // takes the place of `rolloff` when it has keys
    float dopplerLevel = 0;
    float spatialBlend = 1;
    int priority = 128;
    bool loop = false;
    float volume = 1;
};

Ref<AudioSource> AddVoice(SceneObject& to, const VoiceSettings& settings);
Ref<AudioSource> MakeVoice(std::string name, Transform* parent, const VoiceSettings& settings);  // on an object of its own

void PlayFromAnywhere(AudioSource& voice);                    // so that a loop does not begin alike each time
float RandomPitch(float spread);                              // 1, give or take the spread
Ref<AudioClip> AnyClipOf(const List<Ref<AudioClip>>& clips);  // none of none

// A few voices that take turns at short sounds.
class VoiceRing {
public:
    VoiceRing() = default;
    VoiceRing(std::string_view name, int count, Transform* parent, const VoiceSettings& settings);  // numbered from 0
    void Add(const Ref<AudioSource>& voice) { voices.push_back(voice); }

    // The next one that is silent; when all sound, the one whose turn it is. None when that has ended.
    Ref<AudioSource> Take();
    // Takes one and starts it there.
    Ref<AudioSource> Play(const Ref<AudioClip>& clip, Vector3 position, float volume, float pitch);
    void Stop();
    const List<Ref<AudioSource>>& Voices() const { return voices; }

private:
    List<Ref<AudioSource>> voices;
    size_t next = 0;
};
