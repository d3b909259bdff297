#pragma once

#include "engine/core/ordered_map.h"
#include "engine/network/address.h"

class IPHelper {
public:
    static bool IsPrivateIp(const IpAddress& address);  // of a network at home or at work
    static bool IsLocal(const IpAddress& address);      // 0.0.0.0, 127.0.0.1, :: or ::1
};

class UriHelper {
public:
    // "https://example.com/list?a=1&b=x" names a and b. Values are taken as they stand, empty ones are left out.
    // Throws std::invalid_argument when a name comes twice.
    static OrderedMap<std::string, std::string> ParseQueryString(std::string_view address);
    // A value as it may stand in an address: all but letters, digits and -._~ as %20 and the like.
    static std::string EscapeData(std::string_view value);
};
