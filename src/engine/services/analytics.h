// The services that hear what happens in the game. Their stand-ins write to services.log only what a real one would send.
#pragma once

#include "engine/json/json.h"
#include "engine/services/service.h"

// Events with typed parameters, and properties of the player.
class Analytics : public Service<Analytics> {
public:
    virtual void SetConsent(const std::vector<std::pair<std::string, bool>>& grantedByType) = 0;
    virtual void SetCollectionEnabled(bool on) = 0;
    virtual void LogEvent(const std::string& name, Json parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;  // an empty one removes it
};

// What is attached to the report of a crash.
class CrashReports : public Service<CrashReports> {
public:
    virtual void Log(const std::string& line) = 0;
    virtual void SetKey(const std::string& name, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void LogException(const std::string& message) = 0;  // one that the game has survived
};

// Events for those who design the game.
class DesignAnalytics : public Service<DesignAnalytics> {
public:
    virtual void Initialise() = 0;  // it counts the adverts' impressions by itself from then on
    // While it is off, events are kept for later or forgotten.
    virtual void SetSubmission(bool on, bool keepWhileOff) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetGlobalFields(Json fields) = 0;
    virtual void LogEvent(const std::string& id, Json fields = {}) = 0;
};

// The analytics that come with the platform. They record only while the player consents.
class PlatformAnalytics : public Service<PlatformAnalytics> {
public:
    virtual bool IsInitialised() const = 0;
    virtual Task<> Initialise() = 0;
    virtual void SetConsent(bool granted) = 0;
    virtual std::string UserId() const = 0;
    virtual void Record(const std::string& name, Json parameters = {}) = 0;
    virtual void Flush() = 0;
};

// Which advert has brought the player. What it is told before its start waits for that.
class InstallAttribution : public Service<InstallAttribution> {
public:
    struct Source {
        std::string network, campaign, adgroup, creative, tracker;
    };
    using Listener = std::function<void(const std::optional<Source>&)>;

    virtual void Start(const std::string& appToken, Listener onChange) = 0;
    virtual Task<std::optional<Source>> Current() = 0;
    virtual Task<std::string> DeviceId() = 0;
    virtual void SetSharing(const std::string& partner, Json options) = 0;
    virtual void Track(const std::string& eventToken, Json parameters = {}) = 0;
    virtual void TrackAdRevenue(Json revenue) = 0;
};
