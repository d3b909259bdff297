/*
 * Works out how far the device's clock is from network time and keeps that distance in difference,
 * so Now() needs no network. Init takes up the saved distance and starts a fetch.
 * FetchOnlineTimeInternal awaits AskAllServers, which runs one AskServer for each listed server
 * and takes the first valid result. A successful fetch replaces difference, saves it and raises
 * OnlineTimeFetch. Addresses that gave a valid answer stay in known until a whole round fails.
 */
#include "foundation/time/online_time.h"

#include "engine/core/log.h"
#include "engine/math/numbers.h"
#include "engine/network/udp.h"
#include "engine/storage/preferences.h"
#include "engine/text/parse.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/helpers/settings.h"
#include "foundation/time/device_clock.h"

namespace {

constexpr double kNameTimeout = 3, kAnswerTimeout = 4;  // s, for each server
// Shorter than kAnswerTimeout, so a wait can end while a query is still running.
constexpr double kPatience = 3.25;                      // s, of the start of the game
constexpr const char* kDifference = "ot_d";             // 100 ns, in the preferences

// Reads four bytes, highest first: 00 00 01 02 gives 258. The cast keeps a byte from 0x80 up from
// being sign-extended over the bytes before it. The caller makes sure that at + 4 lies within
// bytes.
uint32_t NumberAt(const std::string& bytes, size_t at) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | static_cast<uint8_t>(bytes[at + i]);
    return number;
}

int64_t Ticks(UdpSocket::Moment::duration time) {
    return std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, TimeSpan::kSecond>>>(time).count();
}

// Takes host by value because the coroutine outlives the temporary that FindServer passes. A
// failed lookup and a host without an IPv4 address both give nullopt.
Task<std::optional<IpAddress>> FindIpv4(std::string host) {
    try {
        for (const IpAddress& address : co_await Network::LookUp(host))
            if (address.IsIpv4()) co_return address;
    } catch (const NetworkError&) {
    }
    co_return std::nullopt;
}

}  // namespace

OnlineTime& OnlineTime::Instance() {
    static OnlineTime& instance = *new OnlineTime;  // queries may still run when the program ends
    return instance;
}

OnlineTime::OnlineTime() {
    const Json& servers = Setting("timeServers");
    if (servers.IsArray())
        for (const Json& server : servers.Items()) serverList.push_back(server.AsText());
    else LogError("The settings name no timeServers");
}

void OnlineTime::Init() {
    difference = TimeSpan(Preferences::GetInt64(kDifference));
    AsyncFetchOnlineTime();
}

DateTime OnlineTime::Now() const { return DeviceClock::Now() + difference; }
// Lays the distance to that moment onto the date the device shows: if Now() is 12:00 and the
// device shows 15:02, an onlineTime of 12:10 becomes 15:12.
DateTime OnlineTime::ToDeviceTime(DateTime onlineTime) const { return DateTime::Now() + (onlineTime - Now()); }
double OnlineTime::SecondsSinceLastFetch() const { return (DateTime::UtcNow() - lastFetch).TotalSeconds(); }

Task<bool> OnlineTime::AsyncFetchOnlineTime() {
    // Callers share a fetch that is still running; a finished one is replaced, even if it
    // succeeded.
    if (!fetch || fetch.IsDone()) fetch = FetchOnlineTimeInternal();
    return fetch;
}

Task<bool> OnlineTime::FetchOnlineTimeInternal() {
    const std::optional<TimeSpan> answer = co_await AskAllServers();
    // After a failed round the earlier difference stays in force.
    if (!answer) co_return false;
    difference = *answer;
    lastFetch = DateTime::UtcNow();
    Preferences::SetInt64(kDifference, difference.Ticks());
    // Comes after the new values are set, so a listener that calls Now() gets the corrected time.
    Quenbrel::Common::EventManager::OnlineTimeFetch();
    co_return true;
}

