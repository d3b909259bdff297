// The reports that only pass through: every sink hears each under its name, with its arguments, in
// AnalyticsController_Base::OnNotice. One line here is all that a new one needs.
#pragma once

#include "engine/text/format.h"
#include "foundation/types/cars.h"
#include "foundation/types/economy.h"
#include "foundation/types/settings.h"
#include "services/analytics/analytics_types.h"

// Gives the game one plain method for each report that needs no work of its own. Each method hands
// a notice name and its arguments, in a fixed order, to the pure virtual Pass, which the deriving
// class implements; no state is kept here and nothing is filtered, so two calls make two notices.
// The name is normally __func__, the bare method name, so renaming a method also renames what the
// receivers hear. LogAdStartRequest and LogGraphicAPI send a literal that differs from their own
// name, and that literal is the one to search for in a receiver.
class AnalyticsNotices {
public:
    using Text = const std::string&;
    using Arguments = std::initializer_list<FormatValue>;

    // Economy
    void LogEconomyCashEarning() { Pass(__func__); }
    void LogEconomyCashSpending() { Pass(__func__); }
    void LogEconomyGoldEarning() { Pass(__func__); }
    void LogEconomyGoldSpending() { Pass(__func__); }
    // The three numbers travel without names, so a receiver knows them only by place: a call with
    // (2, 1, 5) arrives as {2, 1, 5}, chapter first and race last. All three are int, so the
    // compiler won't notice a swap. The three methods below keep the same order.
    void LogChapterEconomyCashEarning(int chapterNo, int bossNo, int raceNo) { Pass(__func__, {chapterNo, bossNo, raceNo}); }
    void LogChapterEconomyCashSpending(int chapterNo, int bossNo, int raceNo) { Pass(__func__, {chapterNo, bossNo, raceNo}); }
    void LogChapterEconomyGoldEarning(int chapterNo, int bossNo, int raceNo) { Pass(__func__, {chapterNo, bossNo, raceNo}); }
    void LogChapterEconomyGoldSpending(int chapterNo, int bossNo, int raceNo) { Pass(__func__, {chapterNo, bossNo, raceNo}); }
    void LogEventTicket(Text eventName, Text source) { Pass(__func__, {eventName, source}); }
    void LogPackPurchase(Text eventId) { Pass(__func__, {eventId}); }
    void LogOfferShow(Text offerName, Text offerPlace) { Pass(__func__, {offerName, offerPlace}); }
    // The two counts stand side by side as int, popup first and store second; callers must keep to
    // that order, as nothing checks it.
    void LogOfferPurchased(Text offerName, Text offerPlace, int popupShownCount, int storeShownCount) {
        Pass(__func__, {offerName, offerPlace, popupShownCount, storeShownCount});
    }
    void LogSeasonPassBought(SeasonPassPremiumState state, int level) { Pass(__func__, {state, level}); }
    void LogSeasonPassLevelSpeed(SeasonPassPremiumState state, int level, int raceCountSinceLaunch, int daySinceStartTime,
                                 int dayAtLaunchTime) {
        // The first two arguments match those of LogSeasonPassBought, the state and then the
        // level; the three counters come after them.
        Pass(__func__, {state, level, raceCountSinceLaunch, daySinceStartTime, dayAtLaunchTime});
    }
    void LogSeasonPassLevelSkipped(int level) { Pass(__func__, {level}); }
    void LogSeasonPassChallengeClaim(Text id) { Pass(__func__, {id}); }
    void LogDailyRewardsClaim(int day) { Pass(__func__, {day}); }

