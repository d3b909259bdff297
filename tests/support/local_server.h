// Servers of this machine, for tests of what talks over the network.
#pragma once

#include "engine/standard.h"

// A socket at a port of its own. Ending it wakes who waits at it.
class LocalSocket {
public:
    explicit LocalSocket(int kind, uint16_t wantedPort = 0);  // SOCK_STREAM or SOCK_DGRAM; 0: any that is free
    ~LocalSocket();
    LocalSocket(const LocalSocket&) = delete;

    int handle;
    uint16_t port = 0;
};

// Answers each request with the text that the function makes of it.
class LocalWebServer {
public:
    explicit LocalWebServer(std::function<std::string(const std::string& request)> answer, uint16_t wantedPort = 0);
    ~LocalWebServer();
    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(socket.port) + path; }

private:
    void Serve();
    std::function<std::string(const std::string&)> answer;
    LocalSocket socket;
    std::thread thread;
};
