#pragma once

#include "engine/standard.h"

// A map that keeps the order in which its keys joined. Made for some dozens of entries; it stays fast with thousands,
// since a hash index joins when it grows.
template <class K, class V>
class OrderedMap {
public:
    using Entry = std::pair<K, V>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> list) {
        for (const Entry& entry : list) (*this)[entry.first] = entry.second;
    }

    V* Find(const K& key) {
        int at = PlaceOf(key);
        return at < 0 ? nullptr : &entries[static_cast<size_t>(at)].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const K& key) const { return PlaceOf(key) >= 0; }

    // The value of the key, made now when there was none.
    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        entries.emplace_back(key, V());
        if (!index.empty()) index.emplace(key, entries.size() - 1);
        else if (entries.size() > 16) Reindex();
        return entries.back().second;
    }
    // The value of a key that must be there.
    V& At(const K& key) {
        if (V* value = Find(key)) return *value;
        throw std::out_of_range("a map has no such key");
    }
    const V& At(const K& key) const { return const_cast<OrderedMap*>(this)->At(key); }

    bool Remove(const K& key) {
        int at = PlaceOf(key);
        if (at < 0) return false;
        entries.erase(entries.begin() + at);
        index.clear();
        if (entries.size() > 16) Reindex();
        return true;
    }
    void Clear() { entries.clear(), index.clear(); }

    int Count() const { return static_cast<int>(entries.size()); }
    bool Empty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    bool operator==(const OrderedMap& other) const { return entries == other.entries; }

private:
    int PlaceOf(const K& key) const {
        if (!index.empty()) {
            auto found = index.find(key);
            return found == index.end() ? -1 : static_cast<int>(found->second);
        }
        for (size_t i = 0; i < entries.size(); ++i)
            if (entries[i].first == key) return static_cast<int>(i);
        return -1;
    }
    void Reindex() {
        for (size_t i = 0; i < entries.size(); ++i) index.emplace(entries[i].first, i);
    }

    std::vector<Entry> entries;
    std::unordered_map<K, size_t> index;  // empty while a search through the entries is quicker
};