    // Races
    void LogRaceEnd(Text carId, CarClass carClassOfRace, CarClass carClass, GameMode gameMode, Text trackName,
                    Text raceCategoryId, int trackNumber, Difficulty difficulty, Text source, AnalyticsRaceState raceState,
                    CarControlSettingType controlSetting, CarControlType controlType, float difficultyDifference, int raceCount,
                    int raceCountGameMode, int raceCountRaceSo, float raceSeconds, float personalSkill, float carVP,
                    float carUpgradeAvg, Text raceCategoryEnum, bool isMultiplayer, int seriesWinCount) {
        // The list repeats the parameters one for one, 23 in all, and receivers can tell them
        // apart only by index: carId is 0, raceState is 9, raceSeconds is 16 and seriesWinCount is
        // 22. Inserting a value in the middle shifts all the later ones, so a new one does least
        // harm at the end.
        Pass(__func__, {carId, carClassOfRace, carClass, gameMode, trackName, raceCategoryId, trackNumber, difficulty, source,
                        raceState, controlSetting, controlType, difficultyDifference, raceCount, raceCountGameMode,
                        raceCountRaceSo, raceSeconds, personalSkill, carVP, carUpgradeAvg, raceCategoryEnum, isMultiplayer,
                        seriesWinCount});
    }
    void LogRaceQuit(GameMode mode, Text raceCategoryId, int trackNumber, Text trackName, Difficulty difficulty) {
        // LogRaceLose and LogRaceRetry begin with these same five arguments in the same order, so
        // the race can be read alike from all three notices.
        Pass(__func__, {mode, raceCategoryId, trackNumber, trackName, difficulty});
    }
    void LogRaceWin(CarClass carClass, GameMode mode, int categoryEnum, Text raceCategoryId, int trackNumber, Text trackName,
                    Difficulty difficulty, int position, float successRatio, int nitroUsageCount, float raceSeconds) {
        // The class comes first here and categoryEnum third, unlike in LogRaceLose. The same value
        // therefore has another index: position is 7 for a win but 5 for a loss, and successRatio
        // is 8 against 6.
        Pass(__func__, {carClass, mode, categoryEnum, raceCategoryId, trackNumber, trackName, difficulty, position, successRatio,
                        nitroUsageCount, raceSeconds});
    }
    void LogRaceLose(GameMode mode, Text raceCategoryId, int trackNumber, Text trackName, Difficulty difficulty, int position,
                     float successRatio, int nitroUsageCount, float raceSeconds) {
        Pass(__func__,
             {mode, raceCategoryId, trackNumber, trackName, difficulty, position, successRatio, nitroUsageCount, raceSeconds});
    }
    void LogRaceRetry(GameMode mode, Text raceCategoryId, int trackNumber, Text trackName, Difficulty difficulty,
                      float raceSeconds) {
        // The time follows directly after the five shared arguments, at index 5, where LogRaceLose
        // has the position.
        Pass(__func__, {mode, raceCategoryId, trackNumber, trackName, difficulty, raceSeconds});
    }
    void LogBossCompleted(int chapterNo, int bossNo, Text eventId) { Pass(__func__, {chapterNo, bossNo, eventId}); }
    void LogGearShift(Text raceCategoryId, int trackNumber, ShiftQuality quality, CarClass carClass, float carVP,
                      float carAVGUpgradeLevel, int gear) {
        Pass(__func__, {raceCategoryId, trackNumber, quality, carClass, carVP, carAVGUpgradeLevel, gear});
    }
    // A crash and a reset carry the same two arguments, so only the notice name tells them apart.
    void LogCrashCar(int checkpointIndex, Text additiveSceneName) { Pass(__func__, {checkpointIndex, additiveSceneName}); }
    void LogResetCar(int checkpointIndex, Text additiveSceneName) { Pass(__func__, {checkpointIndex, additiveSceneName}); }
    void LogTrackAverageFPS(QualitySettings quality, Text sceneName, int fps) { Pass(__func__, {quality, sceneName, fps}); }

