/*
 * Turns the remembered credentials into a JSON text and back. Serialize and Parse must agree on
 * the member names and on version 1.
 */
#include "account/client/stored_credentials.h"

#include "engine/network/web_address.h"
#include "engine/text/utf8.h"

// Keyed by origin, so that backends on different origins do not share credentials.
std::string StoredCredentials::KeyFor(const WebAddress& baseUrl) { return "skarvolt.sdk.v1:" + ToLower(baseUrl.Origin()); }

StoredCredentials StoredCredentials::Parse(std::string_view text) {
    const Json json = JsonParser::TryParse(text).value_or(Json());
    // Unreadable text became an empty Json above and ends here too.
    if (AsInt64(json["v"]) != 1) return {};
    // An id below 1 counts as none.
    const auto pending = AsInt64(json["deletionPendingAccountId"]);
    return {.AccountId = AsInt64(json["accountId"]),
            .GuestCredential = AsFilledString(json["guestCredential"]),
            .RefreshToken = AsFilledString(json["refreshToken"]),
            .DeletionPendingAccountId = pending >= 1 ? pending : std::nullopt};
}

std::string StoredCredentials::Serialize() const {
    return JsonObjectWriter()
        .AddInteger("v", 1)
        .AddInteger("accountId", AccountId)
        .Add("guestCredential", GuestCredential)
        .Add("refreshToken", RefreshToken)
        .AddInteger("deletionPendingAccountId", DeletionPendingAccountId)
        .ToString();
}
