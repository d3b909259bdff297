/*
 * Checks the parts below the client that need no connection: strict JSON, the text of requests and
 * answers, the turning of a reply into an error, the options and the stored credentials. Most
 * tests run a table of inputs through one function and name the failing row in the message. The
 * limits are tested on both sides, the last value that passes and the first that does not.
 */
#include "account/client/skarvolt_client.h"
#include "engine/network/web_address.h"
#include "support/engine_test.h"

namespace {

// The odd capitals and the charset are deliberate: a reply of this media type still has to be read
// as JSON.
Reply ReplyOf(int status, std::string body, std::string retryAfter = "") {
    return Reply::From({status, body, "Application/Problem+JSON; charset=utf-8", retryAfter}, {});
}

TEST(WireJson, IsStrict) {
    const auto nested = [](size_t depth, std::string inner = "") {
        return std::string(depth, '[') + inner + std::string(depth, ']');
    };
    // The limit is 33 levels, and a value inside the innermost array counts as one: 33 empty
    // arrays pass, and so do 32 around a number, while 33 around a number make 34 and fail.
    for (const std::string& good :
         {nested(33), nested(32, "1"), std::string(" {} "), std::string("-0"), std::string(R"("\u00E9")")})
        EXPECT_TRUE(JsonParser::TryParse(good)) << good;
    // The last entry is a string of 1,048,576 letters, refused for its length alone. The message
    // is cut to 80 characters because of it.
    for (const std::string& bad :
         std::vector<std::string>{nested(34), nested(33, "1"), "", R"({"a":1,"a":1})", "[1,]", "01", "+1", "1.", "\"\t\"", "{} x",
                                  "// no\n1", R"("\x")", '"' + std::string(1 << 20, 'a') + '"'})
        EXPECT_FALSE(JsonParser::TryParse(bad)) << bad.substr(0, 80);
    EXPECT_EQ(AsInt64(*JsonParser::TryParse("-0")), 0);
    // Only digits that fit count as whole: 1.0 and 1e3 are refused for how they are written, the
    // third is one above the greatest int64, and the last is a string.
    for (const char* notWhole : {"1.0", "1e3", "9223372036854775808", "\"1\""})
        EXPECT_EQ(AsInt64(*JsonParser::TryParse(notWhole)), std::nullopt) << notWhole;
}

TEST(Contracts, RequestsLeaveOutWhatIsAbsent) {
    EXPECT_EQ(ContractJson::Write(GuestRegisterRequest{}), "{}");
    // Control characters are escaped, while other characters go out as plain UTF-8.
    EXPECT_EQ(ContractJson::Write(GuestLoginRequest{"g\x01é", "m"}), R"({"guestCredential":"g\u0001é","deviceModel":"m"})");
    // The greatest unsigned 64-bit value has to keep all its digits; written as signed it would
    // become -1. The fields not set here leave no trace.
    EXPECT_EQ(ContractJson::Write(GameCenterRequest{.Timestamp = ~0ull, .CancelDeletion = true}),
              R"({"timestamp":18446744073709551615,"cancelDeletion":true})");
}

TEST(Contracts, AnAnswerOutOfRangeIsUnreadable) {
    // One object with the fields of all three readers, so that a single wrong value makes one of
    // them refuse. An avatarId of -1 is still valid.
    const Json good = Json::Parse(R"({"serverTimeUnixMs": 5, "versionStatus": 2, "maintenance": {"active": false}, "accountId": 1,
        "accessToken": "a", "refreshToken": "r", "accessTokenExpiresInSeconds": 1, "friendCode": "f", "displayName": "d",
        "avatarId": -1, "frameId": 0, "linkedProviders": ["a", 1, "b"]})");
    const auto allRead = [](const Json& json) {
        return ContractJson::ReadBootstrap(json) && ContractJson::ReadAuth(json) && ContractJson::ReadProfile(json);
    };
    EXPECT_TRUE(allRead(good));
    // An entry that is no string is skipped and does not spoil the whole answer.
    EXPECT_THAT(ContractJson::ReadMe(good)->LinkedProviders, testing::ElementsAre("a", "b"));
    // Each value is just outside its range or of the wrong type. 1ll << 31 is 2147483648, one more
    // than a 32-bit int can hold.
    for (const auto& [name, value] : Json::Object{{"versionStatus", 3},
                                                  {"versionStatus", -1},
                                                  {"maintenance", true},
                                                  {"accountId", 0},
                                                  {"accessToken", ""},
                                                  {"accessTokenExpiresInSeconds", 0},
                                                  {"displayName", 7},
                                                  {"accessTokenExpiresInSeconds", 1ll << 31},
                                                  {"avatarId", 1ll << 31}}) {
        // A fresh copy for each row, so only one field is wrong at a time.
        Json bad = good;
        bad.Set(name, value);
        EXPECT_FALSE(allRead(bad)) << name;
    }
}

