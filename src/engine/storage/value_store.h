// Values by name in one file, which any number of programs may use at once, and which holds the last finished Store
// whenever a program ends, however it ends.
#pragma once

#include "engine/standard.h"

struct sqlite3;

class ValueStore {
public:
    using Value = std::variant<int64_t, double, std::string>;

    // Reads everything. A file that is damaged is set aside under another name, and a new one begun.
    explicit ValueStore(std::string path);
    ~ValueStore();
    ValueStore(const ValueStore&) = delete;

    const Value* Find(std::string_view key) const;
    void Set(std::string_view key, Value value);
    void Delete(std::string_view key);
    void DeleteAll();

    bool HasChanges() const { return clear || !changed.empty(); }
    // Writes the changes in one piece. When that fails it says so in the log, and they stay for the next time.
    bool Store();
    // Brings what was stored from the operating system's memory to the disk, so that it outlives a loss of power too.
    void Settle();
    // The same from any thread, beside the program's work.
    static void SettleFile(const std::string& path);

private:
    void Open();
    void SetAside(const std::string& reason);
    void SetValueAside(const std::string& key);
    void Write();

    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::string path;
    sqlite3* file = nullptr;
    std::unordered_map<std::string, Value, Hash, std::equal_to<>> values;
    std::unordered_set<std::string> changed;  // keys, also of values that are gone
    bool clear = false;                       // everything older goes first
    std::string lastProblem;
};
