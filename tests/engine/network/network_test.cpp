#include "engine/network/http.h"
#include "engine/network/udp.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "support/engine_test.h"
#include "support/local_server.h"

namespace {

using Steady = std::chrono::steady_clock;

struct NetworkTest : EngineTest {
    // Frames run while the world outside takes its time.
    template <class T>
    static void WaitFor(const Task<T>& task) {
        for (auto end = Steady::now() + std::chrono::seconds(20); !task.IsDone() && Steady::now() < end; usleep(1000))
            RunFrames(1);
        ASSERT_TRUE(task.IsDone());
    }
    template <class T>
    static std::string ErrorOf(const Task<T>& task) {
        WaitFor(task);
        try {
            task.Result();
        } catch (const NetworkError& error) {
            return (error.timedOut ? "timed out: " : "") + std::string(error.what());
        }
        return "none";
    }
};

TEST_F(NetworkTest, RequestsBringWhateverTheServerSays) {
    LocalWebServer server([](const std::string& request) -> std::string {
        if (request.starts_with("GET /away"))
            return "HTTP/1.1 302 Found\r\nLocation: /there\r\nContent-Length: 4\r\nConnection: close\r\n\r\nmove";
        if (request.starts_with("GET /there")) return "HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nthere";
        if (request.starts_with("GET /long")) return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(100'000, 'x');
        return "HTTP/1.1 500 Oh\r\nretry-after:  7 \r\nConnection: close\r\nContent-Length: " + std::to_string(request.size()) +
               "\r\n\r\n" + request;
    });

    auto post =
        SendHttp(
            {.address = server.Address("/x"), .method = "POST", .headers = {{"ApiKey", "k"}, {"Empty", ""}}, .body = "the end"})
            .response;
    WaitFor(post);
    const HttpResponse& response = post.Result();
    EXPECT_EQ(response.status, 500);
    EXPECT_EQ(response.Header("Retry-After"), "7");
    EXPECT_TRUE(response.body.starts_with("POST /x HTTP/1.1\r\n")) << response.body;
    EXPECT_TRUE(response.body.ends_with("ApiKey: k\r\nEmpty:\r\nContent-Length: 7\r\n\r\nthe end")) << response.body;

    auto stays = SendHttp({.address = server.Address("/away")}).response,
         goes = SendHttp({.address = server.Address("/away"), .redirects = 1}).response;
    WaitFor(stays);
    WaitFor(goes);
    EXPECT_EQ(stays.Result().status, 302);
    EXPECT_EQ(goes.Result().body, "there");
    EXPECT_EQ(goes.Result().Header("Location"), "");

    EXPECT_EQ(ErrorOf(SendHttp({.address = server.Address("/long"), .longestBody = 99'999}).response),
              "the response is longer than 99999 bytes");
    EXPECT_EQ(ErrorOf(SendHttp({.address = server.Address("/long"), .longestBody = 100'000}).response), "none");
}

TEST_F(NetworkTest, WhatIsMeantForThisMachineGoesThroughNoProxy) {
    const auto says = [](std::string word) {
        return [word](const std::string&) { return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + word; };
    };
    LocalWebServer server(says("server")), proxy(says("proxy"));
    setenv("http_proxy", proxy.Address("").c_str(), 1);
    const auto response = SendHttp({.address = server.Address("/")}).response;
    WaitFor(response);
    unsetenv("http_proxy");
    EXPECT_EQ(response.Result().body, "server");
}

TEST_F(NetworkTest, RequestsEndInTimeOrWhenNobodyWantsThem) {
    LocalSocket silent(SOCK_STREAM);
    const std::string address = "http://127.0.0.1:" + std::to_string(silent.port);
    EXPECT_THAT(ErrorOf(SendHttp({.address = address, .timeLimit = 0.1}).response), testing::StartsWith("timed out: "));
    HttpCall call = SendHttp({.address = address});
    RunFrames(2);
    EXPECT_FALSE(call.response.IsDone());
    call.Abort();
    EXPECT_EQ(ErrorOf(call.response), "the request was aborted");
    call.Abort();
}

TEST_F(NetworkTest, RefusesWhatIsNoRequest) {
    for (const HttpRequest& request :
         {HttpRequest{.address = "file:///etc/passwd"}, HttpRequest{.address = ""}, HttpRequest{.address = "https://example.com"},
          HttpRequest{.address = "http://127.0.0.1/", .headers = {{"a", "b\r\nc: d"}}},
          HttpRequest{.address = "http://127.0.0.1/", .method = "GET /x"}})
        EXPECT_NE(ErrorOf(SendHttp(request).response), "none") << request.address;
}

TEST_F(NetworkTest, DatagramsComeBackWithTheirMoment) {
    LocalSocket server(SOCK_DGRAM);
    Steady::time_point answered;
    std::thread thread([&] {
        char bytes[64];
        sockaddr_in from{};
        socklen_t size = sizeof from;
        ssize_t count = recvfrom(server.handle, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &size);
        usleep(50'000);
        answered = Steady::now();
        sendto(server.handle, bytes, static_cast<size_t>(count), 0, reinterpret_cast<sockaddr*>(&from), size);
    });
    UdpSocket socket({*IpAddress::Parse("127.0.0.1"), server.port});
    auto sent = socket.Send("question", 1);
    WaitFor(sent);
    auto answer = socket.Receive(4, 5);
    WaitFor(answer);
    thread.join();
    EXPECT_EQ(answer.Result().bytes, "ques");
    EXPECT_LT(sent.Result(), answered);
    EXPECT_GE(answer.Result().at, answered);
    EXPECT_LE(answer.Result().at, Steady::now());

    auto begin = Steady::now();
    EXPECT_THAT(ErrorOf(socket.Receive(48, 0.2)), testing::StartsWith("timed out: "));
    EXPECT_GE(Steady::now() - begin, std::chrono::milliseconds(200));
    EXPECT_THROW(UdpSocket({*IpAddress::Parse("192.0.2.1"), 123}), NetworkError)
        << "no run with driven clocks leaves this machine";
}

TEST_F(NetworkTest, Addresses) {
    for (const char* text : {"127.0.0.1", "::1", "192.168.0.255", "2001:db8::5"}) EXPECT_EQ(IpAddress::Parse(text)->Text(), text);
    for (const char* text : {"", "1.2.3", "256.1.1.1", "localhost"}) EXPECT_FALSE(IpAddress::Parse(text)) << text;
    auto found = Network::LookUp("localhost");
    WaitFor(found);
    ASSERT_FALSE(found.Result().empty());
    EXPECT_TRUE(found.Result()[0].IsLoopback());
}

}  // namespace
