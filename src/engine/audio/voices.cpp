/*
 * Makes audio sources from one block of settings and lets a ring of them share short sounds. Each
 * play takes a voice from the ring, then replaces its position, clip, volume and pitch, while
 * loop, group and distances remain from when it was made. A voice may end while the ring still
 * lists it, so callers must expect an empty result.
 */
#include "engine/audio/voices.h"

#include "engine/math/random.h"

Ref<AudioSource> AddVoice(SceneObject& to, const VoiceSettings& settings) {
    const Ref<AudioSource> voice = to.Add<AudioSource>();
    voice->group = settings.group;
    voice->minDistance = settings.minDistance;
    voice->maxDistance = settings.maxDistance;
    voice->rolloff = settings.rolloffCurve.Keys().empty() ? settings.rolloff : AudioRolloff::Custom;
    voice->rolloffCurve = settings.rolloffCurve;
    voice->dopplerLevel = settings.dopplerLevel;
    voice->spatialBlend = settings.spatialBlend;
    voice->priority = settings.priority;
    voice->loop = settings.loop;
    voice->volume = settings.volume;
    return voice;
}

Ref<AudioSource> MakeVoice(std::string name, Transform* parent, const VoiceSettings& settings) {
    return AddVoice(*SceneObject::Make(std::move(name), parent), settings);
}

void PlayFromAnywhere(AudioSource& voice) {
    if (!voice.Clip()) return;
    voice.SetTimeSamples(Random::Range(0, static_cast<int>(voice.Clip()->Frames())));
    voice.Play();
}

// A spread of 0.1 gives 0.9 to 1.1; zero or less gives exactly 1.
float RandomPitch(float spread) { return spread > 0 ? 1 + Random::Range(-spread, spread) : 1; }

Ref<AudioClip> AnyClipOf(const List<Ref<AudioClip>>& clips) {
    return clips.empty() ? nullptr : clips[Random::Range(0, clips.Count())];
}

VoiceRing::VoiceRing(std::string_view name, int count, Transform* parent, const VoiceSettings& settings) {
    for (int i = 0; i < count; ++i) Add(MakeVoice(std::string(name) + std::to_string(i), parent, settings));
}

// The search starts after the last voice taken and wraps round. With four voices and next at 3, if
// 3 sounds and 0 is silent, 0 is taken and next becomes 1. When none is silent, taken stays at
// next, so they are reused in turn.
Ref<AudioSource> VoiceRing::Take() {
    if (voices.empty()) return {};
    size_t taken = next;
    for (size_t i = 0; i < voices.size(); ++i) {
        const size_t at = (next + i) % voices.size();
        if (!voices[at] || voices[at]->IsPlaying()) continue;
        taken = at;
        break;
    }
    next = (taken + 1) % voices.size();
    return voices[taken];
}

Ref<AudioSource> VoiceRing::Play(const Ref<AudioClip>& clip, Vector3 position, float volume, float pitch) {
    const Ref<AudioSource> voice = Take();
    if (!voice) return {};
    voice->transform->SetPosition(position);
    voice->SetClip(clip);
    voice->volume = volume;
    voice->pitch = pitch;
    voice->Play();
    return voice;
}

void VoiceRing::Stop() {
    for (const Ref<AudioSource>& voice : voices)
        if (voice) voice->Stop();
}
