#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_filter.h"
#include "engine/audio/audio_mixer.h"
#include "engine/math/curve.h"
#include "engine/objects/scene_object.h"

namespace audio {
struct Playback;
struct Strip;
}  // namespace audio

enum class AudioRolloff {
    Logarithmic,  // half as loud at twice the distance
    Linear,
    Custom,  // rolloffCurve
};

// Plays clips from the place of its object. Changed fields are heard from the end of the frame on.
class AudioSource : public Component {
public:
    float volume = 1;  // 0 to 1
    float pitch = 1;   // speed; 0 stands still
    bool mute = false;  // it goes on unheard
    bool loop = false;
    bool playOnEnable = false;
    float spatialBlend = 0;  // 0: the same wherever it is; 1: from its place
    AudioRolloff rolloff = AudioRolloff::Logarithmic;
    Curve rolloffCurve;       // the volume by distance in parts of maxDistance, for Custom
    float minDistance = 1;    // metres; up to here full volume, and the sides of a stereo clip apart
    float maxDistance = 500;  // the volume falls no further from here on
    float dopplerLevel = 1;
    int priority = 128;  // 0 to 256; the smallest are heard first when there are too many
    bool ignoresListenerPause = false;
    bool ignoresListenerVolume = false;
    Ref<AudioMixerGroup> group;  // none: heard directly

    const Ref<AudioClip>& Clip() const { return clip; }
    void SetClip(const Ref<AudioClip>& next);  // another clip than before stops the source

    void Play();               // from the beginning or from where TimeSamples was set; goes on after Pause
    void PlayAt(double time);  // on the clock AudioOutput::Now; Stop before that cancels it
    void PlayOneShot(const Ref<AudioClip>& shot, float volumeScale = 1);  // over whatever plays; ends with Stop
    void Pause();
    void UnPause();
    void Stop();
    // True from Play to the end of the clip, also while a scheduled start is awaited; false while paused.
    bool IsPlaying() const;

    // Where the clip is, in frames.
    int64_t TimeSamples() const;
    void SetTimeSamples(int64_t frame);

    // Works on the source's sound from now on; none to end that. It returns when no call of the old one is running.
    // The same holds for switching the source off and for its end.
    void SetFilter(std::shared_ptr<AudioFilter> next);

    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    friend class SoundFrame;

    audio::Strip& OwnStrip();
    audio::Playback* Begin(const Ref<AudioClip>& of);
    void Send(bool heard);  // what has changed since the last frame

    Ref<AudioClip> clip;
    audio::Strip* strip = nullptr;
    audio::Playback* main = nullptr;  // of the clip; the others are one-shots
    std::shared_ptr<AudioFilter> filter;
    std::optional<int64_t> seek;  // until the end of the frame, or until the next start
    bool paused = false;
    bool on = false;
    bool listed = false;  // something of it may sound

    // As the listener hears it, worked out each frame.
    Vector3 position, velocity;
    bool moving = false;  // the position before is known
    std::array<float, 4> gains{};
    float doppler = 1, loudness = 0;
};
