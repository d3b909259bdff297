/*
 * Recycles strips and playbacks through free lists instead of deleting them. A playback that the
 * mixer has is only told to stop, and comes back in Collect once it is over. A strip given back
 * waits in a list of its own until CollectLeft finds it without playbacks. The lists have no lock,
 * so the calls belong on one thread.
 */
#include "engine/audio/detail/pool.h"

#include "engine/audio/audio_clip.h"

namespace audio {

namespace {
// Never ended, so that the device's thread can use them to the last moment of the program.
template <class T>
struct Shelf {
    std::vector<T*> free;
    T* Take() {
        constexpr int kMadeAtOnce = 32;
        if (free.empty())
            for (int i = 0; i < kMadeAtOnce; ++i) free.push_back(new T);
        T* taken = free.back();
        free.pop_back();
        return taken;
    }
};
auto& strips = *new Shelf<Strip>;
auto& playbacks = *new Shelf<Playback>;
auto& left = *new std::vector<Strip*>;

void Return(Playback* playback) {
    // Gives up the share in the samples, so that an idle playback keeps none in memory.
    playback->data = nullptr;
    playback->clip = nullptr;
    playback->volume = 1;
    playback->loop = playback->stop = playback->over = false;
    playback->seek = -1;
    playback->startAt = playback->position = 0;
    playback->cursor = 0;
    playback->sent = playback->begun = false;
    playbacks.free.push_back(playback);
}
}  // namespace

Strip* Pool::TakeStrip() { return strips.Take(); }

void Pool::GiveBack(Strip* strip) { left.push_back(strip); }

Playback* Pool::Add(Strip& strip) {
    Playback* playback = playbacks.Take();
    strip.playing.push_back(playback);
    return playback;
}

void Pool::Stop(Strip& strip, Playback* playback) {
    if (playback->sent) {
        playback->stop = true;
    } else {
        // The mixer never had this one, so it can be used again at once.
        std::erase(strip.playing, playback);
        Return(playback);
    }
}

void Pool::Collect(Strip& strip) {
    std::erase_if(strip.playing, [](Playback* playback) {
        bool over = playback->over.load(std::memory_order_acquire);
        if (over) Return(playback);
        return over;
    });
}

void Pool::CollectLeft() {
    std::erase_if(left, [](Strip* strip) {
        Collect(*strip);
        if (!strip->playing.empty()) return false;
        strip->filter = nullptr;
        strip->Open();
        strips.free.push_back(strip);
        return true;
    });
}

}  // namespace audio