    // Adverts
    void LogAdStartRequest(Text adFormat) { Pass("LogAdStart", {adFormat}); }
    void LogAdWillStart(Text adFormat) { Pass(__func__, {adFormat}); }
    void LogRewardedButtonState(Text buttonName, AnalyticsRewardedButtonState state) { Pass(__func__, {buttonName, state}); }
    void LogRewardedLoaded(float seconds) { Pass(__func__, {seconds}); }
    void LogRewardedLoadFailed(Text reason) { Pass(__func__, {reason}); }
    // The failure text is passed on even when ready is true; a receiver has to look at the first
    // argument before it gives the second a meaning.
    void LogInterstitialStateWhenRequest(bool ready, Text lastLoadFailure) { Pass(__func__, {ready, lastLoadFailure}); }
    void LogGameOverRewardedButton(Text eventName, bool isReady, Text reason) { Pass(__func__, {eventName, isReady, reason}); }

    // The player
    void LogFirstOpen() { Pass(__func__); }
    void LogPlayerLevel(int level) { Pass(__func__, {level}); }
    void LogPlayerXP(float xp) { Pass(__func__, {xp}); }
    void LogUserGroup(Text group) { Pass(__func__, {group}); }
    void LogTestGroup(Text group) { Pass(__func__, {group}); }
    void LogSegmentEnter(Text segmentName) { Pass(__func__, {segmentName}); }
    void LogSegmentExit(Text segmentName) { Pass(__func__, {segmentName}); }
    void LogSocialLogin(Text name) { Pass(__func__, {name}); }
    void LogAccountDeletion() { Pass(__func__); }
    void LogFriendRequestSent(Text location) { Pass(__func__, {location}); }
    void LogMultiplayerInviteSent(Text location) { Pass(__func__, {location}); }
    void LogAutoDeclineFriendRequestChanged(bool decline) { Pass(__func__, {decline}); }
    void LogAutoDeclineMultiplayerRequestChanged(bool decline) { Pass(__func__, {decline}); }

    // Settings and tutorial
    void LogMusic(AnalyticsSoundState state) { Pass(__func__, {state}); }
    void LogSFX(AnalyticsSoundState state) { Pass(__func__, {state}); }
    void LogSettingsLoad() { Pass(__func__); }
    void LogSettingsSave() { Pass(__func__); }
    void LogSettingRestore() { Pass(__func__); }
    // The notice is "LogGraphicsAPI", with an s that the method lacks, so __func__ would send a
    // different name here.
    void LogGraphicAPI(Text apiName) { Pass("LogGraphicsAPI", {apiName}); }
    void LogTutorialSelectedControlType(CarControlSettingType type) { Pass(__func__, {type}); }
    void LogEvent(Text eventName) { Pass(__func__, {eventName}); }

    // Buttons and the garage
    void LogButtonClick(Text buttonName) { Pass(__func__, {buttonName}); }
    // A click and a purchase share one notice, and isBuy is what separates them.
    void LogCarBlueprintClickOrBuy(Text carId, bool isBuy) { Pass(__func__, {carId, isBuy}); }
    void LogCustomizePart(CustomizationType type, Text itemId) { Pass(__func__, {type, itemId}); }
    void LogGarageClick(int garageIndex) { Pass(__func__, {garageIndex}); }
    void LogGarageMove(int garageIndex) { Pass(__func__, {garageIndex}); }
    void LogGarageBlueprint(Text carId) { Pass(__func__, {carId}); }
    void LogStarUp(Text carId, int starLevel, AnalyticsStarUpState state) { Pass(__func__, {carId, starLevel, state}); }
    void LogBodyColorFeatureUnlocked(BodyColorFeature feature, Text carId) { Pass(__func__, {feature, carId}); }

protected:
    // Being protected, the destructor keeps outside code from deleting an object through a pointer
    // to this base, while deriving classes can still be destroyed normally.
    virtual ~AnalyticsNotices() = default;
    // The array behind Arguments lives only until the calling expression ends, so an
    // implementation must not keep the list for later. Default arguments follow the static type of
    // the call, not the override; a deriving class that declares its own default should keep it
    // empty as well, or the same call would differ between the two.
    virtual void Pass(std::string_view notice, Arguments arguments = {}) = 0;
};
