// Where the game reports what happens in it. Every report goes to all sinks, in their order; what a service may hear under the
// player's consent is the sink's business. The reports that only pass through stand in analytics_notices.h.
//
//     if (auto analytics = AnalyticsManager::Instance()) analytics->LogSession(3);
#pragma once

#include "engine/events/event.h"
#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "services/analytics/analytics_notices.h"

struct AnalyticItemRecord;
struct AnalyticItemSource;
class AnalyticsController_Base;
class AnalyticsEvent;
class AnalyticsVariables_SO;
class BoolVariable;

class AnalyticsManager : public Component, public AnalyticsNotices {
public:
    using Texts = std::vector<std::pair<std::string, std::string>>;  // by name, in a fixed order
    struct RaceEntry {
        std::string entry;            // "map", "next" or "retry"
        float requestedRealtime = 0;  // s, by Time::Real
    };

    Ref<AnalyticsVariables_SO> analyticsVariables;
    Ref<BoolVariable> isFirebaseInitialized, orvanAnalyticsConsentDone;
    std::string ActiveRaceId;  // of the run in progress: its recorder sets and clears it
    std::string LastScreen;    // or pop-up

    static Ref<AnalyticsManager> Instance();  // empty before the start of the game
    static Event<const AnalyticsEvent&> SchemaEventLogged;

    void Init();
    void OnDisable();
    void AddSink(Ref<AnalyticsController_Base> sink);  // behind those of Init

    // The schema's events and properties
    void Log(const AnalyticsEvent& event);
    void SetUserProperty(Text name, Text value);  // sent only when it has changed
    void SetUserProperty(Text name, int value);
    const std::map<std::string, std::string>& UserProperties() const { return userProperties; }
    void RefreshSessionUserProperties(int sessionCount);
    void RefreshSettingsUserProperties();
    void RefreshRemoteConfigUserProperties();
    void SetCurrencyUserProperty(LocalCurrencyType type);
    bool TryMarkOnce(Text key);  // true the first time, also over restarts

    static bool LogToConsole();
    static void SetLogToConsole(bool on);
    static std::string BuildType();
    static float SecondsSinceBoot();
    static bool IsFirstSceneActive();
    static std::string CurrencyName(LocalCurrencyType type);         // "cash"
    static std::string Clip(std::string_view value, int maxLength);  // in 16-bit units, as the schema counts

    // Economy
    void LogCurrencyEarn(LocalCurrencyType type, double value, const AnalyticItemSource* source);
    void LogCurrencySpend(LocalCurrencyType type, double value, const AnalyticItemRecord& record);
    void LogInsufficientFunds(Text place, Text itemId, LocalCurrencyType currencyType, double needed);
    void LogFuelEmpty(Text place, double needed);
    void LogUpgradePurchase(Text carId, Text part, int levelBefore, int levelAfter, double vehiclePointBefore,
                            double vehiclePointAfter, double cost, LocalCurrencyType currencyType, int timerSeconds);
    void LogUpgradePart(CarUpgradeType type, Text carId, int stage);
    void LogCarUnlocked(Text carId, Text carClass, Text channel, double price, Text currency);
    void CarReadyToUnlock(Text carID, Text adjustEventId, const AnalyticItemSource& source);
    void LogProgress(Text kind, Text target, int value);

    // Races
    void LogRaceStart(Text raceCategoryId, int trackNumber);
    void LogRaceStart(Text carId, CarClass carClassOfRace, CarClass carClass, GameMode gameMode, Text trackName,
                      Text raceCategoryId, int trackNumber, Difficulty difficulty, Text source, float difficultyDifference,
                      int raceCount, int raceCountGameMode, int raceCountRaceSo, float personalSkill);
    void LogRaceStateDifficulty(Text raceCategoryId, int trackNumber, Difficulty difficulty, AnalyticsRaceState state);
    void LogRaceFinished(const RaceFinishedInfo& info);
    void LogCheckpoint(int checkpointIndex, Text additiveSceneName);
    void LogConsecutiveFails();
    void LogCareerProgression(CarClass carClass, std::array<int, 5> raceCounts, std::array<int, 3> raceIndexes);
    void LogCareerRaceUnlocked(CarClass carClass);
    void LogCategoryUnlocked(CarClass carClass, Text raceCategoryId, AnalyticsRaceCategoryState state);
    void RememberRaceEntry(Text source);
    std::optional<RaceEntry> TakeRaceEntry();

