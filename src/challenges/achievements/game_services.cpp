/*
 * Takes note of progress at any time and passes it on when a platform is there and signed in. Each
 * catalogue entry has a slot at the same index, holding the best value and a flag for what is
 * still to be sent. Setting progress or submitting a score raises the flag, and Flush lowers it
 * and sends. Creating the platform or signing in flags all progress made so far once more, so that
 * nothing noted earlier is left out.
 */
#include "challenges/achievements/game_services.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/text/words.h"

namespace {

template <class Value>
struct Reported {
    Value best = 0;
    bool dirty = false;
};

struct ServicesState {
    std::unique_ptr<IGameServicesPlatform> platform;
    std::array<Reported<double>, GameServicesCatalog::Achievements.size()> achievements;
    std::array<Reported<int64_t>, GameServicesCatalog::Leaderboards.size()> leaderboards;
};
// Its destructor does not run at exit, so a flush made while the program is ending still finds the
// state.
[[clang::no_destroy]] ServicesState services;

// An error from the platform is logged and goes no further, so a failed report does not stop the
// rest of a flush.
void TryToReport(const std::function<void()>& report) {
    try {
        report();
    } catch (const std::exception& error) {
        LogError(error.what());
    }
}

// The flag is lowered before the store id is looked up, so an entry that this store has no id for
// is passed over once, not at each flush. All changed achievements go in one call, and an error
// there concerns the whole batch.
void FlushAchievements(IGameServicesPlatform& platform) {
    List<AchievementProgress> changed;
    for (size_t i = 0; i < services.achievements.size(); ++i) {
        if (!std::exchange(services.achievements[i].dirty, false)) continue;
        const AchievementDefinition& definition = GameServicesCatalog::Achievements[i];
        const std::string id = GameServicesCatalog::StoreId(platform.Store(), definition.Key);
        if (!id.empty()) changed.push_back(definition.ToProgress(id, services.achievements[i].best));
    }
    if (!changed.empty()) TryToReport([&] { platform.ReportAchievements(changed); });
}

void FlushLeaderboards(IGameServicesPlatform& platform) {
    for (size_t i = 0; i < services.leaderboards.size(); ++i) {
        if (!std::exchange(services.leaderboards[i].dirty, false)) continue;
        const std::string id = GameServicesCatalog::StoreId(platform.Store(), GameServicesCatalog::Leaderboards[i].Key);
        // Each score has its own guard, so one that fails does not keep the others from being
        // sent.
        if (!id.empty()) TryToReport([&] { platform.SubmitScore(id, services.leaderboards[i].best); });
    }
}

// Entries still at zero are left out, so a new player's sign-in does not send a list of empty
// progress.
void ResendAll() {
    for (size_t i = 0; i < services.achievements.size(); ++i)
        services.achievements[i].dirty = GameServicesCatalog::Achievements[i].PercentOf(services.achievements[i].best) > 0;
    for (Reported<int64_t>& score : services.leaderboards) score.dirty = score.best > 0;
    GameServices::Flush();
}

const AtStart createPlatform(StartMoment::AfterFirstScene, GameServices::CreatePlatform);

}  // namespace

void LogOnlyGameServicesPlatform::ReportAchievements(const List<AchievementProgress>& achievements) {
    for (const AchievementProgress& achievement : achievements) pending.push_back(achievement.ToText());
}

void LogOnlyGameServicesPlatform::SubmitScore(const std::string& leaderboardId, int64_t score) {
    pending.push_back(Format("{0} = {1}", leaderboardId, score));
}

void LogOnlyGameServicesPlatform::EndOfReports() {
    // The exchange empties the list as it is logged, so the next flush starts with a new line.
    if (!pending.empty()) LogInfo("[GameServices] (no platform) " + Join(std::exchange(pending, {}), ", "));
}

// An unknown key is passed on with 0, which leaves the error message to SetProgress. A known one
// gets its full step count, so it stands at 100 percent.
void GameServices::Achievements::Unlock(std::string_view key) {
    const int index = GameServicesCatalog::IndexOfAchievement(key);
    SetProgress(key, index < 0 ? 0 : GameServicesCatalog::Achievements[static_cast<size_t>(index)].TotalSteps);
}

void GameServices::Achievements::SetProgress(std::string_view key, double value) {
    const int index = GameServicesCatalog::IndexOfAchievement(key);
    if (index < 0)
        return LogError(
            Format("[GameServices] Unknown achievement key '{0}' (Documentation/GameServices/achievements.csv).", key));
    const AchievementDefinition& definition = GameServicesCatalog::Achievements[static_cast<size_t>(index)];
    Reported<double>& reported = services.achievements[static_cast<size_t>(index)];
    // Written this way round, the test also turns away a NaN, which would otherwise stay as the
    // best value for good.
    if (!(value > reported.best)) return;
    // The flag follows the percentage, not the value: going from 150 to 160 of 150 steps stays at
    // 100 percent and sends nothing. The |= keeps a flag that an earlier call raised and no flush
    // has sent yet.
    reported.dirty |= definition.PercentOf(value) > definition.PercentOf(reported.best);
    reported.best = value;
}

void GameServices::Leaderboards::Submit(std::string_view key, int64_t value) {
    const int index = GameServicesCatalog::IndexOfLeaderboard(key);
    if (index < 0)
        return LogError(
            Format("[GameServices] Unknown leaderboard key '{0}' (Documentation/GameServices/leaderboards.csv).", key));
    Reported<int64_t>& reported = services.leaderboards[static_cast<size_t>(index)];
    if (value > reported.best) reported = {value, true};
}

void GameServices::Flush() {
    // Returning before any flag is touched keeps the notes waiting for a later flush.
    if (!services.platform || !services.platform->IsSignedIn()) return;
    FlushAchievements(*services.platform);
    FlushLeaderboards(*services.platform);
    services.platform->EndOfReports();
}

void GameServices::NotifySignedIn() {
    LogInfo("[GameServices] Signed in, sending all progress.");
    ResendAll();
}

// A second call does nothing. If there is no factory, or it throws or returns null, the log-only
// platform steps in, so there is a platform from here on.
void GameServices::CreatePlatform() {
    if (services.platform) return;
    if (PlatformFactory) TryToReport([] { services.platform = PlatformFactory(); });
    if (!services.platform) services.platform = std::make_unique<LogOnlyGameServicesPlatform>();
    LogInfo(Format("[GameServices] Platform: {0}.", services.platform->Store()));
    ResendAll();
}

// Drops the platform along with the progress, so CreatePlatform has to run again. PlatformFactory
// is kept.
void GameServices::ResetStatics() { services = {}; }
