/*
 * Decodes OGG files to interleaved floats with stb_vorbis, piece by piece or whole. Each Read
 * moves the decoder's one position, so two reads must not overlap in time.
 */
#include "engine/audio/detail/samples.h"

#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>
#pragma clang diagnostic pop

namespace audio {

OggFile::OggFile(const std::string& path) {
    int error = 0;
    decoder = stb_vorbis_open_filename(path.c_str(), &error, nullptr);
    if (!decoder) throw std::runtime_error(path + " is no OGG file that can be read");
    const stb_vorbis_info info = stb_vorbis_get_info(decoder);
    channels = info.channels;
    frequency = static_cast<int>(info.sample_rate);
    frames = stb_vorbis_stream_length_in_samples(decoder);
}

OggFile::~OggFile() { stb_vorbis_close(decoder); }

int64_t OggFile::Read(int64_t begin, std::span<float> to) {
    // The seek is skipped when a read carries on where the previous one ended.
    if (begin != next) stb_vorbis_seek(decoder, static_cast<unsigned>(begin));
    next = begin;
    while (!to.empty()) {
        const int read = stb_vorbis_get_samples_float_interleaved(decoder, channels, to.data(),
                                                                  static_cast<int>(std::min<size_t>(to.size(), 1 << 20)));
        // Zero means that no more frames come, so the result can be smaller than what was asked
        // for.
        if (read == 0) break;
        next += read;
        to = to.subspan(static_cast<size_t>(read * channels));
    }
    return next - begin;
}

Samples ReadOgg(const std::string& path) {
    OggFile file(path);
    Samples samples{std::vector<float>(static_cast<size_t>(file.frames * file.channels)), file.channels, file.frequency};
    // Cuts the buffer to what was decoded: 90 stereo frames out of a promised 100 leave 180 of 200
    // floats.
    samples.values.resize(static_cast<size_t>(file.Read(0, samples.values) * file.channels));
    return samples;
}

}  // namespace audio
