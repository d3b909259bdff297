#include "engine/audio/synth/pass_filters.h"

#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/synth/dsp.h"

namespace {

class FilterChain : public AudioFilter {
public:
    explicit FilterChain(const std::vector<AudioPassFilters::Stage>& stages) {
        for (const AudioPassFilters::Stage& stage : stages) {
            Link& link = links.emplace_back(Link{.keepsLows = stage.passes == AudioPassFilters::Passes::Low});
            for (dsp::Resonator& side : link.sides) side.Tune(stage.cutoff, stage.resonance, AudioOutput::kSampleRate);
        }
    }

    void Process(float* samples, int frames, int channels) override {
        for (Link& link : links)
            for (int i = 0; i < frames * channels; ++i) {
                const dsp::Resonator::Bands bands = link.sides[static_cast<size_t>(i % channels)].Pass(samples[i]);
                samples[i] = link.keepsLows ? bands.low : bands.high;
            }
    }

private:
    struct Link {
        bool keepsLows = true;
        std::array<dsp::Resonator, AudioOutput::kChannels> sides;
    };
    std::vector<Link> links;
};

}  // namespace

void AudioPassFilters::Add(const Stage& stage) {
    stages.push_back(stage);
    Get<AudioSource>()->SetFilter(std::make_shared<FilterChain>(stages));
}
