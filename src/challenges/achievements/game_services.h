// Keeps the best value of each achievement and leaderboard of this run, and sends the platform what has changed.
#pragma once

#include "challenges/achievements/game_services_catalog.h"
#include "engine/core/list.h"

class IGameServicesPlatform {
public:
    virtual ~IGameServicesPlatform() = default;
    virtual GameServicesStore Store() const = 0;
    virtual bool IsSignedIn() const = 0;
    virtual void ReportAchievements(const List<AchievementProgress>& achievements) = 0;
    virtual void SubmitScore(const std::string& leaderboardId, int64_t score) = 0;
    virtual void EndOfReports() {}
};

// Where there is no platform: one line of the log for each flush.
class LogOnlyGameServicesPlatform : public IGameServicesPlatform {
public:
    GameServicesStore Store() const override { return GameServicesStore::None; }
    bool IsSignedIn() const override { return true; }
    void ReportAchievements(const List<AchievementProgress>& achievements) override;
    void SubmitScore(const std::string& leaderboardId, int64_t score) override;
    void EndOfReports() override;

private:
    List<std::string> pending;
};

class GameServices {
public:
    // These only take note.
    struct Achievements {
        static void Unlock(std::string_view key);
        static void SetProgress(std::string_view key, double value);
    };
    struct Leaderboards {
        static void Submit(std::string_view key, int64_t value);
    };
    static void Flush();           // what a platform refuses is not sent again until it grows
    static void NotifySignedIn();  // sends everything

    static inline std::unique_ptr<IGameServicesPlatform> (*PlatformFactory)() = nullptr;  // set before the first scene
    static void CreatePlatform();
    static void ResetStatics();
};