    // The card before a race: one event for each time that it was open
    void BeginRaceCard(Text race);
    void MarkRaceCardCarChanged();
    void MarkRaceCardBlocked(Text blocked);
    void EndRaceCard(Text outcome);
    static AnalyticsEvent BuildRaceCard(Text race, Text outcome, float viewSeconds, bool carChanged, Text blocked);

    // Adverts
    void LogAdsFlow(Text placement, Text adFormat, Text state, Text reason = {});
    void LogAdsFail(Text source, Text adFormat, Text errorCode, Text message, Text info, Text network, Text adId);
    void LogAds(Text adPlatform, Text adNetwork, Text adSpaceId, Text adFormat, Text adCurrency, double adRevenue, AdType adType,
                Text adSource);
    void LogMemoryUsage(Text source);

    // The player and his settings
    void LogSession(int sessionCount);
    void LogPlayedVersions(const List<std::string>& versions);
    void LogUnlockAchievement(Text achievementName);
    void BeginSettingsEdit();
    void EndSettingsEdit();  // one event for each setting that has changed since
    Texts SettingsSnapshot() const;
    void LogGraphics(QualitySettings quality);
    void LogLanguage(Text language);
    void LogSelectedControlType(CarControlSettingType type);

    // Tutorial
    void LogTutorialStart(Text groupId, Text stepId);
    void LogTutorialComplete(Text groupId, Text stepId);
    void LogTutorialCompleted();
    void LogMainTutorialStepsStartEvent();
    void LogMainTutorialStepsDoneEvent();

    // Screens
    using AnalyticsNotices::LogButtonClick;
    void LogButtonClick(AnalyticsScreenType screen, Text buttonName);
    void LogView(Text viewName);
    void LogPopup(Text popupName);
    void LogScene(Text sceneName);
    void LogStoreOpen(Text place, Text trigger);
    void LogStoreClosed();
    void LogDesignEvent(const List<std::string>& parts);

    // The start, services, crash reports
    // The same answer is reported only once, unless a form took part: `cmp` is another text than "none" then.
    void LogConsent(Text geo, bool granted, Text att, Text cmp, float waitSeconds);
    void RememberConsentHold(float seconds);
    void RememberRemoteFetch(Text step, float seconds);
    void LogRemoteFetch(Text step, float seconds);  // since the fetch of remote values began
    void LogAttribution(Text network, Text campaign, Text adgroup, Text creative, Text tracker, Text adid);
    void LogInternetConnection();
    void AddAttribute(Text attribute, Text value);
    void AddLog(Text log);
    void AddException(const std::exception& exception);

private:
    struct OpenRaceCard {
        std::string race;
        double openedAt = 0;  // s, real
        bool carChanged = false;
        std::string blocked;
    };
    struct BootTimes {  // s
        float consentWait = 0, consentHold = 0, remoteFetch = 0;
        std::optional<std::string> remoteFetchStep;
    };
    struct StoreVisit {
        std::string place, trigger;
    };

    void Pass(std::string_view notice, Arguments arguments = {}) override;
    template <class Hook, class... Given>
    void Tell(Hook hook, const Given&... given);  // all sinks
    void LogTutorialStep(Text groupId, Text stepId, bool complete);
    void SetLanguageUserProperty();
    void ListenToHubs();
    void OnSignedIn(int64_t accountId);
    void OnCurrencyEarn(LocalCurrencyType type, double value, AnalyticItemSource source);
    void OnCurrencySpend(LocalCurrencyType type, double value, AnalyticItemRecord record);
    void OnCurrencyChange(LocalCurrencyType type, double difference);
    void OnPlayerLevelUp(int level);
    void OnPlayerEarnedXp(float xp);
    void OnRemoteConfigFetch(bool fetched);
    void OnSceneReadyToPlay();
    void OnPause(bool paused);
    void OnQuit();

    List<Ref<AnalyticsController_Base>> _analyticsControllers;
    Subscriptions subscriptions{this};
    std::map<std::string, std::string> userProperties;
    std::string lastAdsPlacement;
    BootTimes boot;
    std::optional<OpenRaceCard> raceCard;
    std::optional<RaceEntry> pendingRaceEntry;
    std::optional<Texts> settingsBefore;
    std::optional<StoreVisit> storeVisit;
};
