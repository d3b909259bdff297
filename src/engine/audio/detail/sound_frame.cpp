#include "engine/audio/detail/sound_frame.h"

#include "engine/app/loop.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/detail/device.h"
#include "engine/audio/detail/pool.h"
#include "engine/time/clock.h"

namespace {

std::vector<AudioSource*> sources;

// Follows a place. Positions that change by steps would make the pitch tremble, so the speed is smoothed.
void Follow(Vector3 next, float seconds, Vector3& position, Vector3& velocity, bool& known) {
    constexpr float kJump = 250;         // m/s; faster is no movement
    constexpr float kSmoothing = 0.08f;  // seconds
    if (seconds > 0) {
        Vector3 measured = (next - position) / seconds;
        if (!known || measured.Length() > kJump) velocity = {};
        else velocity += (measured - velocity) * (1 - std::exp(-seconds / kSmoothing));
        known = true;
        position = next;
    }
}

struct Ear {
    uint64_t id = 0;  // of the listener
    Vector3 position, velocity, right;
    bool moving = false, open = false;

    void Place(float seconds) {
        AudioListener* listener = AudioListener::Active();
        open = listener;
        if (!listener) return;
        if (std::exchange(id, listener->Id()) != listener->Id()) moving = false;
        Follow(listener->transform->Position(), seconds, position, velocity, moving);
        right = listener->transform->Right();
    }
} ear;

// Hz; 0 when the listener hears everything.
float ListenerCutoff() {
    const AudioListener* listener = AudioListener::Active();
    const Ref<AudioLowPassFilter> filter = listener ? listener->Get<AudioLowPassFilter>() : nullptr;
    return filter && filter->IsEnabled() && filter->cutoffFrequency < AudioMixerGroup::kFilterOpen ? filter->cutoffFrequency : 0;
}

float Attenuation(const AudioSource& source, float distance) {
    float least = std::max(source.minDistance, 0.01f), most = std::max(source.maxDistance, least);
    if (source.rolloff == AudioRolloff::Custom) return Clamp01(source.rolloffCurve.At(distance / most));
    distance = Clamp(distance, least, most);
    if (source.rolloff == AudioRolloff::Linear) return most > least ? (most - distance) / (most - least) : 1;
    return least / distance;
}

const Loop::Part part(Phase::Sound, &SoundFrame::Run);

}  // namespace

void SoundFrame::List(AudioSource& source) {
    if (!std::exchange(source.listed, true)) sources.push_back(&source);
}

void SoundFrame::Unlist(AudioSource& source) {
    if (std::exchange(source.listed, false)) std::erase(sources, &source);
}

void SoundFrame::HearFrom(AudioSource& source, float seconds) {
    float volume = (source.mute ? 0 : Clamp01(source.volume)) * (source.ignoresListenerVolume ? 1 : AudioListener::Volume());
    float blend = Clamp01(source.spatialBlend), flat = (1 - blend) * volume;
    source.gains = {flat, 0, 0, flat};
    source.doppler = 1;
    source.loudness = flat;
    if (blend == 0) return;

    Follow(source.transform->Position(), seconds, source.position, source.velocity, source.moving);
    if (!ear.open) return;
    Vector3 way = source.transform->Position() - ear.position;
    float distance = way.Length();
    Vector3 direction = distance > 0.001f ? way / distance : Vector3();
    // As loud in sum wherever it stands, and never quite silent for the other ear.
    float side = 0.85f * Dot(direction, ear.right) * Clamp01(distance);
    float placed = blend * volume * Attenuation(source, distance);
    float left = placed * std::sqrt(1 - side) / 2, right = placed * std::sqrt(1 + side) / 2;
    // What is as near as its minDistance surrounds the ear: a clip with two sides keeps them.
    float wide = Clamp01(2 - distance / std::max(source.minDistance, 0.001f));
    source.gains = {flat + left * (1 + wide), left * (1 - wide), right * (1 - wide), flat + right * (1 + wide)};
    source.loudness += placed;

    constexpr float kSpeedOfSound = 343;
    float level = source.dopplerLevel * blend;
    float listener = Clamp(Dot(ear.velocity, direction) * level, -300, 300),
          away = Clamp(Dot(source.velocity, direction) * level, -300, 300);
    source.doppler = Clamp((kSpeedOfSound + listener) / (kSpeedOfSound + away), 0.25f, 4);
}

void SoundFrame::Run() {
    const float seconds = Time::Delta();
    ear.Place(seconds);
    audio::Mixer::Get().BusAt(audio::kMaster).cutoff.store(ListenerCutoff());
    audio::Pool::CollectLeft();
    std::erase_if(sources, [&](AudioSource* source) {
        if (source->main && source->main->over.load(std::memory_order_acquire)) source->main = nullptr;
        audio::Pool::Collect(*source->strip);
        source->listed = !source->strip->playing.empty();
        if (source->listed) HearFrom(*source, seconds);
        else source->moving = false;
        return !source->listed;
    });

    // When too many play, the most important ones are heard, and of equal ones the loudest.
    static std::vector<AudioSource*> ranked;
    ranked.clear();
    if (sources.size() > AudioOutput::kVoices) {
        ranked = sources;
        std::nth_element(ranked.begin(), ranked.begin() + AudioOutput::kVoices, ranked.end(),
                         [](const AudioSource* a, const AudioSource* b) {
                             bool silentA = a->loudness == 0, silentB = b->loudness == 0;
                             return std::tuple(silentA, a->priority, -a->loudness, a->Id()) <
                                    std::tuple(silentB, b->priority, -b->loudness, b->Id());
                         });
    }
    for (size_t i = 0; i < ranked.size(); ++i) ranked[i]->loudness = i < AudioOutput::kVoices ? 1 : -1;
    for (AudioSource* source : sources) source->Send(source->loudness >= 0);
    audio::Device::Get().Run();
}
