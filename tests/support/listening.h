// Ears for tests: what the mixer has put out, and what can be told of a piece of sound.
#pragma once

#include <complex>
#include <numeric>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/detail/device.h"

// One channel, at the rate of the output.
struct Recording {
    std::vector<float> samples;

    // Runs the game for so long.
    static Recording Of(double seconds, size_t channel = 0) {
        const std::string path = Program::DataFolder() + "/heard.wav";
        audio::Device::Get().WriteTo(path);
        for (const double end = Time::UnscaledNow() + seconds; Time::UnscaledNow() < end;) Loop::RunFrame();
        const audio::Samples both = audio::ReadWav(path);
        Recording heard;
        for (size_t i = channel; i < both.values.size(); i += 2) heard.samples.push_back(both.values[i]);
        return heard;
    }

    float Peak() const {
        return std::abs(std::ranges::max(samples, {}, [](float value) { return std::abs(value); }));
    }
    float Loudness() const {  // root of the mean square
        return std::sqrt(std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.f) /
                         static_cast<float>(samples.size()));
    }
    // From each sample to the next. High tones are loud in it, and a click stands out.
    Recording Steps() const {
        Recording steps;
        for (size_t i = 1; i < samples.size(); ++i) steps.samples.push_back(samples[i] - samples[i - 1]);
        return steps;
    }
    float Brightness() const { return Steps().Loudness() / Loudness(); }

    float LevelAt(float hertz) const {
        std::complex<double> sum;
        for (size_t i = 0; i < samples.size(); ++i)
            sum +=
                std::polar<double>(1, 2.0 * kPi * hertz * static_cast<double>(i) / AudioOutput::kSampleRate) * double{samples[i]};
        return static_cast<float>(2 * std::abs(sum) / static_cast<double>(samples.size()));
    }
    float StrongestTone(float from, float to) const {  // Hz, to half a per cent
        float best = from, bestLevel = 0;
        for (float hertz = from; hertz < to; hertz *= 1.005f)
            if (const float level = LevelAt(hertz); level > bestLevel) std::tie(best, bestLevel) = std::pair(hertz, level);
        return best;
    }
};

inline Ref<AudioClip> SilentClip(std::string name, float seconds = 1) {
    return AudioClip::Make(std::move(name), std::vector<float>(static_cast<size_t>(seconds * 8000)), 1, 8000);
}

// The sources on an object and below it that play, and whose object's name begins so.
inline List<Ref<AudioSource>> Playing(const SceneObject& below, std::string_view name = "") {
    List<Ref<AudioSource>> all = below.GetAllInChildren<AudioSource>();
    std::erase_if(all, [&](const Ref<AudioSource>& one) { return !one->IsPlaying() || !one->object->name.starts_with(name); });
    return all;
}
