/*
 * Offers static helpers that work only on the definition passed in and keep no state, so they can
 * be called in whatever order suits the caller.
 */
#pragma once

#include "challenges/definitions/definition.h"
#include "challenges/definitions/vocabulary.h"

// How evaluators read a definition's parameters, and how validators check them.
class ChallengeParameterMatcher {
public:
    // A parameter that is not there filters nothing.
    static bool Matches(const ChallengeDefinition& definition, const std::string& key, std::string_view actualValue);
    // Empty both when the parameter is missing and when it is no positive finite number.
    static std::optional<double> TryGetPositiveNumber(const ChallengeDefinition& definition, const std::string& key);

    // With required false, a missing parameter passes but a present one must still be valid.
    static ChallengeValidationResult ValidatePositiveNumber(const ChallengeDefinition& definition, const std::string& key,
                                                            bool required);
    static ChallengeValidationResult ValidateAllowedParameters(const ChallengeDefinition& definition, ChallengeWords allowedKeys);
    // The key itself needn't be listed in otherKeys, as it is added inside.
    static ChallengeValidationResult ValidateRequiredChoice(const ChallengeDefinition& definition, const char* key,
                                                            ChallengeWords choices, ChallengeWords otherKeys);
    // Compares text, not pointers, so a word read from content matches a constant.
    static bool IsOneOf(std::string_view word, ChallengeWords words) { return std::ranges::count(words, word) > 0; }
};
