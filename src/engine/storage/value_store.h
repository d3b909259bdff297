// Values by name in one file, which any number of programs may use at once, and which holds the last finished Store
// whenever a program ends, however it ends. Beside it, under its name and one more, stand whole files of the same kind:
//
//     .copy     the last copy. It takes the place of a store that is missing or damaged
//     .kept     the copy from before the last loss
//     .damaged  what the store was when something could not be read, or when it was replaced while the program ran
#pragma once

#include "engine/standard.h"

struct sqlite3;

class ValueStore {
public:
    using Value = std::variant<int64_t, double, std::string>;
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Values = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

    // Reads everything. What is missing or damaged comes from the last copy.
    explicit ValueStore(std::string path);
    ~ValueStore();
    ValueStore(const ValueStore&) = delete;

    const Value* Find(std::string_view key) const;
    void Set(std::string_view key, Value value);
    void Delete(std::string_view key);
    void DeleteAll();

    // Stands among the values when some were lost, until whoever has told the player deletes it.
    static constexpr const char* kLoss = "loss";

    bool HasChanges() const { return clear || !changed.empty(); }
    // Writes the changes in one piece. When that fails it says so in the log, and they stay for the next time. A file that was
    // damaged, replaced or removed meanwhile is set aside, and all values go into a new one.
    bool Store();
    // Reads the file again, and writes all anew when somebody has changed it who does not know how: a backup was put back, or
    // its folder is synchronized.
    bool StoreAndVerify();
    // Brings what was stored from the operating system's memory to the disk, so that it outlives a loss of power too. From any
    // thread, beside the program's work.
    static void Settle(const std::string& path);

    // All values go into a second file, which replaces the last one of that name.
    bool Copy(const std::string& name = "copy") const;
    void CopyInBackground() const;
    // When a value turns out to be lost: keeps the store and its last copy as they are, for the next one may lack it too.
    void NoteLoss();
    const Value* FindInCopy(std::string_view key);
    void DeleteCopies();  // all files beside the store

private:
    void OpenOrBeginAnew();
    void Open();
    void WriteAllAnew(const std::string& reason);
    void TakeNewFile();
    const Values& LastCopy();
    bool TryToWrite(bool isOverwritten);
    void Write();
    bool IsMoved() const;
    bool IsAsKnown() const;

    std::string path;
    std::shared_ptr<sqlite3> file;  // none after a loss, until a new one can be made
    Values values;
    std::optional<Values> lastCopy;           // once something was lost
    std::unordered_set<std::string> changed;  // keys, also of values that are gone
    bool clear = false;                       // everything older goes first
    int64_t dataVersion = 0;                  // as the file was opened; another program's changes give it another
    std::string lastProblem;
};
