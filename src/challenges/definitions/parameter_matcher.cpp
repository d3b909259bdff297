/*
 * Reads the text parameters of a definition as filters or numbers, and checks them for validators.
 * The reading methods return a plain answer without an error, while the validating ones explain
 * what is wrong in a result. The checks build on the readers, so a number accepted in validation
 * is one that can be read later.
 */
#include "challenges/definitions/parameter_matcher.h"

#include "engine/text/format.h"
#include "engine/text/parse.h"

bool ChallengeParameterMatcher::Matches(const ChallengeDefinition& definition, const std::string& key,
                                        std::string_view actualValue) {
    const std::string* wanted = definition.TryGetParameter(key);
    // The comparison is exact, including case and spaces: a wanted "Sport" does not match "sport".
    return !wanted || *wanted == actualValue;
}

std::optional<double> ChallengeParameterMatcher::TryGetPositiveNumber(const ChallengeDefinition& definition,
                                                                      const std::string& key) {
    const std::string* text = definition.TryGetParameter(key);
    // The invariant culture makes "1.5" read the same whatever the user's language. Group marks
    // are refused, so "1,500" is not taken as a number.
    const std::optional<double> number = text ? ParseNumber(*text, Culture::Invariant(), GroupMarks::Refused) : std::nullopt;
    // Missing, unreadable, zero and negative values look the same to the caller.
    return number && IsPositiveAmount(*number) ? number : std::nullopt;
}

ChallengeValidationResult ChallengeParameterMatcher::ValidatePositiveNumber(const ChallengeDefinition& definition,
                                                                            const std::string& key, bool required) {
    ChallengeValidationResult result;
    // Presence is tested first, because the reader's empty answer can't tell a missing parameter
    // from a bad one. A bad value is an error even when the parameter is optional.
    if (definition.TryGetParameter(key))
        result.Require(TryGetPositiveNumber(definition, key).has_value(),
                       Format("Parameter '{0}' of challenge '{1}' must be a positive invariant number.", key, definition.Id));
    else result.Require(!required, Format("Parameter '{0}' is required by challenge '{1}'.", key, definition.Id));
    return result;
}

ChallengeValidationResult ChallengeParameterMatcher::ValidateAllowedParameters(const ChallengeDefinition& definition,
                                                                               ChallengeWords allowedKeys) {
    ChallengeValidationResult result;
    for (const auto& [key, value] : definition.Parameters) {
        // A supported key must have a value that isn't blank. For an unsupported key only the key
        // is reported and its value is not looked at.
        if (IsOneOf(key, allowedKeys)) result.Require(!IsBlank(value), Format("Parameter '{0}' cannot be empty.", key));
        else result.Errors.push_back(Format("Parameter '{0}' is not supported by challenge type '{1}'.", key, definition.TypeId));
    }
    return result;
}

ChallengeValidationResult ChallengeParameterMatcher::ValidateRequiredChoice(const ChallengeDefinition& definition,
                                                                            const char* key, ChallengeWords choices,
                                                                            ChallengeWords otherKeys) {
    std::vector<const char*> allowedKeys(otherKeys.begin(), otherKeys.end());
    // The chosen key has to be among the allowed ones, or the check below would refuse the very
    // parameter that is required.
    allowedKeys.push_back(key);
    ChallengeValidationResult result = ValidateAllowedParameters(definition, allowedKeys);
    // Stopping here keeps a blank choice from being reported twice. A missing key gets past this
    // point and fails the test below.
    if (!result.IsValid()) return result;
    const std::string* chosen = definition.TryGetParameter(key);
    result.Require(chosen && IsOneOf(*chosen, choices), Format("Parameter '{0}' of challenge type '{1}' must be one of: {2}.",
                                                               key, definition.TypeId, Join(choices, ", ")));
    return result;
}
