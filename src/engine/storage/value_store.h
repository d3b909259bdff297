// Values by name in one file. Each save writes a whole new file and gives it the name of the last one in a single step: so the
// last finished save is there whenever the program ends, however it ends. Beside it stand, under its name and one more:
//
//     .copy     the same, a second later, and safe on the disk. It takes the place of a store that is missing or damaged
//     .running  from the start of a program to its end: how often the store was saved. Who finds it at his start knows that the
//               last program was killed; a store with fewer saves was put there behind its back, and the copy is better
//     .kept     the newest copy from before the whole store was lost, or an older one was put in its place
//     .damaged  what the store was when something could not be read, or when it was replaced while the program ran
//     .whole    the last copy from before something could not be read
#pragma once

#include <filesystem>

#include "engine/standard.h"

class ValueStore {
public:
    using Value = std::variant<int64_t, double, std::string>;
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Values = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

    explicit ValueStore(std::string path);
    ~ValueStore();
    ValueStore(const ValueStore&) = delete;

    const Value* Find(std::string_view key) const;
    void Set(std::string_view key, Value value);
    void Delete(std::string_view key);
    void DeleteAll();

    // Stands among the values when some were lost, until whoever has told the player deletes it.
    static constexpr const char* kLoss = "loss";

    bool HasChanges() const { return hasChanges; }
    bool IsAsWritten() const;  // false when somebody has replaced or removed the file
    // Also when nothing has changed but the file, which somebody has replaced or removed. When it fails it says so in the log, and
    // the changes stay for the next time. It waits for no disk: whoever ends in order, or a second later, settles.
    bool Store();

    // Brings the store from the operating system's memory to the disk, so that it outlives a loss of power too, and renews the
    // copy when that is wanted.
    void Settle(bool isCopied = true) const;
    void SettleInBackground(bool isCopied) const;
    bool Copy(const std::string& name) const;  // another one

    // When a value turns out to be lost: keeps the store and its last copy as they are, for the next one may lack it too.
    void NoteLoss();
    const Value* FindInCopy(std::string_view key) const;  // the last one of the program before
    void DeleteCopies();                                  // all files beside the store

private:
    void Read();
    void Write();
    void KeepCopy() const;  // unless what was kept before is newer, as when an older store is put there twice

    std::string path;
    Values values, lastCopy;
    bool hasChanges = false;
    int64_t saves = 0;                         // ever; they tell which of two files is older
    int64_t savesOfKept = -1;                  // -1: nothing is kept
    std::filesystem::file_time_type written;  // when the file was: another time is another file
    std::string lastProblem;
};
