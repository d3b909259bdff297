#pragma once

#include "engine/standard.h"

namespace audio {

// Sound in memory: -1 to 1, the channels side by side.
struct Samples {
    std::vector<float> values;
    int channels = 1;
    int frequency = 48000;
    int64_t Frames() const { return static_cast<int64_t>(values.size()) / channels; }
};

// Both throw std::runtime_error for a file that cannot be read or is none of its kind.
Samples ReadWav(const std::string& path);  // whole numbers of 8 to 32 bits, or floating ones
Samples ReadOgg(const std::string& path);
Samples ReadOggHead(const std::string& path, int64_t& frames);  // without the values

// Writes 16-bit stereo while the sound comes in. The file is whole after each call of Add.
class WavWriter {
public:
    WavWriter(const std::string& path, int channels, int frequency);
    ~WavWriter();
    WavWriter(const WavWriter&) = delete;
    void Add(const float* values, size_t count);

private:
    std::FILE* file;
    uint32_t bytes = 0;
};

}  // namespace audio
