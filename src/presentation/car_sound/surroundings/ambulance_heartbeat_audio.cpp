/*
 * Plays the two beats and the flatline of a heart as one-shots on a single voice. Prepare makes
 * that voice and loads the clips; the other calls do nothing until then, and a missing clip is
 * passed over.
 */
#include "presentation/car_sound/surroundings/ambulance_heartbeat_audio.h"

#include "engine/audio/voices.h"

DESCRIBE(AmbulanceHeartbeatAudio) {
    FIELD(lubClip).MayBeEmpty();
    FIELD(dubClip).MayBeEmpty();
    FIELD(flatlineClip).MayBeEmpty();
    FIELD(mixerGroup).MayBeEmpty();
    FIELD(heartbeatVolumeRange);
    FIELD(flatlineVolume);
}

void AmbulanceHeartbeatAudio::Prepare() {
    if (source) return;
    source = MakeVoice("Ambulance Heartbeat Audio", transform, {.group = mixerGroup, .spatialBlend = 0, .priority = 0});
    for (const Ref<AudioClip>& clip : {lubClip, dubClip, flatlineClip})
        if (clip) clip->LoadData();
}

void AmbulanceHeartbeatAudio::PlayBeat(const Ref<AudioClip>& clip, float intensity) {
    if (source && clip) source->PlayOneShot(clip, Lerp(heartbeatVolumeRange.x, heartbeatVolumeRange.y, intensity));
}

void AmbulanceHeartbeatAudio::PlayFlatline() {
    if (!source || !flatlineClip) return;
    // One-shots overlap, so a beat still sounding is cut off first.
    source->Stop();
    source->PlayOneShot(flatlineClip, flatlineVolume);
}

void AmbulanceHeartbeatAudio::Stop() {
    if (source) source->Stop();
}
