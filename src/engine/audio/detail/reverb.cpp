/*
 * Adds an echo to interleaved stereo in place, from eight delay lines that feed one another. The
 * lines, their damping and their positions last between calls, so a tail carries on from block to
 * block until Clear.
 */
#include "engine/audio/detail/reverb.h"

#include "engine/audio/audio_output.h"

namespace audio {

void Reverb::Add(float* values, int frames, float fromGain, float toGain, float decaySeconds) {
    std::array<float, 8> feedback;
    for (size_t i = 0; i < 8; ++i) {
        float passes = std::max(decaySeconds, 0.05f) * AudioOutput::kSampleRate / static_cast<float>(kLengths[i]);
        // Chosen so that a thousandth of the level is left after decaySeconds: with ten passes,
        // each keeps about half.
        feedback[i] = std::pow(0.001f, 1 / passes);
    }
    constexpr float kDamping = 0.35f;  // a room swallows the high tones first
    constexpr float kQuiet = 1e-20f;   // keeps a dying echo away from the slowest numbers of the processor
    float gain = fromGain, step = (toGain - fromGain) / static_cast<float>(frames);
    for (int frame = 0; frame < frames; ++frame) {
        float* value = values + frame * 2;
        std::array<float, 8> heard;
        float sum = 0;
        for (size_t i = 0; i < 8; ++i) {
            damped[i] += (lines[i][static_cast<size_t>(at[i])] - damped[i]) * (1 - kDamping);
            heard[i] = damped[i] * feedback[i];
            sum += heard[i];
        }
        float left = 0, right = 0;
        for (size_t i = 0; i < 8; ++i) {
            (i % 2 ? right : left) += heard[i];
            // Taking a quarter of the sum, 2/8, from each line spreads the echo over all eight
            // without adding energy.
            lines[i][static_cast<size_t>(at[i])] = value[i % 2] * 0.35f + heard[i] - sum * 0.25f + kQuiet;
            if (++at[i] == kLengths[i]) at[i] = 0;
        }
        gain += step;
        value[0] += left * gain;
        value[1] += right * gain;
    }
}

void Reverb::Clear() { *this = Reverb(); }

}  // namespace audio
