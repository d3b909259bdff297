#include "engine/network/udp.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/network/detail/beside.h"

namespace {

[[noreturn]] void Fail(const char* what) { throw NetworkError(std::string(what) + ": " + std::strerror(errno)); }

void WaitFor(int handle, short event, UdpSocket::Moment until) {
    while (true) {
        auto left = std::chrono::ceil<std::chrono::milliseconds>(until - std::chrono::steady_clock::now()).count();
        pollfd state{handle, event, 0};
        int ready = left > 0 ? poll(&state, 1, static_cast<int>(std::min<int64_t>(left, 60'000))) : 0;
        if (ready > 0) return;
        if (ready < 0 && errno != EINTR) Fail("a socket cannot be waited for");
        if (left <= 0) throw NetworkError("nothing came in time", true);
    }
}

// Tries until the socket is ready for it.
template <class F>
size_t InTime(int handle, short event, double timeLimit, F attempt) {
    auto until = std::chrono::steady_clock::now() +
                 std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(timeLimit));
    while (true) {
        ssize_t count = attempt();
        if (count >= 0) return static_cast<size_t>(count);
        if (errno != EAGAIN && errno != EINTR) Fail("a datagram did not get through");
        WaitFor(handle, event, until);
    }
}

}  // namespace

UdpSocket::UdpSocket(const IpEndPoint& to) {
    if (!Network::IsThere() && !to.address.IsLoopback())
        throw NetworkError(to.address.Text() + " cannot be reached: there is no network");
    int opened = socket(to.address.IsIpv4() ? AF_INET : AF_INET6, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (opened < 0) Fail("no socket can be opened");
    handle = std::shared_ptr<const int>(new int(opened), [](const int* ended) {
        close(*ended);
        delete ended;
    });
    sockaddr_storage place{};
    socklen_t size = 0;
    if (to.address.IsIpv4()) {
        auto& ipv4 = reinterpret_cast<sockaddr_in&>(place);
        ipv4.sin_family = AF_INET;
        ipv4.sin_port = htons(to.port);
        std::memcpy(&ipv4.sin_addr, to.address.bytes.data(), 4);
        size = sizeof ipv4;
    } else {
        auto& ipv6 = reinterpret_cast<sockaddr_in6&>(place);
        ipv6.sin6_family = AF_INET6;
        ipv6.sin6_port = htons(to.port);
        std::memcpy(&ipv6.sin6_addr, to.address.bytes.data(), to.address.bytes.size());
        size = sizeof ipv6;
    }
    // Only answers from there come in then.
    if (connect(opened, reinterpret_cast<sockaddr*>(&place), size) != 0) Fail("a server cannot be reached");
}

Task<UdpSocket::Moment> UdpSocket::Send(std::string bytes, double timeLimit) const {
    return detail::Beside([handle = handle, bytes = std::move(bytes), timeLimit] {
        InTime(*handle, POLLOUT, timeLimit, [&] { return send(*handle, bytes.data(), bytes.size(), MSG_NOSIGNAL); });
        return std::chrono::steady_clock::now();
    });
}

Task<UdpSocket::Datagram> UdpSocket::Receive(size_t longest, double timeLimit) const {
    return detail::Beside([handle = handle, longest, timeLimit] {
        Datagram datagram{std::string(longest, '\0'), {}};
        datagram.bytes.resize(
            InTime(*handle, POLLIN, timeLimit, [&] { return recv(*handle, datagram.bytes.data(), longest, 0); }));
        datagram.at = std::chrono::steady_clock::now();
        return datagram;
    });
}
