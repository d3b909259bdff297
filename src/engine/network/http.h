// Requests to web servers.
//
//     HttpResponse response = co_await SendHttp({.address = "https://example.com/list", .timeLimit = 10}).response;
#pragma once

#include "engine/network/address.h"

struct HttpHeader {
    std::string name, value;
};

struct HttpRequest {
    std::string address;  // http or https
    std::string method = "GET";
    std::vector<HttpHeader> headers;  // sent in this order
    std::string body;
    double timeLimit = 60;          // s, for all of it
    int redirects = 0;              // how many are followed; what sends further on is the response otherwise
    size_t longestBody = 16 << 20;  // bytes of the response; a longer one fails
};

struct HttpResponse {
    int status = 0;  // each one is a response, also 404 and 500
    std::vector<HttpHeader> headers;
    std::string body;
    std::string Header(std::string_view name) const;  // whatever case it was written in; empty when missing
};

struct HttpCall {
    Task<HttpResponse> response;  // fails with a NetworkError when there is none
    std::function<void()> Abort;  // it fails now, unless it has ended
};

HttpCall SendHttp(HttpRequest request);
