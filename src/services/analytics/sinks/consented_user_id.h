/*
 * Gates the account id by an answer that may still be missing: id and answer can arrive in either
 * order, and the callback gets the id once it is there and the answer is yes.
 */
#pragma once

#include "engine/standard.h"

// Hands on the player's account id only while he consents, and knows which parameters tell who he is.
class ConsentedUserId {
public:
    explicit ConsentedUserId(std::function<void(const std::string&)> apply) : apply(std::move(apply)) {}

    void SetAccountId(std::string id) {
        accountId = std::move(id);
        if (granted == true) Apply(accountId);
    }
    void SetConsent(bool isGranted) {
        granted = isGranted;
        if (!isGranted) Apply({});
        else if (!accountId.empty()) Apply(accountId);
    }
    void Reset() { *this = ConsentedUserId(apply); }

    std::optional<bool> Granted() const { return granted; }
    static bool IsIdentifier(std::string_view event, std::string_view param) { return event == "attribution" && param == "adid"; }
    bool KeepsParam(std::string_view event, std::string_view param) const {
        return granted == true || !IsIdentifier(event, param);
    }

private:
    void Apply(const std::string& id) {
        // Skips a value already handed on. applied starts as nullopt, which differs even from an
        // empty id, so a first refusal still reaches the callback.
        if (std::exchange(applied, id) != id) apply(id);
    }

    std::function<void(const std::string&)> apply;
    std::string accountId;
    std::optional<bool> granted;
    std::optional<std::string> applied;
};
