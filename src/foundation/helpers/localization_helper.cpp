/*
 * Passes questions about texts and languages on to the engine's translations, and fills named
 * parameters into texts.
 */
#include "foundation/helpers/localization_helper.h"

#include "engine/text/translations.h"

std::string LocalizationHelper::GetTranslation(std::string_view key) { return Translations::Of(key); }

std::string LocalizationHelper::GetTranslation(std::string_view key, std::initializer_list<Parameter> parameters) {
    return Translations::Fill(Translations::Of(key), parameters);
}

std::string LocalizationHelper::GetTranslation(std::string_view key,
                                               const List<std::pair<std::string, std::string>>& parameters) {
    return Translations::Fill(Translations::Of(key), std::vector<Parameter>(parameters.begin(), parameters.end()));
}

bool LocalizationHelper::ExistKey(std::string_view key) { return Translations::Has(key); }
int LocalizationHelper::LanguagesCount() { return Translations::Languages().Count(); }
// The index runs from 0 to LanguagesCount() - 1; a negative one would become a huge number in the
// cast.
const std::string& LocalizationHelper::GetLanguageAt(int index) { return Translations::Languages()[static_cast<size_t>(index)]; }
void LocalizationHelper::ChangeLanguage(const std::string& name) { Translations::SetLanguage(name); }

// The text itself is not looked up as a key. A parameter's value that is a key is shown
// translated, and another one stands as it is.
std::string StringParameter::ReplaceByStringParameters(std::string_view text, const List<StringParameter>& parameters) {
    std::vector<std::string> shown;
    for (const StringParameter& parameter : parameters)
        shown.push_back(Translations::Has(parameter.value) ? Translations::Of(parameter.value) : parameter.value);
    // Made only after shown is complete: growing that vector can move its strings, and a value
    // that refers to one would be left behind.
    std::vector<Translations::Value> values;
    for (size_t i = 0; i < shown.size(); ++i) values.emplace_back(parameters[i].name, shown[i]);
    return Translations::Fill(text, values);
}
