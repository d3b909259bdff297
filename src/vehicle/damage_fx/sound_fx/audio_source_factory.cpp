/*
 * Builds a voice to order below a shared child of the asking object, so repeated requests reuse
 * one container. A wish can also attach a component that ends the voice's object. That component
 * checks once a frame and acts when a requested fade has run out or playback has finished,
 * whichever comes first. A looping voice therefore stays until it is stopped or asked to fade.
 */
#include "vehicle/damage_fx/sound_fx/audio_source_factory.h"

#include "engine/audio/audio_listener.h"
#include "engine/audio/synth/pass_filters.h"
#include "engine/audio/voices.h"

Ref<AudioSource> Torvex_AudioSource::NewAudioSource(SceneObject& go, const Wish& wish) {
    constexpr const char* kContainer = "All Audio Sources";
    Transform* container = go.transform->Find(kContainer);
    if (!container) container = SceneObject::Make(kContainer, go.transform)->transform;

    const Ref<AudioSource> source = MakeVoice(wish.audioName, container,
                                              {.group = wish.audioMixer,
                                               .rolloff = AudioRolloff::Logarithmic,
                                               .dopplerLevel = 0.5f,
                                               .priority = Clamp(wish.priority, 0, 256),
                                               .loop = wish.loop,
                                               .volume = wish.volume});
    source->transform->SetPose(go.transform->Position(), go.transform->Rotation());
    SetDistances(*source, wish.minDistance, wish.maxDistance);
    source->SetClip(wish.audioClip);
    source->playOnEnable = wish.playNow;
    if (wish.playNow) source->Play();
    // Without a clip there is no playback to wait for, so the object is given up at once instead
    // of getting the component.
    if (wish.destroyAfterFinished && wish.audioClip) source->object->Add<Torvex_AudioSourceAutoDestroy>();
    else if (wish.destroyAfterFinished) Destroy(source->object);
    return source;
}

void Torvex_AudioSource::SetDistances(AudioSource& source, float minDistance, float maxDistance) {
    source.minDistance = minDistance;
    source.maxDistance = maxDistance;
    source.spatialBlend = minDistance == 0 && maxDistance == 0 ? 0 : 1;
}

void Torvex_AudioSource::NewHighPassFilter(const Ref<AudioSource>& source, float freq, int level) {
    if (source)
        source->object->GetOrAdd<AudioPassFilters>()->Add({AudioPassFilters::Passes::High, freq, static_cast<float>(level)});
}

void Torvex_AudioSource::NewLowPassFilter(const Ref<AudioSource>& source, float freq) {
    if (source) source->object->GetOrAdd<AudioPassFilters>()->Add({AudioPassFilters::Passes::Low, freq});
}

void Torvex_AudioSourceAutoDestroy::Awake() {
    source = Get<AudioSource>();
    spawnRealtime = Time::UnscaledNow();
}

void Torvex_AudioSourceAutoDestroy::FadeOutAndDestroy(float seconds) {
    // The floor of 0.01 s keeps Update from dividing by zero when 0 is asked for.
    if (!fade) fade = {Time::UnscaledNow(), std::max(seconds, 0.01f), source ? source->volume : 0};
}

void Torvex_AudioSourceAutoDestroy::Update() {
    if (!source) return Destroy(object);
    if (fade) {
        // A 2 s fade from volume 0.8 has 0.75 left after 0.5 s, which gives 0.6.
        const float left = 1 - static_cast<float>(Time::UnscaledNow() - fade->beganAt) / fade->duration;
        source->volume = fade->startVolume * Clamp01(left);
        if (left <= 0) return Destroy(object);
    }
    if (HasFinished()) Destroy(object);
}

// One that never begins is given as long as its clip would have taken.
bool Torvex_AudioSourceAutoDestroy::HasFinished() {
    // Silence under a paused listener says nothing about the clip, so no verdict is given until it
    // resumes.
    if (AudioListener::IsPaused()) return false;
    // Latched, so that a voice which has not begun yet is not mistaken for one that has ended.
    hasPlayed |= source->IsPlaying();
    if (hasPlayed) return !source->IsPlaying();
    return Time::UnscaledNow() - spawnRealtime >= (source->Clip() ? source->Clip()->Seconds() : 0);
}
