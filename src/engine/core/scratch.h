#pragma once

#include "engine/standard.h"

// A vector for the length of one call on the main thread. It gets the room that an earlier one has left, so what runs in every
// frame does not allocate.
template <class T>
class Scratch : public std::vector<T> {
public:
    Scratch() {
        if (Spare().empty()) return;
        this->swap(Spare().back());
        Spare().pop_back();
    }
    template <std::ranges::range Range>
    explicit Scratch(const Range& copied) : Scratch() {
        this->assign(copied.begin(), copied.end());
    }
    // Empties `taken`, which has room again.
    explicit Scratch(std::vector<T>&& taken) : Scratch() { this->swap(taken); }
    Scratch(const Scratch&) = delete;
    ~Scratch() {
        this->clear();
        Spare().push_back(std::move(*this));
    }

private:
    static std::vector<std::vector<T>>& Spare() {
        static auto& spare = *new std::vector<std::vector<T>>;
        return spare;
    }
};

// An empty vector that has room from the start: so it allocates at loading, and not in the midst of a race.
template <class T>
std::vector<T> WithRoom(size_t count) {
    std::vector<T> empty;
    empty.reserve(count);
    return empty;
}
