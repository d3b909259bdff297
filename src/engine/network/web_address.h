// An absolute address of the web, in its pieces.
#pragma once

#include "engine/standard.h"

struct WebAddress {
    std::string scheme;  // in lower case
    std::string user;    // what stands before the "@", if anything
    std::string host;    // in lower case; an IPv6 address with its brackets
    std::string port;    // empty for the scheme's own
    std::string path;    // begins with "/"

    static std::optional<WebAddress> Parse(const std::string& text);
    std::string Origin() const;  // all before the path
    std::string Text() const { return Origin() + path; }
    bool IsLoopback() const;
};
