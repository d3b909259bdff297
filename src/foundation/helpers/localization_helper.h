// The player's texts, by key.
//
//     LocalizationHelper::GetTranslation("RACE/LAPS", {{"DONE", "2"}, {"ALL", "3"}})
//
// A key without a text gives an empty one. It throws std::invalid_argument when two values have the same name.
#pragma once

#include "engine/core/list.h"

class LocalizationHelper {
public:
    using Parameter = std::pair<std::string_view, std::string_view>;
    static std::string GetTranslation(std::string_view key);
    static std::string GetTranslation(std::string_view key, std::initializer_list<Parameter> parameters);
    static std::string GetTranslation(std::string_view key, const List<std::pair<std::string, std::string>>& parameters);
    static bool ExistKey(std::string_view key);

    static int LanguagesCount();
    static const std::string& GetLanguageAt(int index);
    static void ChangeLanguage(const std::string& name);
};

// A value for a text that is translated already. Where the value is a key itself, its translation is put in.
struct StringParameter {
    std::string name, value;
    static std::string ReplaceByStringParameters(std::string_view text, const List<StringParameter>& parameters);
};
