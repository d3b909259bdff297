// Where something is in the network.
#pragma once

#include "engine/routines/task.h"

struct IpAddress {
    std::vector<uint8_t> bytes;  // 4 of them, or 16

    static std::optional<IpAddress> Parse(const std::string& text);  // "127.0.0.1", "::1"
    std::string Text() const;
    bool IsIpv4() const { return bytes.size() == 4; }
    bool IsLoopback() const;
    bool operator==(const IpAddress&) const = default;
};

struct IpEndPoint {
    IpAddress address;
    uint16_t port = 0;
    bool operator==(const IpEndPoint&) const = default;
};

// What could not be reached, and why.
class NetworkError : public std::runtime_error {
public:
    explicit NetworkError(const std::string& message, bool timedOut = false) : std::runtime_error(message), timedOut(timedOut) {}
    bool timedOut;
};

class Network {
public:
    // The device file can take it away. A run whose clocks are driven by hand has none: no server could keep up with it, and
    // the same run would not end the same twice. The machine itself is always there.
    static bool IsThere();
    // The addresses of a host, the best one first. It may take long, and goes on when nobody waits any more.
    static Task<std::vector<IpAddress>> LookUp(std::string host);
};
