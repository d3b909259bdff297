/*
 * Stands in for the analytics, crash report and attribution services by noting what they are told.
 * Two of the classes note each call directly. The other three send their events through
 * GatedStandIn, which notes a call while its gate is open and keeps or drops it while it is
 * closed. What opens the gate differs: a submission switch, the player's consent or the start of
 * the service.
 */
#include "engine/services/analytics.h"

#include "engine/services/stand_in.h"
#include "engine/storage/encoding.h"

namespace {

Json NamedValue(const std::string& name, const std::string& value) {
    return Json::MakeObject({{"name", name}, {"value", value}});
}

// A stand-in that sends nothing while it is closed.
class GatedStandIn : protected StandIn {
protected:
    using StandIn::StandIn;
    // While closed, the first 512 calls are kept if the gate keeps at all; after that the new ones
    // are lost, not the oldest.
    void Send(std::string call, Json with) {
        if (open) Note(call, with);
        else if (keeps && kept.size() < kMostKept) kept.emplace_back(std::move(call), std::move(with));
    }
    void SetGate(bool nowOpen, bool keepWhileClosed) {
        open = nowOpen;
        keeps = keepWhileClosed;
        // Each kept call goes through Send again under the new setting: it is noted if open, kept
        // again if closed but keeping, and dropped otherwise. The list is emptied first, since
        // Send may add to it during the loop.
        for (auto& [call, with] : std::exchange(kept, {})) Send(std::move(call), std::move(with));
    }
    // An id that the service has given this installation.
    std::string OwnId() const {
        // Made at the first request and remembered, so that later calls get the same id.
        if (!Remembered("id").IsText()) Remember("id", RandomId());
        return Remembered("id").AsText();
    }

private:
    static constexpr size_t kMostKept = 512;
    // Closed but keeping, so that calls before the first SetGate wait for it.
    bool open = false, keeps = true;
    std::vector<std::pair<std::string, Json>> kept;
};

// Has no gate: consent and collection settings are noted like the events and hold none of them
// back.
class LocalAnalytics : public Analytics, StandIn {
public:
    LocalAnalytics() : StandIn("analytics") {}
    void SetConsent(const std::vector<std::pair<std::string, bool>>& grantedByType) override {
        Json types;
        for (const auto& [type, granted] : grantedByType) types.Set(type, granted ? "granted" : "denied");
        Note("SetConsent", types);
    }
    void SetCollectionEnabled(bool on) override { Note("SetCollectionEnabled", on); }
    // The event's own name stands as the call in the note.
    void LogEvent(const std::string& name, Json parameters) override { Note(name, parameters); }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        Note("SetUserProperty", NamedValue(name, value));
    }
    void SetUserId(const std::string& id) override { Note("SetUserId", id); }
};
const Analytics::Default<LocalAnalytics> localAnalytics;

class LocalCrashReports : public CrashReports, StandIn {
public:
    LocalCrashReports() : StandIn("crashReports") {}
    void Log(const std::string& line) override { Note("Log", line); }
    void SetKey(const std::string& name, const std::string& value) override { Note("SetKey", NamedValue(name, value)); }
    void SetUserId(const std::string& id) override { Note("SetUserId", id); }
    void LogException(const std::string& message) override { Note("LogException", message); }
};
const CrashReports::Default<LocalCrashReports> localCrashReports;

class LocalDesignAnalytics : public DesignAnalytics, GatedStandIn {
public:
    LocalDesignAnalytics() : GatedStandIn("designAnalytics") {}
    void Initialise() override { Note("Initialise"); }
    void SetSubmission(bool on, bool keepWhileOff) override {
        // Noted past the gate, so that it shows even when it closes, and ahead of the kept calls
        // that it lets out.
        Note("SetSubmission", Json::MakeObject({{"on", on}, {"keepWhileOff", keepWhileOff}}));
        SetGate(on, keepWhileOff);
    }
    void SetUserId(const std::string& id) override { Send("SetUserId", id); }
    void SetGlobalFields(Json fields) override { Send("SetGlobalFields", std::move(fields)); }
    void LogEvent(const std::string& id, Json fields) override { Send(id, std::move(fields)); }
};
const DesignAnalytics::Default<LocalDesignAnalytics> localDesignAnalytics;

class LocalPlatformAnalytics : public PlatformAnalytics, GatedStandIn {
public:
    // Without consent nothing is kept: a Record before SetConsent(true) is lost, and only those
    // after it are noted.
    LocalPlatformAnalytics() : GatedStandIn("platformAnalytics") { SetGate(false, false); }
    bool IsInitialised() const override { return initialised; }
    Task<> Initialise() override {
        co_await Answer("Initialise");
        initialised = true;
    }
    void SetConsent(bool granted) override {
        Note("SetConsent", granted);
        SetGate(granted, false);
    }
    std::string UserId() const override { return OwnId(); }
    void Record(const std::string& name, Json parameters) override { Send(name, std::move(parameters)); }
    // Goes through the gate too, so without consent it leaves no note.
    void Flush() override { Send("Flush", {}); }

private:
    bool initialised = false;
};
const PlatformAnalytics::Default<LocalPlatformAnalytics> localPlatformAnalytics;

// "attribution": { "source": { "network": "Organic", "campaign": "", "adgroup": "", "creative": "", "tracker": "" } }
class LocalAttribution : public InstallAttribution, GatedStandIn {
public:
    LocalAttribution() : GatedStandIn("attribution") {}
    void Start(const std::string&, Listener) override {  // what the device file says does not change during a run
        Note("Start");
        // Lets out what was kept since construction, in its order and after the "Start" note.
        SetGate(true, false);
    }
    Task<std::optional<Source>> Current() override {
        co_await Answer("Current");
        const Json& source = Facts()["source"];
        // Without a source object there is no answer to give; in one, a missing field becomes an
        // empty text.
        if (!source.IsObject()) co_return std::nullopt;
        co_return Source{source.Get("network", ""), source.Get("campaign", ""), source.Get("adgroup", ""),
                         source.Get("creative", ""), source.Get("tracker", "")};
    }
    Task<std::string> DeviceId() override {
        co_await Answer("DeviceId");
        co_return OwnId();
    }
    void SetSharing(const std::string& partner, Json options) override {
        Send("SetSharing", Json::MakeObject({{partner, std::move(options)}}));
    }
    void Track(const std::string& eventToken, Json parameters) override {
        Send("Track", Json::MakeObject({{"event", eventToken}, {"parameters", std::move(parameters)}}));
    }
    void TrackAdRevenue(Json revenue) override { Send("TrackAdRevenue", std::move(revenue)); }
};
const InstallAttribution::Default<LocalAttribution> localAttribution;

}  // namespace
