#pragma once

#include "engine/standard.h"

namespace audio {

// Hands values from one thread to one other without a lock. N is a power of two.
template <class T, size_t N>
class Queue {
public:
    bool Push(const T& value) {  // false when it is full
        size_t at = written.load(std::memory_order_relaxed);
        if (at - read.load(std::memory_order_acquire) == N) return false;
        items[at % N] = value;
        written.store(at + 1, std::memory_order_release);
        return true;
    }
    bool Pop(T& value) {  // false when it is empty
        size_t at = read.load(std::memory_order_relaxed);
        if (at == written.load(std::memory_order_acquire)) return false;
        value = items[at % N];
        read.store(at + 1, std::memory_order_release);
        return true;
    }

private:
    std::array<T, N> items{};
    alignas(64) std::atomic<size_t> written{0};
    alignas(64) std::atomic<size_t> read{0};
};

}  // namespace audio
