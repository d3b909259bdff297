#pragma once

#include "engine/standard.h"

struct stb_vorbis;

namespace audio {

class Pages;

// Frames that lie side by side in memory; none where a long sound is not decoded.
struct Piece {
    const float* values = nullptr;  // of frame `begin`
    int64_t begin = 0, end = 0;
};

// Sound in memory: -1 to 1, the channels side by side.
struct Samples {
    std::vector<float> values;
    int channels = 1;
    int frequency = 48000;
    std::shared_ptr<Pages> pages = {};  // has them instead, for a long sound

    int64_t Frames() const;
    Piece At(int64_t frame) const;  // the piece that holds it
    bool Keep(int64_t frame, bool loop) const;  // see Pages
};

// They throw std::runtime_error for a file that cannot be read or is none of its kind.
Samples ReadWav(const std::string& path);  // whole numbers of 8 to 32 bits, or floating ones
Samples ReadOgg(const std::string& path);
Samples ReadOggInPages(const std::string& path);

// To read one in parts.
class OggFile {
public:
    explicit OggFile(const std::string& path);  // throws as well
    ~OggFile();
    OggFile(const OggFile&) = delete;
    int64_t Read(int64_t begin, std::span<float> to);  // from that frame on; answers how many frames there were

    int channels = 0, frequency = 0;
    int64_t frames = 0;

private:
    stb_vorbis* decoder;
    int64_t next = 0;  // the frame that it decodes without being told
};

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
