#pragma once

#include "engine/text/words.h"

// Everything that is wrong with something, in the order in which it was found.
struct ChallengeValidationResult {
    List<std::string> Errors;

    bool IsValid() const { return Errors.empty(); }
    std::string Text() const { return Join(Errors, " "); }

    void Require(bool holds, std::string otherwise) {
        if (!holds) Errors.push_back(std::move(otherwise));
    }
    void Combine(const ChallengeValidationResult& other) {
        Errors.insert(Errors.end(), other.Errors.begin(), other.Errors.end());
    }
};

inline bool IsBlank(std::string_view text) { return Trim(text).empty(); }
inline bool IsPositiveAmount(double value) { return std::isfinite(value) && value > 0; }
