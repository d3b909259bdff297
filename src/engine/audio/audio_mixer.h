// The levels and effects of kinds of sounds, as assets:
//
//     CarSounds.json:  { "kind": "AudioMixerGroup", "parent": "@AllSounds", "volume": -3 }
//     GameMixer.json:  { "kind": "AudioMixer", "exposed": [{ "name": "Cars", "group": "@CarSounds", "value": "Volume" }] }
#pragma once

#include "engine/assets/asset.h"

enum class AudioParameter { Volume, LowPassCutoff, ReverbRoom, Pitch };

class AudioMixer;

class AudioMixerGroup : public DataAsset {
public:
    static constexpr float kSilent = -80;        // dB and below
    static constexpr float kFilterOpen = 22000;  // Hz and above
    static constexpr float kReverbOff = -10000;  // hundredths of a dB

    AudioMixerGroup() = default;
    ~AudioMixerGroup() override;

    Ref<AudioMixerGroup> parent;        // none: heard directly
    float volume = 0;                   // dB
    float lowPassCutoff = kFilterOpen;  // Hz
    float lowPassResonance = 0.7071f;   // Q
    float reverbRoom = kReverbOff;      // level of the reverb, hundredths of a dB
    float reverbDecay = 1.5f;           // seconds until it has fallen by 60 dB
    float pitch = 1;                    // factor on that of all its sources, and of the groups below it
    std::string mixer;                  // name of the asset that exposes its values; empty: the parent's

    Ref<AudioMixer> Mixer() const;  // or none

    // What holds now: the value that was set, or else the authored one.
    float Get(AudioParameter parameter) const;
    void Set(AudioParameter parameter, float value);
    void Clear(AudioParameter parameter);

private:
    friend class AudioSource;
    int Bus();  // where the group's sounds are collected
    void Apply();
    float PitchWithParents() const;

    std::array<std::optional<float>, 4> set;
    int bus = -1;
};

struct AudioExposedParameter {
    std::string name;
    Ref<AudioMixerGroup> group;
    AudioParameter value = AudioParameter::Volume;
};

class AudioMixer : public DataAsset {
public:
    List<AudioExposedParameter> exposed;

    bool SetFloat(std::string_view name, float value);  // false when nothing of that name is exposed
    std::optional<float> GetFloat(std::string_view name) const;
    bool ClearFloat(std::string_view name);  // back to the authored value

private:
    const AudioExposedParameter* Find(std::string_view name) const;
};
