// What the player reads, by key and language. Any number of files NAME.texts hold it, each beside what it is about:
//
//     { "kind": "TranslatedTexts", "language": "English", "texts": { "RACE/LAPS": "{[DONE]} of {[ALL]} laps" } }
//
// {[DONE]} is the place of a value.
#pragma once

#include "engine/assets/asset.h"

class TranslatedTexts : public DataAsset {
public:
    std::string language;  // its English name
    OrderedMap<std::string, std::string> texts;
};

class Translations {
public:
    // In English where the language lacks it; empty when there is no such key.
    static std::string Of(std::string_view key);
    static std::string OfName(std::string_view group, const std::string& name);  // the text "GROUP/name"; else the name itself
    static bool Has(std::string_view key);

    static const List<std::string>& Languages();
    // The one that the player chose; before that the device's, where it is there, otherwise English.
    static const std::string& Language();
    static void SetLanguage(const std::string& name);  // and keeps it; throws std::invalid_argument when it is not there

    static Event<> OnLanguageChanged;

    // Letter for letter, by the language's rules. A word that none of its texts has is a name, and keeps the rules of English:
    // Turkish puts a dot on the I of its own words, and none on that of a "Wick".
    static std::u32string InCapitals(std::u32string text);

    using Value = std::pair<std::string_view, std::string_view>;  // of a place, by name
    // Throws std::invalid_argument when a name comes twice. Places without a value stay.
    static std::string Fill(std::string_view text, std::span<const Value> values);
};
