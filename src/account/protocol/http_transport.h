// What carries the client's requests.
#pragma once

#include "account/protocol/wire_json.h"
#include "engine/network/http.h"
#include "engine/routines/cancellation.h"

struct SkarvoltHttpRequest {
    std::string Method, Url;
    std::vector<HttpHeader> Headers;
    OptionalText JsonBody;
    TimeSpan Timeout;
};

struct SkarvoltHttpResponse {
    int StatusCode = 0;
    std::string Body, ContentType, RetryAfter;
};

// No answer has arrived.
class SkarvoltTransportException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class IHttpTransport {
public:
    virtual ~IHttpTransport() = default;
    // Every status is a response. Fails with SkarvoltTransportException or Cancelled.
    virtual Task<SkarvoltHttpResponse> SendAsync(SkarvoltHttpRequest request, Cancellation cancel) = 0;
};
