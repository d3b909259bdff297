#include "presentation/impacts/exhaust/exhaust_pop_voices.h"

#include "engine/audio/voices.h"
#include "presentation/impacts/impact_fx_settings.h"

void ExhaustPopVoices::BuildPopVoices(const ImpactFxSettings_SO& settings, Transform& home) {
    VoiceSettings voice;
    voice.minDistance = settings.exhaustPopMinDistance;
    voice.maxDistance = settings.exhaustPopMaxDistance;
    if (settings.surfaceMap) voice.group = settings.surfaceMap->mixerGroup;
    for (size_t i = 0; i < voices.size(); ++i)
        voices[i].source = MakeVoice("Exhaust Pop Voice " + std::to_string(i), &home, voice);
}

void ExhaustPopVoices::PlayPop(const ImpactFxSettings_SO& settings, Transform& home, const Ref<Transform>& car, Vector3 local,
                               float strength) {
    if (settings.exhaustPopClips.empty()) return;
    if (!voices[0].source) BuildPopVoices(settings, home);
    Voice& voice = voices[next++ % voices.size()];
    voice.follows = car;
    voice.local = local;
    AudioSource& source = *voice.source;
    source.transform->SetPosition(car->ToWorld(local));
    source.SetClip(AnyClipOf(settings.exhaustPopClips));
    source.pitch = RandomPitch(settings.exhaustPopPitchRandomness);
    source.volume = settings.exhaustPopVolume * Lerp(0.6f, 1, strength);
    source.Play();
}

void ExhaustPopVoices::UpdatePopVoices() {
    for (Voice& voice : voices) {
        if (voice.follows && voice.source->IsPlaying()) voice.source->transform->SetPosition(voice.follows->ToWorld(voice.local));
        else voice.follows = {};
    }
}
