// Measured values in order: what was usual, and what few of them exceeded.
#pragma once

#include "engine/core.h"

template <class T>
class Ranked {
public:
    explicit Ranked(List<T> all) : values(std::move(all)) { std::ranges::sort(values); }

    // Each is 0 when nothing was measured.
    T At(int place) const { return values.empty() ? T() : values[Clamp(place, 0, values.Count() - 1)]; }
    T Median() const { return At(values.Count() / 2); }  // of an even number the upper one
    T Above(float share) const { return At(ToInt(share * static_cast<float>(values.Count()))); }  // 0.95: above 95 % of them
    T Least() const { return At(0); }
    T Most() const { return At(values.Count() - 1); }
    int Count() const { return values.Count(); }

private:
    List<T> values;
};