// The first valid answer wins. What the others say later is heard by nobody.
Task<std::optional<TimeSpan>> OnlineTime::AskAllServers() {
    std::vector<Task<std::optional<TimeSpan>>> queries;
    for (const std::string& server : serverList) queries.push_back(AskServer(server));
    while (!queries.empty()) {
        // Searches afresh at each use, since erase makes earlier iterators invalid.
        auto next = [&] {
            return std::find_if(queries.begin(), queries.end(), [](const auto& query) { return query.IsDone(); });
        };
        co_await Until([&] { return next() != queries.end(); });
        if (std::optional<TimeSpan> answer = next()->Result()) co_return answer;
        queries.erase(next());
    }
    // No server gave a valid answer, so the next round looks up the names again instead of reusing
    // old addresses.
    known.clear();
    co_return std::nullopt;
}

Task<std::optional<TimeSpan>> OnlineTime::AskServer(std::string server) {
    try {
        const std::optional<IpEndPoint> place = co_await FindServer(server);
        if (!place) co_return std::nullopt;
        UdpSocket socket(*place);
        std::string question(48, '\0');
        question[0] = 0x1B;  // a client that speaks version 3
        const UdpSocket::Moment sent = co_await socket.Send(question, kAnswerTimeout);
        const UdpSocket::Datagram answer = co_await socket.Receive(question.size(), kAnswerTimeout);
        // The numbers below are read from bytes 40 to 47, so a shorter answer cannot be used.
        if (answer.bytes.size() < question.size()) co_return std::nullopt;

        // Whole seconds since 1900 and a 32-bit fraction of a second. A fraction of 0x80000000
        // becomes 5,000,000 ticks, half a second; 64 bits hold the product before the shift.
        const int64_t seconds = NumberAt(answer.bytes, 40), fraction = NumberAt(answer.bytes, 44);
        // Half of the round trip is added for the way back: 80 ms between sending and receiving
        // add 40 ms.
        const DateTime time = DateTime(1900, 1, 1) +
                              TimeSpan(seconds * TimeSpan::kSecond + (fraction * TimeSpan::kSecond >> 32)) +
                              TimeSpan(Ticks(answer.at - sent) / 2);
        if (time.Year() <= 2023) {
            LogError("Time fetched but it's before than 2024");
            co_return std::nullopt;
        }
        known.emplace(server, *place);
        // The answer came in a while ago: a frame can take long when the game starts.
        co_return time + TimeSpan(Ticks(std::chrono::steady_clock::now() - answer.at)) - DeviceClock::Now();
    } catch (const NetworkError&) {
        co_return std::nullopt;
    }
}

Task<std::optional<IpEndPoint>> OnlineTime::FindServer(std::string server) {
    if (auto found = known.find(server); found != known.end()) co_return found->second;
    const size_t colon = server.find(':');
    // "host:1234" gives 1234; without a colon or a readable number it is 123, the NTP port.
    const uint16_t port = colon == server.npos ? 123 : ParseInteger<uint16_t>(server.substr(colon + 1)).value_or(123);
    const Task<std::optional<IpAddress>> address = FindIpv4(server.substr(0, colon));
    const double until = Time::Real() + kNameTimeout;
    co_await Until([=] { return address.IsDone() || Time::Real() >= until; });
    if (!address.IsDone() || !address.Result()) co_return std::nullopt;
    co_return IpEndPoint{*address.Result(), port};
}

Task<> OnlineTime::WaitUntilFetchInitial(bool joinRunningFetch) {
    // Nothing to wait for: this run has its answer already, or no fetch is under way.
    if (lastFetch != DateTime() || !fetch || fetch.IsDone()) co_return;
    if (joinRunningFetch) {
        const double until = Time::Real() + kPatience;
        // Running out of patience is no error here, and the caller is not told of it.
        co_await Until([this, until] { return fetch.IsDone() || Time::Real() >= until; });
        co_return;
    }
    const Task<std::optional<TimeSpan>> own = AskAllServers();
    const double until = Time::Now() + kPatience;
    co_await Until([=] { return own.IsDone() || Time::Now() >= until; });
    if (!own.IsDone()) throw std::runtime_error("The time servers take too long.");
    if (!own.Result()) throw std::runtime_error("Failed to fetch online time from all servers.");
}