// Status and code decide together, and the code must match to the letter: account.banned is a ban,
// Account.Banned a mere rejection. A 404 without a code did not come from the API and counts as
// Offline with status 0. The provider's code has its meaning only with 503; with 502 the row for
// server errors applies.
TEST(Replies, TheFirstRowThatFitsDecidesTheError) {
    const struct {
        int status;
        std::string code, error;
    } rows[] = {{426, "", "UpdateRequired (426)"},
                {404, "", "Offline (0)"},
                {302, "x", "Rejected (302, x)"},
                {401, "auth.invalid_credentials", "Rejected (401, auth.invalid_credentials)"},
                {401, "x", "SignedOut (401, x)"},
                {403, "account.banned", "Banned (403, account.banned)"},
                {403, "Account.Banned", "Rejected (403, Account.Banned)"},
                {409, "account.deletion_pending", "DeletionPending (409, account.deletion_pending)"},
                {409, "profile.username_change_too_soon", "Rejected (409, profile.username_change_too_soon)"},
                {409, "x", "Conflict (409, x)"},
                {429, "x", "RateLimited (429, x)"},
                {500, "", "ServerError (500)"},
                {503, "maintenance.active", "Maintenance (503, maintenance.active)"},
                {503, "auth.provider_unavailable", "ProviderUnavailable (503, auth.provider_unavailable)"},
                {502, "auth.provider_unavailable", "ServerError (502, auth.provider_unavailable)"}};
    for (const auto& row : rows)
        EXPECT_EQ(ReplyOf(row.status, row.code.empty() ? "" : R"({"code":")" + row.code + "\"}").ToError({}).ToString(),
                  row.error);

    EXPECT_EQ(ReplyOf(404, "{}").ToError({}).Detail, "HTTP 404 without an API error code");
    // The reply names no store address, so the one already known is used.
    EXPECT_EQ(ReplyOf(426, "").ToError("known").StoreUrl, "known");
    EXPECT_EQ(ReplyOf(409, R"({"code":"x","accountId":7})").ToError({}).OtherAccountId, 7);
    EXPECT_EQ(ReplyOf(500, "", "120").ToError({}).RetryAfter, TimeSpan::FromSeconds(120));
    // The body would parse, but a page declared as HTML is not taken for an answer of the API.
    EXPECT_TRUE(Reply::From({200, "{}", "text/html"}, {}).Json.IsNull());
}

TEST(Replies, RetryAfterIsSecondsOrADateUpToAnHour) {
    EXPECT_EQ(Reply::ParseRetryAfter(" 0 "), TimeSpan());
    // This many seconds would overflow a time span, so the cap of one hour has to apply before the
    // conversion.
    EXPECT_EQ(Reply::ParseRetryAfter("9223372036854775807"), TimeSpan::FromHours(1));
    // A date in the past means no wait at all, which differs from nullopt, where the server has
    // asked for nothing.
    EXPECT_EQ(Reply::ParseRetryAfter("Sun, 06 Nov 1994 08:49:37 GMT"), TimeSpan());
    EXPECT_EQ(Reply::ParseRetryAfter("Fri, 01 Jan 2900 00:00:00 GMT"), TimeSpan::FromHours(1));
    for (const char* none : {"", " ", "-5", "soon", "1.5"}) EXPECT_EQ(Reply::ParseRetryAfter(none), std::nullopt) << none;
}

TEST(Options, PlainHttpIsOnlyForThisMachineAndVersionsAreNumbers) {
    // Only invalid_argument counts as a refusal; any other exception fails the test.
    const auto valid = [](std::string address, std::string version) {
        try {
            SkarvoltOptions{address, ClientPlatform::Android, version}.Validate();
            return true;
        } catch (const std::invalid_argument&) {
            return false;
        }
    };
    for (const char* address : {"https://a.example", "http://127.0.0.1:5100/", "http://[::1]/", "http://LocalHost"})
        EXPECT_TRUE(valid(address, "0.1.95")) << address;
    for (const char* address :
         {"http://a.example", "http://127.0.0.1@a.example/", "http://127.0.0.1.a.example", "ftp://a", "v1", ""})
        EXPECT_FALSE(valid(address, "1")) << address;
    // At most three numbers divided by dots, without signs or letters; six digits in one of them
    // are too many.
    for (const char* version : {"", "1.2.3.4", "1..2", "v1.2", "1.-2", "123456.1"})
        EXPECT_FALSE(valid("https://a", version)) << version;
}

TEST(Credentials, KeepTheirTextAndTheirKey) {
    const StoredCredentials all{42, "g", "r", 42};
    // The exact text matters because a later launch has to read what an earlier one stored.
    EXPECT_EQ(all.Serialize(),
              R"({"v":1,"accountId":42,"guestCredential":"g","refreshToken":"r","deletionPendingAccountId":42})");
    EXPECT_EQ(StoredCredentials::Parse(all.Serialize()), all);
    // The version has to be the number 1. As a string it makes the whole text count as blank,
    // including the account id.
    EXPECT_TRUE(StoredCredentials::Parse(R"({"v":"1","accountId":1})").IsBlank());
    // A negative account id is kept as it is, while an empty credential and a pending id of 0 are
    // read as absent.
    EXPECT_EQ(StoredCredentials::Parse(R"({"v":1,"accountId":-1,"guestCredential":"","deletionPendingAccountId":0})"),
              StoredCredentials{-1});
    // Capitals, the default port and the path drop out, so different spellings of one server share
    // their credentials. A port of its own stays in the key.
    EXPECT_EQ(StoredCredentials::KeyFor(*WebAddress::Parse("https://API.example:443/a/")), "skarvolt.sdk.v1:https://api.example");
    EXPECT_EQ(StoredCredentials::KeyFor(*WebAddress::Parse("http://127.0.0.1:5100")), "skarvolt.sdk.v1:http://127.0.0.1:5100");
}

}  // namespace
