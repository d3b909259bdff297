#include <fstream>

#include "engine/app/program.h"
#include "engine/audio/detail/samples.h"

namespace audio {

namespace {

template <class T>
T Number(const char* at) {
    T value;
    std::memcpy(&value, at, sizeof(T));
    return value;
}

std::string ReadWhole(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(file), {});
    if (!file) throw std::runtime_error(path + " cannot be read");
    return bytes;
}

constexpr int kWhole = 1, kFloating = 3, kExtended = 0xFFFE;

float ValueAt(const char* at, int kind, int bits) {
    if (kind == kFloating) return bits == 64 ? static_cast<float>(Number<double>(at)) : Number<float>(at);
    switch (bits) {
        case 8: return static_cast<float>(Number<uint8_t>(at) - 128) / 128;
        case 16: return static_cast<float>(Number<int16_t>(at)) / 32768;
        case 24:
            return static_cast<float>(
                       static_cast<int32_t>(Number<uint16_t>(at) << 8 | static_cast<uint32_t>(Number<uint8_t>(at + 2)) << 24)) /
                   2147483648.f;
        default: return static_cast<float>(Number<int32_t>(at)) / 2147483648.f;
    }
}

}  // namespace

Samples ReadWav(const std::string& path) {
    const std::string bytes = ReadWhole(path);
    auto fail = [&](const char* what) { throw std::runtime_error(path + ' ' + what); };
    if (bytes.size() < 12 || bytes.compare(0, 4, "RIFF") != 0 || bytes.compare(8, 4, "WAVE") != 0) fail("is no WAV file");

    Samples samples;
    int kind = 0, bits = 0;
    for (size_t at = 12; at + 8 <= bytes.size();) {
        std::string_view name(bytes.data() + at, 4);
        size_t size = std::min<size_t>(Number<uint32_t>(bytes.data() + at + 4), bytes.size() - at - 8);
        const char* body = bytes.data() + at + 8;
        if (name == "fmt ") {
            if (size < 16) fail("has a damaged head");
            kind = Number<uint16_t>(body);
            if (kind == kExtended && size >= 26) kind = Number<uint16_t>(body + 24);
            samples.channels = Number<uint16_t>(body + 2);
            samples.frequency = static_cast<int>(Number<uint32_t>(body + 4));
            bits = Number<uint16_t>(body + 14);
            bool known = kind == kWhole ? bits == 8 || bits == 16 || bits == 24 || bits == 32
                                        : kind == kFloating && (bits == 32 || bits == 64);
            if (!known) fail("has samples of an unknown kind");
            if (samples.channels < 1 || samples.channels > 8 || samples.frequency < 1 || samples.frequency > 384'000)
                fail("has a damaged head");
        } else if (name == "data") {
            if (bits == 0) fail("has no head before its samples");
            size_t width = static_cast<size_t>(bits) / 8, frame = width * static_cast<size_t>(samples.channels);
            samples.values.resize(size / frame * static_cast<size_t>(samples.channels));
            for (size_t i = 0; i < samples.values.size(); ++i) samples.values[i] = ValueAt(body + i * width, kind, bits);
            return samples;
        }
        at += 8 + size + size % 2;
    }
    fail("has no samples");
    return samples;
}

WavWriter::WavWriter(const std::string& path, int channels, int frequency) : file(std::fopen(path.c_str(), "wb")) {
    if (!file) throw std::runtime_error(path + " cannot be written");
    auto put = [&](auto value) { std::fwrite(&value, sizeof(value), 1, file); };
    auto text = [&](const char* four) { std::fwrite(four, 4, 1, file); };
    text("RIFF"), put(uint32_t(36)), text("WAVE");
    text("fmt "), put(uint32_t(16)), put(uint16_t(kWhole)), put(static_cast<uint16_t>(channels)),
        put(static_cast<uint32_t>(frequency));
    put(static_cast<uint32_t>(frequency * channels * 2)), put(static_cast<uint16_t>(channels * 2)), put(uint16_t(16));
    text("data"), put(uint32_t(0));
    if (std::fflush(file) != 0) {
        std::fclose(file);
        throw std::runtime_error(path + " cannot be written");
    }
}

WavWriter::~WavWriter() { std::fclose(file); }

void WavWriter::Add(const float* values, size_t count) {
    std::array<int16_t, 1024> whole;
    for (size_t done = 0; done < count;) {
        size_t now = std::min(whole.size(), count - done);
        for (size_t i = 0; i < now; ++i)
            whole[i] = static_cast<int16_t>(std::lrint(std::clamp(values[done + i], -1.f, 1.f) * 32767));
        std::fwrite(whole.data(), sizeof(int16_t), now, file);
        done += now;
    }
    bytes += static_cast<uint32_t>(count * sizeof(int16_t));
    const uint32_t all = bytes + 36;
    std::fseek(file, 4, SEEK_SET), std::fwrite(&all, 4, 1, file);
    std::fseek(file, 40, SEEK_SET), std::fwrite(&bytes, 4, 1, file);
    std::fseek(file, 0, SEEK_END);
    if (std::fflush(file) != 0 || std::ferror(file)) throw StartError("the sound cannot be written: " + std::string(std::strerror(errno)));
}

}  // namespace audio
