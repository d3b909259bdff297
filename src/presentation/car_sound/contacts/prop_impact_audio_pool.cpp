/*
 * Plays the knocks of props through one shared ring of voices. PlayImpactSound chooses a clip,
 * from the prop's own list or the default one, and passes it to Play, which keeps the minimum gap
 * and works out the volume. The gap holds for all props together.
 */
#include "presentation/car_sound/contacts/prop_impact_audio_pool.h"

DESCRIBE(PropImpactAudioSettings) {
    FIELD(defaultImpactClips);
    FIELD(audioMixerGroup).MayBeEmpty();
    FIELD(audioSourceCount);
    FIELD(impactVolume);
    FIELD(pitchJitter);
    FIELD(minSecondsBetweenImpactSounds);
    FIELD(audioMinDistance);
    FIELD(audioMaxDistance);
}

// The voices read settings, not given, which has been moved from by then; settings must therefore
// stay declared before sources. At least one voice is made.
PropImpactAudioPool::PropImpactAudioPool(Transform* parent, PropImpactAudioSettings given)
    : settings(std::move(given)),
      sources("ImpactAudioSource ", std::max(settings.audioSourceCount, 1),
              SceneObject::Make("[Impact Audio Pool]", parent)->transform,
              {.group = settings.audioMixerGroup,
               .minDistance = settings.audioMinDistance,
               .maxDistance = settings.AudioMaxDistance()}) {}

Ref<AudioClip> PropImpactAudioPool::PickImpactClip(const List<Ref<AudioClip>>& clips) {
    // The number of draws is bound by the list's length, so a list with nothing but gaps ends too
    // and gives none.
    for (size_t draw = 0; draw < clips.size(); ++draw)
        if (Ref<AudioClip> clip = AnyClipOf(clips)) return clip;
    return {};
}

void PropImpactAudioPool::PlayImpactSound(const List<Ref<AudioClip>>& impactClips, Vector3 position, float intensity01,
                                          float volumeScale) {
    const Ref<AudioClip> own = PickImpactClip(impactClips);
    Play(own ? own : PickImpactClip(settings.defaultImpactClips), position, intensity01, volumeScale);
}

void PropImpactAudioPool::Play(const Ref<AudioClip>& clip, Vector3 position, float intensity01, float volumeScale) {
    constexpr float kSoftest = 0.35f;
    // A knock turned away here leaves lastPlayTime as it was, so a quick series cannot lengthen
    // the silence.
    if (!clip || Time::UnscaledNow() - lastPlayTime < settings.minSecondsBetweenImpactSounds) return;
    lastPlayTime = Time::UnscaledNow();
    // At the default volume and a scale of 1, intensity 0 gives 0.8 * 0.35 = 0.28 and intensity 1
    // gives 0.8.
    const float volume = Clamp01(settings.impactVolume * volumeScale * Lerp(kSoftest, 1, intensity01));
    sources.Play(clip, position, volume, RandomPitch(settings.pitchJitter));
}
