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
    // The rest of what belongs to the last changes comes within the next frames: whoever ends the program before finds all of it
    // or nothing. Said in each frame, by whoever holds it back; it holds for a few.
    static void WaitForRest();
    // Storing has failed for some seconds; told once, until it has worked again. It goes on being tried.
    static Event<> OnUnwritable;

    // The copy takes the place of a store that is lost. It stays as it was until somebody has understood what is stored and says
    // so; from then on it follows the store.
    static void RenewCopy();
    static bool Copy(const std::string& name);  // another one: preferences.sqlite.<name>
    static void DeleteCopies();                 // all of them
    static bool End();                          // whether all is stored

    // When a text cannot be understood: keeps the store and its last copy as they are.
    static void NoteLoss();
    static std::string GetCopiedText(std::string_view key);  // as the last copy holds it
    static const char* const LossKey;  // is there after a loss, until the player has been told: what to tell him, or a number

    // Ends in order and forgets what it knows: the next use reads the store again, as a new start would.
    static void Reopen();
};
