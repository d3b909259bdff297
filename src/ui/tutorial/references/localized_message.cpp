/*
 * Builds a text for the player from a translation key and named values. Each value's reference is
 * resolved during the call, so repeated calls can give different texts.
 */
#include "ui/tutorial/references/localized_message.h"

#include "foundation/helpers/localization_helper.h"

DESCRIBE(TutorialLocalizedMessage::Parameter) {
    FIELD(Key);
    FIELD(Value);
}
DESCRIBE(TutorialLocalizedMessage) {
    FIELD(key);
    FIELD(localizationParams);
}

std::string TutorialLocalizedMessage::Localized() const {
    List<std::pair<std::string, std::string>> values;
    for (const Parameter& parameter : localizationParams) values.emplace_back(parameter.Key, parameter.Value.GetObject());
    return LocalizationHelper::GetTranslation(key, values);
}
