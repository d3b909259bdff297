#pragma once

#include "engine/audio/audio_source.h"

// Makes the voices of a simulated car. They gather below one child of the object that asks, "All Audio Sources".
class Torvex_AudioSource {
public:
    struct Wish {
        Ref<AudioMixerGroup> audioMixer;  // or none
        std::string audioName;
        float minDistance = 1, maxDistance = 10;  // m; both 0: it comes from no place
        float volume = 0;
        Ref<AudioClip> audioClip;
        bool loop = false;
        bool playNow = false;
        bool destroyAfterFinished = false;
        int priority = 128;
    };
    static Ref<AudioSource> NewAudioSource(SceneObject& go, const Wish& wish);
    static void SetDistances(AudioSource& source, float minDistance, float maxDistance);

    static void NewHighPassFilter(const Ref<AudioSource>& source, float freq, int level);  // Hz; its resonance
    static void NewLowPassFilter(const Ref<AudioSource>& source, float freq);
};

// Ends the object of a voice that has played. Its clocks are unscaled.
class Torvex_AudioSourceAutoDestroy : public Component {
public:
    void FadeOutAndDestroy(float seconds);  // nothing while it fades already

    void Awake();
    void Update();
    void OnDisable() { Destroy(object); }

private:
    struct Fade {
        double beganAt = 0;
        float duration = 0, startVolume = 0;
    };
    bool HasFinished();

    Ref<AudioSource> source;
    bool hasPlayed = false;
    double spawnRealtime = 0;
    std::optional<Fade> fade;
};
