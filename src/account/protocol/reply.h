// What came of one request, and which error it means.
#pragma once

#include "account/protocol/http_transport.h"
#include "account/protocol/skarvolt_result.h"

struct Reply {
    bool Reached = false;
    int Status = 0;
    ::Json Json;  // an object, or empty
    std::optional<TimeSpan> RetryAfter;
    TimeSpan RoundTrip;
    std::string Detail;  // "HTTP 200", or why nothing was reached

    static Reply From(const SkarvoltHttpResponse& response, TimeSpan roundTrip);
    static Reply Unreached(std::string detail) { return {.Detail = std::move(detail)}; }
    static Reply Unreadable() { return Unreached("unreadable answer"); }
    // Seconds or a date; from 0 to an hour.
    static std::optional<TimeSpan> ParseRetryAfter(std::string_view text);

    bool IsSuccess() const { return Reached && Status >= 200 && Status <= 299; }
    OptionalText Code() const { return AsString(Json["code"]); }
    bool Is(int status, std::string_view code) const { return Status == status && Code() == code; }
    // The store's address is for a demand to update that names none.
    SkarvoltError ToError(const OptionalText& knownStoreUrl) const;
};
