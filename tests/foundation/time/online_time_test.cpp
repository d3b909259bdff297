/*
 * Checks how the time is fetched from servers, kept as a difference to the device's clock and
 * turned back into device time, and also the device clock itself and the helpers for addresses. A
 * TimeServer answers on a thread of its own with what Answer packs, while the test runs frames
 * through Result until the fetch is done. The tests share one OnlineTime instance, so its
 * difference and the date are set anew before each.
 */
#include "foundation/time/online_time.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>

#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/helpers/network_helpers.h"
#include "foundation/time/device_clock.h"
#include "support/engine_test.h"
#include "support/local_server.h"

namespace {

// A time server of this machine.
class TimeServer {
public:
    // What it answers with; empty: nothing.
    explicit TimeServer(std::function<std::string()> answer) {
        // Started in the body, when the socket and the counters that the thread uses are already
        // initialised.
        thread = std::thread([this, answer = std::move(answer)] {
            sockaddr_in asker{};
            socklen_t length = sizeof asker;
            for (char question[100]; true;) {
                ssize_t count =
                    recvfrom(socket.handle, question, sizeof question, 0, reinterpret_cast<sockaddr*>(&asker), &length);
                if (count <= 0) return;
                ++asked;
                // One wrong question makes this false for good: the length must be 48, the first
                // byte 0x1B and the other 47 zero.
                rightlyAsked = rightlyAsked && count == 48 && question[0] == 0x1B &&
                               std::all_of(question + 1, question + 48, [](char c) { return !c; });
                std::string text = answer();
                if (!text.empty())
                    sendto(socket.handle, text.data(), text.size(), 0, reinterpret_cast<sockaddr*>(&asker), length);
            }
        });
    }
    ~TimeServer() {
        // Wakes the thread from recvfrom, which then returns no data and ends the loop. Without
        // this, join would wait forever.
        shutdown(socket.handle, SHUT_RDWR);
        thread.join();
    }
    LocalSocket socket{SOCK_DGRAM};
    // Needs the port, so it has to stay declared after socket.
    const std::string name = "127.0.0.1:" + std::to_string(socket.port);
    std::atomic<int> asked = 0;
    std::atomic<bool> rightlyAsked = true;

private:
    std::thread thread;
};

// Packs a date as the transmit time of an NTP reply: whole seconds since 1900 in the upper 32
// bits, the fraction of a second in units of 1/2^32 in the lower ones. Half a second gives
// 0x80000000 there.
std::string Answer(DateTime time) {
    const int64_t ticks = (time - DateTime(1900, 1, 1)).Ticks();
    const uint64_t stamp = static_cast<uint64_t>(ticks / TimeSpan::kSecond) << 32 |
                           (static_cast<uint64_t>(ticks % TimeSpan::kSecond) << 32) / TimeSpan::kSecond;
    std::string text(48, '\0');
    // The highest byte goes first: i = 0 shifts by 56 and fills byte 40, i = 7 shifts by 0 and
    // fills byte 47.
    for (size_t i = 0; i < 8; ++i) text[40 + i] = static_cast<char>(stamp >> (56 - 8 * i));
    return text;
}

const DateTime kToday(2030, 5, 1, 12, 0, 0);

struct OnlineTimeTest : EngineTest {
    OnlineTime& time = OnlineTime::Instance();
    void SetUp() override {
        EngineTest::SetUp();
        Clocks::DriveByHand(1e-6);  // the servers take real time
        Clocks::SetDate(DateTime(2025, 1, 1).Ticks());
        time.difference = TimeSpan();
    }
    void TearDown() override {
        Clocks::DriveByHand(1.0 / 60);
        EngineTest::TearDown();
    }
    // Sleeps a real millisecond for each frame, so a fetch gets at least ten seconds before this
    // gives up waiting.
    static bool Result(const Task<bool>& fetch) {
        for (int i = 0; !fetch.IsDone() && i < 10'000; ++i) usleep(1000), RunFrames(1);
        return fetch.Result();
    }
};

TEST_F(OnlineTimeTest, TheFirstValidAnswerCounts) {
    TimeServer silent([] { return ""; }), old([] { return Answer(DateTime(2023, 12, 31)); }), cut([] { return "short"; });
    // Declared before the server that reads it, so that it outlives that server's thread.
    std::atomic<bool> oldWasHeard = false;
    TimeServer right([&] {
        while (!oldWasHeard) usleep(1000);
        return Answer(kToday);
    });
    time.serverList = {silent.name, old.name, cut.name, right.name, "no such host"};
    int told = 0;
    Handler<> listener([&] { ++told; });
    Quenbrel::Common::EventManager::OnOnlineTimeFetch += listener;
    EXPECT_GT(time.SecondsSinceLastFetch(), 1000);

    LogCapture log;
    Task<bool> fetch = time.AsyncFetchOnlineTime();
    // Asked while the first fetch is under way. The counts below stay at 1, so the second call
    // neither asks the servers again nor tells the listeners twice.
    time.AsyncFetchOnlineTime();
    // Waits for the log line that refuses the old date. Only then may the right server answer,
    // which proves that a refused answer doesn't end the fetch.
    for (int i = 0; log.messages.empty() && i < 3000; ++i) usleep(1000), RunFrames(1);
    // Set even when no line came, or the right server's thread would never leave its loop and the
    // test would hang.
    oldWasHeard = true;
    EXPECT_TRUE(Result(fetch));
    Quenbrel::Common::EventManager::OnOnlineTimeFetch -= listener;
    EXPECT_EQ(told, 1);
    EXPECT_EQ(log.messages, std::vector<std::string>{"Time fetched but it's before than 2024"});
    EXPECT_EQ(right.asked, 1);
    EXPECT_TRUE(right.rightlyAsked);

    EXPECT_GE(time.Now(), kToday);
    EXPECT_LT(time.Now(), kToday + TimeSpan(0, 0, 20));
    EXPECT_EQ(Preferences::GetInt64("ot_d"), time.difference.Ticks());
    EXPECT_LT(time.SecondsSinceLastFetch(), 1);
    // An hour ahead in online time must be an hour ahead on the device, although the two clocks
    // are years apart here.
    const DateTime later = time.Now() + TimeSpan(1, 0, 0);
    EXPECT_EQ(time.ToDeviceTime(later) - DateTime::Now(), TimeSpan(1, 0, 0));
    EXPECT_TRUE(time.WaitUntilFetchInitial(false).IsDone());
}

TEST_F(OnlineTimeTest, HalfTheRoundTripIsAdded) {
    TimeServer slow([] { return usleep(200'000), Answer(kToday); });
    time.serverList = {slow.name};
    // Taken from the real clock, as the one driven by hand hardly moves during the fetch.
    const auto began = std::chrono::steady_clock::now();
    EXPECT_TRUE(Result(time.AsyncFetchOnlineTime()));
    const double passed = std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    const double added = (time.Now() - kToday).TotalSeconds();
    // The trip takes at least 0.2 seconds, so half of it is at least 0.1, less a millisecond of
    // tolerance. If the trip takes 0.2 and the whole wait 0.201, the result must lie between 0.099
    // and 0.102, which adding nothing or the whole trip would miss.
    EXPECT_GT(added, 0.099);
    EXPECT_LT(added, passed - 0.099);
}

TEST_F(OnlineTimeTest, WithoutAnAnswerTheTimeStays) {
    TimeServer cut([] { return "short"; });
    time.serverList = {cut.name};
    // Init reads this difference back, and the failed fetch must leave it as it is.
    Preferences::SetInt64("ot_d", 5 * TimeSpan::kDay);
    time.Init();
    EXPECT_EQ(time.Now(), DeviceClock::Now() + TimeSpan::FromDays(5));
    EXPECT_FALSE(Result(time.AsyncFetchOnlineTime()));
    EXPECT_EQ(time.difference, TimeSpan::FromDays(5));

    // With nobody to ask, the fetch still ends, and ends in failure.
    time.serverList = {};
    EXPECT_FALSE(Result(time.AsyncFetchOnlineTime()));
}

TEST_F(OnlineTimeTest, TheDeviceClockDoesNotFollowTheDate) {
    std::string boot;
    // Linux gives each boot a new id, which tells whether a saved boot time still belongs to this
    // boot.
    std::getline(std::ifstream("/proc/sys/kernel/random/boot_id"), boot);
    timespec sinceBoot{};
    clock_gettime(CLOCK_BOOTTIME, &sinceBoot);
    // An earlier run of today has seen another date than the device shows now.
    Preferences::SetText("device_boot", boot);
    // The saved moment of the boot is noon less the time since then. After 1000 seconds of running
    // it is 11:43:20, and adding the 1000 seconds gives noon of kToday again, not the date set in
    // SetUp. Dropping the nanoseconds makes the boot slightly late, so the result can't fall
    // before kToday.
    Preferences::SetInt64("device_boot_time", (kToday - TimeSpan(sinceBoot.tv_sec * TimeSpan::kSecond)).Ticks());
    Clocks::DriveByHand(0);
    const TimeSpan since = DeviceClock::Now() - kToday;
    EXPECT_GE(since, TimeSpan());
    EXPECT_LT(since, TimeSpan(0, 1, 0));
    usleep(20'000);
    EXPECT_GE(DeviceClock::Now() - kToday - since, TimeSpan::FromMilliseconds(20));
}

TEST(Network, TellsAddressesApart) {
    auto address = [](const char* text) { return *IpAddress::Parse(text); };
    for (const char* text : {"10.1.2.3", "172.16.0.1", "172.31.255.255", "192.168.0.1"})
        EXPECT_TRUE(IPHelper::IsPrivateIp(address(text))) << text;
    // The neighbours of the private ranges: 172.15 and 172.32 lie just outside 172.16 to 172.31.
    for (const char* text : {"172.15.0.1", "172.32.0.1", "192.169.0.1", "8.8.8.8"})
        EXPECT_FALSE(IPHelper::IsPrivateIp(address(text))) << text;
    for (const char* text : {"127.0.0.1", "0.0.0.0", "::", "::1"}) EXPECT_TRUE(IPHelper::IsLocal(address(text))) << text;
    EXPECT_FALSE(IPHelper::IsLocal(address("127.0.0.2")));
    EXPECT_THROW(IPHelper::IsLocal({}), std::invalid_argument);
}

TEST(Network, ReadsTheValuesOfAnAddress) {
    auto text = [](std::string_view address) {
        std::string all;
        for (const auto& [name, value] : UriHelper::ParseQueryString(address)) all += name + "=" + value + ";";
        return all;
    };
    // Reading stops at the #, so d is not found, and %20 is left encoded.
    EXPECT_EQ(text("https://example.com/list?a=1&b.c=x%20y#z?d=4"), "a=1;b.c=x%20y;");
    // A name that begins with a dot, an empty value and a name without = are left out. The first =
    // divides name from value, so d gets "e=f".
    EXPECT_EQ(text("/list?.a=1&b=&c&d=e=f"), "d=e=f;");
    EXPECT_EQ(text("https://example.com"), "");
    EXPECT_THROW(text("?a=1&a=2"), std::invalid_argument);
}

}  // namespace
