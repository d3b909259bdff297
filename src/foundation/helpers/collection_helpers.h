#pragma once

#include "engine/core/list.h"

class ListHelper {
public:
    // Over as many items as there were before the first call.
    template <class T, class F>
    static void DoForAll(List<T>& list, F action) {
        for (size_t i = 0, count = list.size(); i < count; ++i) action(list[i]);
    }
};

class ArrayHelper {
public:
    template <class T>
    static List<T> ResizeArray(List<T> array, int rows) {
        array.resize(static_cast<size_t>(rows));
        return array;
    }
};

// Both throw std::out_of_range when the list is empty.
class ListExtensions {
public:
    // The upper one of the two in the middle when the count is even.
    template <class T>
    static T Median(List<T> list) {
        std::sort(list.begin(), list.end());
        return list[list.size() / 2];
    }
    // The most frequent value; the first of equally frequent ones.
    template <class T>
    static T Mod(const List<T>& list) {
        auto times = [&](const T& item) { return std::count(list.begin(), list.end(), item); };
        auto most = std::max_element(list.begin(), list.end(), [&](const T& a, const T& b) { return times(a) < times(b); });
        return list[static_cast<size_t>(most - list.begin())];
    }
};
