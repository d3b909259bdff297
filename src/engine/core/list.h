#pragma once

#include "engine/standard.h"

[[noreturn]] void ThrowOutOfRange(size_t index, size_t size);

// A vector whose index is always checked: an index outside throws std::out_of_range.
template <class T>
class List : public std::vector<T> {
public:
    using std::vector<T>::vector;
    List(std::vector<T> items) : std::vector<T>(std::move(items)) {}

    decltype(auto) operator[](size_t index) {
        if (index >= this->size()) [[unlikely]] ThrowOutOfRange(index, this->size());
        return std::vector<T>::operator[](index);
    }
    decltype(auto) operator[](size_t index) const {
        if (index >= this->size()) [[unlikely]] ThrowOutOfRange(index, this->size());
        return std::vector<T>::operator[](index);
    }

    int Count() const { return static_cast<int>(this->size()); }
    template <class U>
    bool Contains(const U& item) const { return std::find(this->begin(), this->end(), item) != this->end(); }
    // Where the first equal item stands; -1 for nowhere.
    template <class U>
    int IndexOf(const U& item) const {
        auto at = std::find(this->begin(), this->end(), item);
        return at == this->end() ? -1 : static_cast<int>(at - this->begin());
    }
    // Removes the first equal item and tells whether there was one.
    template <class U>
    bool Remove(const U& item) {
        auto at = std::find(this->begin(), this->end(), item);
        if (at == this->end()) return false;
        this->erase(at);
        return true;
    }
    void RemoveAt(size_t index) {
        if (index >= this->size()) ThrowOutOfRange(index, this->size());
        this->erase(this->begin() + static_cast<ptrdiff_t>(index));
    }
};
