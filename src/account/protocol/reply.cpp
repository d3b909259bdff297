/*
 * Turns one HTTP answer into a Reply, and a Reply into the SkarvoltError that it means. From keeps
 * the status, the wait and the body, the last only if it is a JSON object sent as JSON. ToError
 * then has KindOf choose the kind from status and code, and reads from the body just the members
 * that belong to that kind. A member that is missing or of the wrong kind leaves its field empty
 * and does not change the kind.
 */
#include "account/protocol/reply.h"

#include <iomanip>

#include "engine/text/parse.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"

namespace {

constexpr TimeSpan kLongestRetryAfter{TimeSpan::kHour};

// "Sun, 06 Nov 1994 08:49:37 GMT"
std::optional<DateTime> ParseHttpDate(std::string_view text) {
    std::istringstream stream{std::string(text)};
    // The names of days and months are English whatever locale the device has.
    stream.imbue(std::locale::classic());
    std::tm date{};
    stream >> std::get_time(&date, "%a, %d %b %Y %H:%M:%S");
    std::string zone;
    // get_time leaves the zone unread, so the rest must be exactly " GMT". If the date did not
    // match, the stream has failed, getline fails with it, and the same test catches that.
    if (!std::getline(stream, zone) || zone != " GMT") return std::nullopt;
    // timegm takes the fields as UTC; mktime would shift them by the device's time zone.
    return DateTime::FromUnixSeconds(timegm(&date));
}

SkarvoltErrorKind KindOf(const Reply& reply) {
    using enum SkarvoltErrorKind;
    if (reply.Status == 426) return UpdateRequired;
    // A 401 with a page of HTML has no code and so becomes Offline, not SignedOut. 426 is tested
    // before this because it counts even without a code.
    if (reply.Status < 500 && !reply.Code()) return Offline;
    static constexpr struct {
        int status;
        const char* code;  // null: any
        SkarvoltErrorKind kind;
    } kRows[] = {{401, "auth.invalid_credentials", Rejected},
                 {401, nullptr, SignedOut},
                 {403, "account.banned", Banned},
                 {403, "account.deletion_pending", DeletionPending},
                 {409, "account.deletion_pending", DeletionPending},
                 {409, "profile.username_change_too_soon", Rejected},
                 {409, nullptr, Conflict},
                 {429, nullptr, RateLimited},
                 {503, "maintenance.active", Maintenance},
                 {503, "auth.provider_unavailable", ProviderUnavailable}};
    // The first match wins, so a row with a code must stand above the row with null for the same
    // status.
    for (const auto& row : kRows)
        if (reply.Status == row.status && (!row.code || reply.Code() == row.code)) return row.kind;
    // A 404 with a code ends here as Rejected, a 503 with an unlisted code or none as ServerError.
    return reply.Status < 500 ? Rejected : ServerError;
}

}  // namespace

Reply Reply::From(const SkarvoltHttpResponse& response, TimeSpan roundTrip) {
    Reply reply{.Reached = true,
                .Status = response.StatusCode,
                .RetryAfter = ParseRetryAfter(response.RetryAfter),
                .RoundTrip = roundTrip,
                .Detail = "HTTP " + std::to_string(response.StatusCode)};
    // Only the start is compared, as parameters like "; charset=utf-8" may follow.
    const std::string type = ToLower(response.ContentType);
    if (type.starts_with("application/json") || type.starts_with("application/problem+json"))
        if (auto body = JsonParser::TryParse(response.Body); body && body->IsObject()) reply.Json = std::move(*body);
    return reply;
}

std::optional<TimeSpan> Reply::ParseRetryAfter(std::string_view text) {
    text = Trim(text);
    std::optional<TimeSpan> wait;
    // "-5" and "1.5" are not all digits; they are tried as dates and give nothing.
    if (text.find_first_not_of("0123456789") == text.npos) {
        if (const auto seconds = ParseInteger(text)) wait = TimeSpan::FromSeconds(static_cast<double>(*seconds));
    } else if (const auto date = ParseHttpDate(text)) {
        wait = *date - DateTime::UtcNow();
    }
    // "7200" becomes one hour, and a date already past becomes zero, which is still a known wait.
    return wait ? std::optional(std::clamp(*wait, TimeSpan(), kLongestRetryAfter)) : std::nullopt;
}

SkarvoltError Reply::ToError(const OptionalText& knownStoreUrl) const {
    if (!Reached) return SkarvoltError::Offline(Detail);
    SkarvoltError error{.Kind = KindOf(*this), .HttpStatus = Status, .Code = Code()};
    if (Status == 429 || Status >= 500) error.RetryAfter = RetryAfter;
    switch (error.Kind) {
        using enum SkarvoltErrorKind;
        // Built anew, so HttpStatus is 0 as if nothing had been reached; the real status remains
        // in Detail alone.
        case Offline: return SkarvoltError::Offline(Detail + " without an API error code");
        case UpdateRequired: error.StoreUrl = Json["storeUrl"].IsText() ? AsString(Json["storeUrl"]) : knownStoreUrl; break;
        case Banned: error.BannedUntilUnixMs = AsInt64(Json["bannedUntilUnixMs"]); break;
        case DeletionPending: error.DeletionAtUnixMs = AsInt64(Json["deletionAtUnixMs"]); break;
        case Conflict: error.OtherAccountId = AsInt64(Json["accountId"]); break;
        case Maintenance:
            error.MaintenanceMessageKey = AsString(Json["messageKey"]);
            error.MaintenanceEndsAtUnixMs = AsInt64(Json["endsAtUnixMs"]);
            break;
        case Rejected:
            // The one 409 that KindOf calls Rejected is the name changed too soon.
            if (Status == 409) error.UsernameChangeAvailableAtUnixMs = AsInt64(Json["availableAtUnixMs"]);
            else if (Status != 401) error.Reason = AsString(Json["reason"]);
            break;
        default: break;
    }
    return error;
}
