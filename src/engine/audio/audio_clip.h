#pragma once

#include "engine/assets/asset.h"
#include "engine/routines/task.h"

namespace audio {
struct Samples;
}

// A sound: a file of kind WAV or OGG, or made from samples.
class AudioClip : public DataAsset {
public:
    // Samples from -1 to 1, those of the channels side by side.
    static Ref<AudioClip> Make(std::string name, std::vector<float> samples, int channels, int frequency);

    int64_t Frames() const { return frames; }  // samples of each channel
    int Channels() const { return channels; }
    int Frequency() const { return frequency; }  // frames a second
    double Seconds() const { return frequency > 0 ? static_cast<double>(frames) / frequency : 0; }

    // A WAV file brings its samples with it. Those of an OGG file are decoded in the background when they are first
    // wanted; a source that is told to play before waits for them. A long one is decoded while it plays.
    void LoadData();
    void UnloadData();  // what sounds goes on to its end; only for clips that have a file
    bool IsDataLoaded() const { return static_cast<bool>(data); }
    bool IsDataLoading() const { return loading; }
    int64_t BytesInMemory() const;

private:
    friend class AudioSource;
    static Ref<Object> FromFile(const std::string& path);
    static const Assets::Registration wav, ogg;
    Task<> Decode();
    void Take(std::shared_ptr<const audio::Samples> next);

    std::string path;
    int64_t frames = 0;
    int channels = 0, frequency = 0;
    bool loading = false;
    std::shared_ptr<const audio::Samples> data;
};
