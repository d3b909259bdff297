// The time that the game goes by: the device's clock, put right by servers in the network. Whoever sets the device's date gains
// nothing by it. It is UTC.
#pragma once

#include "engine/network/address.h"
#include "engine/text/date_time.h"

class OnlineTime {
public:
    static OnlineTime& Instance();

    void Init();  // takes up what an earlier run has learned, and asks the servers
    DateTime Now() const;
    DateTime ToDeviceTime(DateTime onlineTime) const;  // what the device's own clock shows at that moment
    double SecondsSinceLastFetch() const;              // very many before the first

    // Asks the servers, or joins those who wait for them already. Tells whether one has answered.
    Task<bool> AsyncFetchOnlineTime();
    // Waits for the first answer of this run for at most 3.25 s, while one is on its way. Who does not join the running
    // fetch asks once more, without effect on the time, and gets its error.
    Task<> WaitUntilFetchInitial(bool joinRunningFetch);

    TimeSpan difference;  // from the device's clock
    std::vector<std::string> serverList;

private:
    OnlineTime();
    Task<bool> FetchOnlineTimeInternal();
    // The difference that they tell; none without a valid answer.
    Task<std::optional<TimeSpan>> AskAllServers();
    Task<std::optional<TimeSpan>> AskServer(std::string server);
    Task<std::optional<IpEndPoint>> FindServer(std::string server);

    std::map<std::string, IpEndPoint> known;  // that have answered
    DateTime lastFetch;
    Task<bool> fetch;  // the last one
};
