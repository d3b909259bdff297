// The mixing itself. One thread calls Render: the device's, or the main one when the clocks are driven by hand.
// The main thread hands over through the fields marked 'told'; what the mixing thread answers is marked 'answer'.
#pragma once

#include "engine/audio/audio_filter.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/detail/queue.h"
#include "engine/audio/detail/reverb.h"
#include "engine/audio/detail/samples.h"
#include "engine/core/object.h"
#include "engine/core/scratch.h"

class AudioClip;

namespace audio {

constexpr int kBlock = AudioOutput::kBlock;
constexpr int kBlockValues = kBlock * AudioOutput::kChannels;
constexpr int kMaster = 0;  // the bus that everything reaches

// A clip that sounds, from its start to its end.
struct Playback {
    std::shared_ptr<const Samples> data;  // set before the start, stays until `over`
    float volume = 1;                     // set before the start

    std::atomic<bool> loop{false};     // told
    std::atomic<bool> stop{false};     // told
    std::atomic<int64_t> seek{-1};     // told: a frame of the clip; -1 once it has been taken
    std::atomic<int64_t> startAt{0};   // told: on the clock of mixed frames
    std::atomic<int64_t> position{0};  // answer: the frame of the clip that comes next
    std::atomic<bool> over{false};     // answer, the last one: the mixer has let go of it

    int64_t Frame() const {  // for the main thread: where it is, or is told to go
        const int64_t wish = seek.load(std::memory_order_acquire);
        return wish >= 0 ? wish : position.load(std::memory_order_acquire);
    }

    Ref<AudioClip> clip;  // the main thread's: until its samples are there
    bool sent = false;    // the main thread's: the mixer has it

    uint64_t cursor = 0;  // the mixing thread's: frames, with 32 bits behind the point
    bool begun = false;
    Playback* next = nullptr;
};

// What all playbacks of a source have in common.
struct Strip {
    std::array<std::atomic<float>, 4> gains{};  // told: left from left and right, right from left and right
    std::atomic<float> pitch{1};                // told
    std::atomic<int> bus{kMaster};              // told
    std::atomic<bool> paused{false};            // told
    std::atomic<bool> heard{true};              // told: false when too many others are more important

    // Open: the filter works. Bypass: the sound goes past it. Shut: nothing is heard, since it would be unfiltered.
    enum class Gate { Open, Bypass, Shut };
    AudioFilter* filter = nullptr;  // changed only while the gate is not open
    std::atomic<Gate> gate{Gate::Open};
    std::atomic<bool> inside{false};  // the mixing thread is at this strip
    void Close(Gate how);             // returns when the filter is not running
    void Open() { gate.store(Gate::Open); }

    std::vector<Playback*> playing = WithRoom<Playback*>(4);  // the main thread's: all that are not over

    std::array<float, 4> reached{};  // the mixing thread's: the gains as they are
    std::array<float, 2> last{};     // what was heard at the end of the last block
    bool mixed = false;              // it is on the mixer's list
    Playback* first = nullptr;
};

// Where the sounds of a mixer group are collected and changed.
struct Bus {
    std::atomic<int> into{kMaster};                       // told: a bus with a smaller number
    std::atomic<float> gain{1};                           // told
    std::atomic<float> cutoff{0}, resonance{0.7071f};     // told: Hz; 0 when open
    std::atomic<float> reverbGain{0}, reverbDecay{1.5f};  // told
    std::atomic<Reverb*> reverb{nullptr};                 // told: made when it is first wanted

    std::array<float, kBlockValues> values{};  // the mixing thread's
    bool used = false;
    float reachedGain = 1, reachedReverb = 0;
    float shapedCutoff = 0, shapedResonance = 0;
    std::array<float, 3> shape{};  // of the low-pass
    std::array<std::array<float, 2>, 2> memory{};
    bool filtered = false;
    int tail = 0;        // blocks for which its effects still sound
    bool taken = false;  // the main thread's
};

class Mixer {
public:
    static Mixer& Get();

    // --- the main thread ---
    bool Start(Strip& strip, Playback& playback);  // false when there is no room just now
    int TakeBus(int into);                         // -1 when there is none left
    void GiveBusBack(int bus);
    Bus& BusAt(int bus) { return buses[static_cast<size_t>(bus)]; }
    int64_t FramesMixed() const { return mixedFrames.load(std::memory_order_acquire); }

    // --- the mixing thread ---
    void Render(float* to, int frames);
    void Pass(int frames);  // for nobody's ears: the clips run on and end, but no sound is made of them

private:
    struct Starting {
        Strip* strip;
        Playback* playback;
    };
    Mixer() = default;
    void MixBlock(bool listened);
    void TakeStarting();
    void MixStrip(Strip& strip, bool listened);
    bool Play(Playback& playback, float pitch, bool heard, bool cut);  // false at its end
    // Adds what comes next to the strip's sound, fading between two volumes. The same answer.
    bool Sound(Playback& playback, uint64_t& cursor, uint64_t step, int begin, float from, float to);
    void Finish(Bus& bus);
    void Filter(Bus& bus);
    void FadeLowPass(Bus& bus, bool on);
    void Limit();

    Queue<Starting, 1024> starting;
    std::atomic<int64_t> mixedFrames{0};
    std::array<Bus, 64> buses;
    std::array<Strip*, 1024> strips{};
    size_t stripCount = 0;
    std::array<float, kBlockValues> scratch{};  // one strip's sound
    Playback* ended = nullptr;                  // in this block
    int ready = 0;                              // frames of the master that nobody has taken yet
    float limiter = 1;
};

}  // namespace audio
