/*
 * Times the mixer on the measuring thread, once under a fixed load of looping sources and once
 * through a simulated race. Both measurements call LeaveMixingToCaller and then pull the sound
 * themselves through Mixer::Render, so the work happens where it can be timed. Each gives the time
 * spent as a share of the sound's own length: 100 would mean that mixing a second takes a second.
 */
#include "engine/app/loop.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/detail/device.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "measure.h"
#include "race_trial.h"

namespace {

// 64 sources around the listener, of many pitches, through groups with a low-pass and a reverb.
MEASURE("mix") {
    Ref<Scene> scene = Scenes::Create("Mix");
    SceneObject::Make("Ear")->Add<AudioListener>();
    std::vector<Ref<AudioMixerGroup>> groups;
    for (int i = 0; i < 3; ++i) {
        groups.push_back(New<AudioMixerGroup>());
        groups.back()->lowPassCutoff = 4000;
    }
    groups[0]->reverbRoom = -1000;
    // Two channels at 44,100 make one second. The wave climbs from -0.5 to 0.49 and falls back
    // every 100 samples.
    std::vector<float> samples(2 * 44'100);
    for (size_t i = 0; i < samples.size(); ++i) samples[i] = static_cast<float>(i % 100) / 100 - 0.5f;
    Ref<AudioClip> clip = AudioClip::Make("Saw", samples, 2, 44'100);
    for (int i = 0; i < AudioOutput::kVoices; ++i) {
        Ref<AudioSource> source = SceneObject::Make("Source")->Add<AudioSource>();
        source->transform->SetPosition({static_cast<float>(i), 0, 5});
        source->spatialBlend = 1;
        // Steps of 0.02 from 0.5: source 63 plays at 1.76.
        source->pitch = 0.5f + static_cast<float>(i) / 50;
        source->loop = true;
        source->group = groups[static_cast<size_t>(i) % groups.size()];
        source->SetClip(clip);
        source->Play();
    }
    Loop::RunFrame();
    audio::Device::Get().LeaveMixingToCaller();
    std::vector<float> sound(4800 * 2);
    double tenth = SecondsOf([&] { audio::Mixer::Get().Render(sound.data(), 4800); });
    Scenes::Unload(scene);
    // Times 10 for a whole second of sound, times 100 for percent: 0.002 s gives 2.
    return {tenth * 10 * 100, "% of real time"};
}

// What the audio thread has to do through a race of five cars in dense traffic.
MEASURE("race-sound") {
    audio::Device::Get().LeaveMixingToCaller();
    std::vector<float> sound;
    double mixing = 0;
    RaceTrial trial = {.traffic = TrafficDensity::High, .playersCar = "umbrel", .othersCar = "umbrel"};
    trial.afterFrame = [&] {
        // As much sound as the frame lasted, so that the mixer keeps pace with the race.
        const int frames = RoundToInt(Time::UnscaledDelta() * AudioOutput::kSampleRate);
        sound.resize(static_cast<size_t>(frames) * AudioOutput::kChannels);
        // Only Render lies between the two readings; the race's own work stays out of the figure.
        const double before = ProcessorSeconds();
        audio::Mixer::Get().Render(sound.data(), frames);
        mixing += ProcessorSeconds() - before;
    };
    const float seconds = trial.Run().seconds;
    return {mixing / seconds * 100, "% of real time"};
}

}  // namespace
