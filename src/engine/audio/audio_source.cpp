#include "engine/audio/audio_source.h"

#include "engine/audio/audio_listener.h"
#include "engine/audio/detail/pool.h"
#include "engine/audio/detail/sound_frame.h"

using audio::Playback;
using audio::Pool;
using audio::Strip;

DESCRIBE_ENUM(AudioRolloff, Logarithmic, Linear, Custom);
DESCRIBE(AudioSource) {
    Property("clip", &AudioSource::Clip, &AudioSource::SetClip).MayBeEmpty();
    FIELD(volume);
    FIELD(mute);
    FIELD(pitch);
    FIELD(loop);
    FIELD(playOnEnable);
    FIELD(spatialBlend);
    FIELD(rolloff);
    FIELD(rolloffCurve);
    FIELD(minDistance);
    FIELD(maxDistance);
    FIELD(dopplerLevel);
    FIELD(priority);
    FIELD(ignoresListenerPause);
    FIELD(ignoresListenerVolume);
    FIELD(group).MayBeEmpty();
    Operation("Play", &Self::Play);
}

Strip& AudioSource::OwnStrip() {
    if (!strip) strip = Pool::TakeStrip();
    return *strip;
}

void AudioSource::SetClip(const Ref<AudioClip>& next) {
    if (next == clip) return;
    Stop();
    clip = next;
}

Playback* AudioSource::Begin(const Ref<AudioClip>& of) {
    Playback* playback = Pool::Add(OwnStrip());
    playback->clip = of;
    of->LoadData();
    paused = false;
    SoundFrame::List(*this);
    return playback;
}

void AudioSource::Play() {
    if (!on || !clip) return;
    if (paused && main) return UnPause();
    PlayAt(0);
}

void AudioSource::PlayAt(double time) {
    if (!on || !clip) return;
    if (main) Pool::Stop(*strip, std::exchange(main, nullptr));
    main = Begin(clip);
    main->loop = loop;
    main->startAt = std::llround(std::max(time, 0.0) * AudioOutput::kSampleRate);
    if (seek) main->seek = *std::exchange(seek, std::nullopt);
}


void AudioSource::PlayOneShot(const Ref<AudioClip>& shot, float volumeScale) {
    if (on && shot) Begin(shot)->volume = std::max(volumeScale, 0.f);
}

void AudioSource::Pause() { paused = true; }
void AudioSource::UnPause() { paused = false; }

void AudioSource::Stop() {
    seek.reset();
    paused = false;
    main = nullptr;
    if (strip)
        for (size_t i = strip->playing.size(); i-- > 0;) Pool::Stop(*strip, strip->playing[i]);
}

bool AudioSource::IsPlaying() const {
    if (!strip || paused) return false;
    return std::any_of(strip->playing.begin(), strip->playing.end(), [](const Playback* playback) {
        return !playback->stop && !playback->over.load(std::memory_order_acquire);
    });
}

int64_t AudioSource::TimeSamples() const {
    if (seek) return *seek;
    if (!main) return 0;
    return main->Frame();
}

void AudioSource::SetTimeSamples(int64_t frame) { seek = std::max<int64_t>(frame, 0); }

void AudioSource::SetFilter(std::shared_ptr<AudioFilter> next) {
    Strip& own = OwnStrip();
    own.Close(on ? Strip::Gate::Bypass : Strip::Gate::Shut);
    own.filter = next.get();
    filter = std::move(next);
    if (on || !filter) own.Open();
}

void AudioSource::OnEnable() {
    on = true;
    if (strip) strip->Open();
    if (playOnEnable) Play();
}

void AudioSource::OnDisable() {
    on = false;
    Stop();
    if (filter) strip->Close(Strip::Gate::Shut);
}

void AudioSource::OnDestroy() {
    SoundFrame::Unlist(*this);
    if (!strip) return;
    if (filter) strip->Close(Strip::Gate::Shut);
    Pool::GiveBack(std::exchange(strip, nullptr));
}

void AudioSource::Send(bool heard) {
    for (size_t i = 0; i < gains.size(); ++i) strip->gains[i].store(gains[i], std::memory_order_relaxed);
    const float groupPitch = group ? group->PitchWithParents() : 1;
    strip->pitch.store(std::max(pitch * groupPitch, 0.f) * doppler, std::memory_order_relaxed);
    strip->bus.store(group ? group->Bus() : audio::kMaster, std::memory_order_relaxed);
    strip->heard.store(heard, std::memory_order_relaxed);
    strip->paused.store(paused || (AudioListener::IsPaused() && !ignoresListenerPause), std::memory_order_relaxed);
    if (main) {
        main->loop.store(loop, std::memory_order_relaxed);
        if (seek && (!main->data || main->data->Keep(*seek, loop)))
            main->seek.store(*std::exchange(seek, std::nullopt), std::memory_order_release);
    }
    for (size_t i = strip->playing.size(); i-- > 0;) {
        Playback& playback = *strip->playing[i];
        if (!playback.sent) {
            if (playback.clip->IsDataLoading()) continue;
            playback.data = playback.clip->data;
        }
        const bool isThere = !playback.data || playback.data->Keep(playback.Frame(), playback.loop);
        if (playback.sent || !isThere) continue;
        playback.sent = playback.data && audio::Mixer::Get().Start(*strip, playback);
        if (!playback.sent) {  // its file is broken, or a thousand others began in this moment
            if (main == &playback) main = nullptr;
            Pool::Stop(*strip, &playback);
        }
    }
}
