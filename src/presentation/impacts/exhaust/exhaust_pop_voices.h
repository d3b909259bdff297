#pragma once

#include "engine/objects/transform.h"

class AudioSource;
class ImpactFxSettings_SO;

// The few voices that all exhausts of a race share. Each goes along with its pipe while it sounds.
class ExhaustPopVoices {
public:
    static constexpr int PopVoiceCount = 2;

    // The voices are made below `home` when the first pop is heard.
    void PlayPop(const ImpactFxSettings_SO& settings, Transform& home, const Ref<Transform>& car, Vector3 local, float strength);
    void UpdatePopVoices();

private:
    struct Voice {
        Ref<AudioSource> source;
        Ref<Transform> follows;
        Vector3 local;
    };
    void BuildPopVoices(const ImpactFxSettings_SO& settings, Transform& home);

    std::array<Voice, PopVoiceCount> voices;
    size_t next = 0;
};
