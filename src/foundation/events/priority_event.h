#pragma once

#include "engine/standard.h"

// Items under priorities. The lowest number comes first; among equals the one that joined last.
template <class T>
class PriorityQueue {
public:
    struct QueueData {
        int Priority;
        T value;
    };

    void Enqueue(T item, int priority) {
        storage[priority].push_front(std::move(item));
        ++size;
    }
    T Dequeue() {
        auto& items = First("dequeing")->second;
        T item = std::move(items.front());
        items.pop_front();
        --size;
        return item;
    }
    QueueData Peek() {
        auto first = First("peeking");
        return {first->first, first->second.front()};
    }
    // Takes out the first equal item in the order of delivery, and tells whether there was one.
    bool Remove(const T& item) {
        First("dequeing");
        return TryRemove(item);
    }
    bool TryRemove(const T& item) {
        for (auto& [priority, items] : storage) {
            auto found = std::find(items.begin(), items.end(), item);
            if (found == items.end()) continue;
            items.erase(found);
            --size;
            return true;
        }
        return false;
    }
    bool IsEmpty() const { return size == 0; }

    std::vector<T> GetAllValues() const {
        std::vector<T> all;
        for (const auto& [priority, items] : storage) all.insert(all.end(), items.begin(), items.end());
        return all;
    }
    // The first item of each priority.
    std::vector<QueueData> GetTopValues() const {
        std::vector<QueueData> top;
        for (const auto& [priority, items] : storage)
            if (!items.empty()) top.push_back({priority, items.front()});
        return top;
    }

private:
    auto First(const char* before) {
        for (auto at = storage.begin(); at != storage.end(); ++at)
            if (!at->second.empty()) return at;
        throw std::logic_error(std::string("Please check that priorityQueue is not empty before ") + before);
    }

    std::map<int, std::deque<T>> storage;
    int size = 0;
};

// Listeners that are called by priority. Who owns the event calls a copy of GetValues, in its order.
template <class T>
class PriorityEvent {
public:
    void Register(T listener, int priority) { queue.Enqueue(std::move(listener), priority); }
    void Remove(const T& listener) { queue.Remove(listener); }
    std::vector<T> GetValues() const { return queue.GetAllValues(); }

private:
    PriorityQueue<T> queue;
};
