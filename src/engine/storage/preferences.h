// Small values that outlive the program, by name: settings, and the saved texts of the game.
#pragma once

#include "engine/events/event.h"

class Preferences {
public:
    // What is absent, or of another kind, reads as 0 or as an empty text.
    static int GetInt(std::string_view key, int otherwise = 0);
    static int64_t GetInt64(std::string_view key, int64_t otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});

    static void SetInt(std::string_view key, int value) { SetInt64(key, value); }
    static void SetInt64(std::string_view key, int64_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Stores what has changed since the last time, all of it or nothing. It happens by itself at the end of each frame, on a
    // pause and on quitting.
    static void Flush();
    static bool IsAllStored();
    static bool WereDamaged();  // when the program began: an older copy took their place, or nothing
    // Storing has failed for some seconds; told once, until it has worked again. It goes on being tried.
    static Event<> OnUnwritable;

    // A second file with all that is stored, in the data folder. "copy" is made when the program ends, and takes the place of a
    // store that cannot be read.
    static bool Copy(const std::string& name = "copy");

    // Stores what has changed and forgets what it knows: the next use reads the store again, as a new start would.
    static void Reopen();
};
