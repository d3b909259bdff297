#include "engine/audio/audio_clip.h"

#include "engine/audio/detail/pages.h"
#include "engine/objects/life.h"
#include "engine/routines/jobs.h"

DESCRIBE(AudioClip) {}

const Assets::Registration AudioClip::wav(".wav", typeid(AudioClip), &AudioClip::FromFile);
const Assets::Registration AudioClip::ogg(".ogg", typeid(AudioClip), &AudioClip::FromFile);

Ref<AudioClip> AudioClip::Make(std::string name, std::vector<float> samples, int channels, int frequency) {
    if (channels < 1 || frequency < 1) throw std::invalid_argument("a sound needs a channel and a frequency");
    Ref<AudioClip> clip = New<AudioClip>();
    clip->name = std::move(name);
    clip->Take(std::make_shared<audio::Samples>(audio::Samples{std::move(samples), channels, frequency}));
    return clip;
}

Ref<Object> AudioClip::FromFile(const std::string& path) {
    Ref<AudioClip> clip = New<AudioClip>();
    size_t begin = path.rfind('/') + 1;
    clip->name = path.substr(begin, path.rfind('.') - begin);
    clip->path = path;
    try {
        if (path.ends_with(".wav")) {
            clip->Take(std::make_shared<audio::Samples>(audio::ReadWav(path)));
        } else {
            const audio::OggFile head(path);
            clip->frames = head.frames;
            clip->channels = head.channels;
            clip->frequency = head.frequency;
        }
    } catch (const std::runtime_error& error) {
        throw ContentError(error.what());
    }
    return clip;
}

void AudioClip::Take(std::shared_ptr<const audio::Samples> next) {
    data = std::move(next);
    frames = data->Frames();
    channels = data->channels;
    frequency = data->frequency;
}

void AudioClip::LoadData() {
    if (data || loading || path.empty()) return;
    loading = true;
    Decode();
}

Task<> AudioClip::Decode() {
    constexpr double kLong = 20;
    const auto reader = path.ends_with(".wav") ? &audio::ReadWav : Seconds() > kLong ? &audio::ReadOggInPages : &audio::ReadOgg;
    auto read = [reader, from = path] { return std::make_shared<audio::Samples>(reader(from)); };
    try {
        std::shared_ptr<audio::Samples> decoded = co_await InBackground(read);
        if (loading) Take(std::move(decoded));
    } catch (...) {
        loading = false;
        throw;
    }
    loading = false;
}

void AudioClip::UnloadData() {
    if (path.empty()) return;
    loading = false;
    data = nullptr;
}

int64_t AudioClip::BytesInMemory() const {
    if (!data) return 0;
    return data->pages ? data->pages->Bytes() : static_cast<int64_t>(data->values.size() * sizeof(float));
}
