#include "engine/audio/detail/samples.h"

#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>
#pragma clang diagnostic pop

namespace audio {

namespace {

using Decoder = std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)>;

Decoder Open(const std::string& path) {
    int error = 0;
    Decoder decoder(stb_vorbis_open_filename(path.c_str(), &error, nullptr), &stb_vorbis_close);
    if (!decoder) throw std::runtime_error(path + " is no OGG file that can be read");
    return decoder;
}

Samples Head(stb_vorbis* decoder) {
    stb_vorbis_info info = stb_vorbis_get_info(decoder);
    Samples samples;
    samples.channels = info.channels;
    samples.frequency = static_cast<int>(info.sample_rate);
    return samples;
}

}  // namespace

Samples ReadOggHead(const std::string& path, int64_t& frames) {
    Decoder decoder = Open(path);
    frames = stb_vorbis_stream_length_in_samples(decoder.get());
    return Head(decoder.get());
}

Samples ReadOgg(const std::string& path) {
    Decoder decoder = Open(path);
    Samples samples = Head(decoder.get());
    const auto channels = static_cast<size_t>(samples.channels);
    samples.values.resize(stb_vorbis_stream_length_in_samples(decoder.get()) * channels);
    size_t done = 0;
    while (done < samples.values.size()) {
        int frames =
            stb_vorbis_get_samples_float_interleaved(decoder.get(), samples.channels, samples.values.data() + done,
                                                     static_cast<int>(std::min<size_t>(samples.values.size() - done, 1 << 20)));
        if (frames == 0) break;
        done += static_cast<size_t>(frames) * channels;
    }
    samples.values.resize(done);
    return samples;
}

}  // namespace audio
