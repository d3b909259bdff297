// Values by name in one file, which any number of programs may use at once, and which holds the last finished Store
// whenever a program ends, however it ends.
#pragma once

#include "engine/standard.h"

struct sqlite3;

class ValueStore {
public:
    using Value = std::variant<int64_t, double, std::string>;

    // Reads everything. A file that is damaged is set aside under another name: the last copy takes its place, or a new one.
    explicit ValueStore(std::string path);
    ~ValueStore();
    ValueStore(const ValueStore&) = delete;

    const Value* Find(std::string_view key) const;
    void Set(std::string_view key, Value value);
    void Delete(std::string_view key);
    void DeleteAll();

    bool WasDamaged() const { return wasDamaged; }  // when it was opened
    bool HasChanges() const { return clear || !changed.empty(); }
    // Writes the changes in one piece. When that fails it says so in the log, and they stay for the next time. A file that was
    // damaged, replaced or removed meanwhile is set aside, and all values go into a new one.
    bool Store();
    // Reads the file again, and writes all anew when somebody has changed it who does not know how: a backup was put back, or
    // its folder is synchronized.
    bool StoreAndVerify();
    // Brings what was stored from the operating system's memory to the disk, so that it outlives a loss of power too.
    void Settle();
    // The same from any thread, beside the program's work.
    static void SettleFile(const std::string& path);
    // A second file with all that is stored, beside the first. "copy" is the one that takes the place of a damaged file.
    bool Copy(const std::string& name);

private:
    void Open();
    void OpenOrBeginAnew();
    void SetAside(const std::string& reason);
    bool TakeCopy();
    bool TryToWrite(bool isOverwritten);
    void WriteAllAnew(const std::string& reason);
    bool IsMoved() const;
    bool IsAsKnown() const;
    void SetValueAside(const std::string& key);
    void Write();

    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::string path;
    sqlite3* file = nullptr;  // none after a loss, until a new one can be made
    std::unordered_map<std::string, Value, Hash, std::equal_to<>> values;
    std::unordered_set<std::string> changed;  // keys, also of values that are gone
    bool clear = false;                       // everything older goes first
    int64_t dataVersion = 0;                  // as the file was opened; another program's changes give it another
    bool wasDamaged = false;
    std::string lastProblem;
};
