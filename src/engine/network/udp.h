// Datagrams to one place, and what comes back from there.
//
//     UdpSocket socket({address, 123});
//     auto sent = co_await socket.Send(question, 4);
//     UdpSocket::Datagram answer = co_await socket.Receive(48, 4);
//     double roundTrip = std::chrono::duration<double>(answer.at - sent).count();
#pragma once

#include "engine/network/address.h"

class UdpSocket {
public:
    using Moment = std::chrono::steady_clock::time_point;  // the frames' clocks are too coarse here
    struct Datagram {
        std::string bytes;
        Moment at;  // when it came in
    };

    explicit UdpSocket(const IpEndPoint& to);  // throws NetworkError
    // Both fail with a NetworkError that is timedOut when it takes more than so many seconds.
    Task<Moment> Send(std::string bytes, double timeLimit) const;
    Task<Datagram> Receive(size_t longest, double timeLimit) const;  // the rest of a longer one is lost

private:
    std::shared_ptr<const int> handle;  // closed when nobody waits at it any more
};
