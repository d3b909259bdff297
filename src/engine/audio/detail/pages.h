// The samples of a long sound, decoded while it plays: what comes next, what has just been heard, and the beginning.
#pragma once

#include "engine/audio/detail/samples.h"
#include "engine/routines/task.h"

namespace audio {

class Pages : public std::enable_shared_from_this<Pages> {
public:
    static constexpr int kPage = 1 << 16;  // frames: more than a second
    static constexpr int kAhead = 8;       // pages, in case the main thread stands still for a while

    explicit Pages(const std::string& path);  // throws std::runtime_error; the beginning is there at once

    int64_t Frames() const { return file.frames; }
    int Channels() const { return file.channels; }
    int Frequency() const { return file.frequency; }

    // --- the mixing thread ---
    Piece At(int64_t frame) const;

    // --- the main thread ---
    // Called in each frame for each playback there. False while the samples at that place are on their way.
    bool Keep(int64_t frame, bool loop);
    int64_t Bytes() const;  // of what is decoded

private:
    struct Page {
        std::atomic<const float*> read{nullptr};  // what the mixing thread sees
        std::vector<float> values;
        int64_t keptAt = 0;  // on the clock of mixed frames
    };
    int64_t Begin(size_t page) const { return static_cast<int64_t>(page) * kPage; }
    int64_t End(size_t page) const { return std::min(Begin(page + 1), file.frames); }
    std::vector<float> Decode(size_t page);
    void Put(size_t page, std::vector<float> values);
    Task<> Fetch(size_t page);
    void Forget(int64_t now);

    OggFile file;  // one worker at a time reads it
    std::vector<Page> pages;
    bool fetching = false;
};

}  // namespace audio
