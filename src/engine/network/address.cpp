/*
 * Converts addresses between text and bytes and looks up hosts. LookUp first tries the name as a
 * literal address, which needs no network, and only then asks the system on a thread of its own,
 * because that call blocks.
 */
#include "engine/network/address.h"

#include <arpa/inet.h>
#include <netdb.h>

#include "engine/network/detail/beside.h"
#include "engine/services/device_file.h"
#include "engine/time/clock.h"

std::optional<IpAddress> IpAddress::Parse(const std::string& text) {
    // The family decides how many bytes inet_pton fills, so the buffer is sized before the call.
    for (auto [family, size] : {std::pair{AF_INET, 4u}, {AF_INET6, 16u}}) {
        IpAddress address{std::vector<uint8_t>(size)};
        if (inet_pton(family, text.c_str(), address.bytes.data()) == 1) return address;
    }
    return std::nullopt;
}

std::string IpAddress::Text() const {
    char text[INET6_ADDRSTRLEN] = "";
    if (!bytes.empty()) inet_ntop(IsIpv4() ? AF_INET : AF_INET6, bytes.data(), text, sizeof text);
    return text;
}

// In IPv4 all of 127.x.x.x leads back to the machine, in IPv6 only ::1.
bool IpAddress::IsLoopback() const { return IsIpv4() ? bytes[0] == 127 : *this == Parse("::1"); }

bool Network::IsThere() { return DeviceFile::HasNetwork() && !Clocks::DrivenByHand(); }

namespace {

std::vector<IpAddress> Ask(const std::string& host) {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_socktype = SOCK_DGRAM;  // else each address comes once for every kind
    if (int code = getaddrinfo(host.c_str(), nullptr, &wanted, &found))
        throw NetworkError(host + " has no address: " + gai_strerror(code));
    // Frees the list on every way out; the addresses below are copies and outlive it.
    std::unique_ptr<addrinfo, void (*)(addrinfo*)> end(found, freeaddrinfo);
    std::vector<IpAddress> addresses;
    for (const addrinfo* at = found; at; at = at->ai_next) {
        if (at->ai_family == AF_INET) {
            auto* bytes = reinterpret_cast<const uint8_t*>(&reinterpret_cast<const sockaddr_in*>(at->ai_addr)->sin_addr);
            addresses.push_back({{bytes, bytes + 4}});
        } else if (at->ai_family == AF_INET6) {
            auto* bytes = reinterpret_cast<const uint8_t*>(&reinterpret_cast<const sockaddr_in6*>(at->ai_addr)->sin6_addr);
            addresses.push_back({{bytes, bytes + 16}});
        }
    }
    return addresses;
}

}  // namespace

Task<std::vector<IpAddress>> Network::LookUp(std::string host) {
    if (auto address = IpAddress::Parse(host)) co_return std::vector{*address};
    // localhost is let through, as the machine itself can be reached without a network.
    if (!IsThere() && host != "localhost") throw NetworkError(host + " has no address: there is no network");
    co_return co_await detail::Beside([host] { return Ask(host); });
}
