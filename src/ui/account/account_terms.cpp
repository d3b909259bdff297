/*
 * Chooses and translates the texts of the account dialogs. Both overloads of Term return finished
 * text, while PlatformTerm and RejectionTerm only pick a key that the caller still has to
 * translate.
 */
#include "ui/account/account_terms.h"

#include "account/skarvolt_account.h"
#include "engine/text/format.h"
#include "engine/text/translations.h"
#include "foundation/helpers/localization_helper.h"

std::string AccountTerms::Term(const std::string& key) { return LocalizationHelper::GetTranslation(key); }

std::string AccountTerms::Term(const std::string& key, int64_t unixMs) {
    return LocalizationHelper::GetTranslation(key, {{"DATE", FormatDate(unixMs)}});
}

std::string AccountTerms::FormatDate(int64_t unixMs) {
    // The moment becomes local time first, so one value can fall on different days on two devices.
    // The culture follows the game's language, not the device.
    return ToText(DateTime::FromUnixMilliseconds(unixMs).ToLocal(), "D", Culture::Named(Translations::Language()));
}

std::string AccountTerms::PlatformTerm(const std::string& key) {
    // With Game Center, "X" becomes "X GAME CENTER" if that key exists; otherwise the plain key
    // stands.
    const std::string own = key + " GAME CENTER";
    return Quenbrel::Backend::SkarvoltAccount::PlatformProvider() == "apple_game_center" && LocalizationHelper::ExistKey(own)
               ? own
               : key;
}

std::string AccountTerms::RejectionTerm(const std::string& reason) {
    static constexpr std::pair<const char*, const char*> kTerms[] = {{"too_short", "ACCOUNT/NAME TOO SHORT"},
                                                                     {"too_long", "ACCOUNT/NAME TOO LONG"},
                                                                     {"invalid_characters", "ACCOUNT/NAME INVALID CHARACTERS"},
                                                                     {"profane", "ACCOUNT/NAME PROFANE"},
                                                                     {"reserved", "ACCOUNT/NAME RESERVED"}};
    for (const auto& [known, term] : kTerms)
        if (reason == known) return term;
    // A reason missing from the table, an empty one included, still gets a message.
    return "ACCOUNT/NAME INVALID FORMAT";
}
