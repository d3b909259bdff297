/*
 * Opens sockets on the loopback address and answers HTTP requests on a thread of its own, one
 * connection after another. The members of LocalWebServer are made in the order of their
 * declaration, so the thread starts only when the function and the listening socket are there.
 */
#include "support/local_server.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

LocalSocket::LocalSocket(int kind, uint16_t wantedPort) : handle(socket(AF_INET, kind, 0)) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(wantedPort);
    socklen_t size = sizeof place;
    const int again = wantedPort != 0;  // a server that was just stopped must not hold it
    setsockopt(handle, SOL_SOCKET, SO_REUSEADDR, &again, sizeof again);
    if (bind(handle, reinterpret_cast<sockaddr*>(&place), size) != 0) throw std::runtime_error("the port is taken");
    // For port 0 the system has picked one in bind, so the address is read back to learn it.
    getsockname(handle, reinterpret_cast<sockaddr*>(&place), &size);
    port = ntohs(place.sin_port);
    if (kind == SOCK_STREAM) listen(handle, 8);
}

LocalSocket::~LocalSocket() {
    shutdown(handle, SHUT_RDWR);
    close(handle);
}

LocalWebServer::LocalWebServer(std::function<std::string(const std::string&)> answer, uint16_t wantedPort)
    : answer(std::move(answer)), socket(SOCK_STREAM, wantedPort), thread([this] { Serve(); }) {}

// The shutdown makes the waiting accept fail, which ends Serve. The thread is joined before the
// members that it uses go.
LocalWebServer::~LocalWebServer() {
    shutdown(socket.handle, SHUT_RDWR);
    thread.join();
}

void LocalWebServer::Serve() {
    for (int client; (client = accept(socket.handle, nullptr, nullptr)) >= 0; close(client)) {
        std::string request;
        size_t length = std::string::npos;  // of the whole request, once its head is there
        for (char part[4096]; request.size() < length;) {
            ssize_t count = recv(client, part, sizeof part, 0);
            if (count <= 0) break;
            request.append(part, static_cast<size_t>(count));
            size_t end = request.find("\r\n\r\n"), body = request.find("Content-Length: ");
            // 16 is the length of "Content-Length: ". A head whose blank line begins at 100, with
            // a body of 20, makes 124.
            if (end != request.npos) length = end + 4 + (body < end ? std::stoul(request.substr(body + 16)) : 0);
        }
        const std::string text = answer(request);
        send(client, text.data(), text.size(), MSG_NOSIGNAL);
    }
}
