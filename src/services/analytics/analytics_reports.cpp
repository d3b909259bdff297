// The reports that the manager does something for: it builds an event, keeps a state, or lets them through only at times.
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"
#include "engine/time/clock.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/helpers/device_helpers.h"
#include "services/analytics/analytics_fan_out.h"

namespace {

using Sink = AnalyticsController_Base;
// Turns the game's calls into schema events, notices and direct sink hooks, and decides which
// calls get through. Log sends a built event, Pass a named notice and Tell a call to one hook of
// the sinks; a report may use several of these. Some are held back during a tutorial, others by
// TryMarkOnce, whose keys outlast a restart, so changing a key's text makes old players count as
// new. The race card, the pending race entry, the last advert placement and the store visit are
// remembered between calls. This place name links them: a shortage or a start reported from it
// also changes the open card.
constexpr const char* kRaceCardPlace = "race_button";

bool InMainTutorial() { return GlobalVariablesHolder_SO::Instance()->IsMainTutorialGroupActive; }
bool InWelcomeTutorial() { return GlobalVariablesHolder_SO::Instance()->ActiveTutorialGroup == "Welcome"; }
double BalanceOf(LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); }

// Without a sub-category the plain Source takes its place as sub_source, so that field is set
// either way.
void SetSource(AnalyticsEvent& event, const AnalyticItemSource& source) {
    const std::string& sub = source.AnalyticItemSourceSubCategory;
    event.Set("source", EnumName(source.AnalyticItemSourceCategory)).Set("sub_source", sub.empty() ? source.Source : sub);
}

// In lower case and without white space.
std::string TutorialKey(std::string_view name) {
    std::string key;
    // Trimming one character at a time empties each white space character, also those inside the
    // name, which trimming the whole would leave: "Car Upgrade" becomes "carupgrade". Walking over
    // characters instead of bytes keeps multi-byte letters whole.
    for (char32_t character : ToCharacters(name)) {
        std::string one;
        AddCharacter(one, character);
        key += Trim(one);
    }
    return ToLower(key);
}

}  // namespace

// --- Economy ---

void AnalyticsManager::LogCurrencyEarn(LocalCurrencyType type, double value, const AnalyticItemSource* source) {
    // The notice goes out before the timer check, so earnings from a timer still reach the sinks
    // this way and only the schema event is left out. A null source counts as an empty text and
    // does not stop the event.
    Pass(__func__, {type, value, source ? source->Source : ""});
    if (source && source->AnalyticItemSourceCategory == AnalyticItemSourceCategory::timer) return;
    AnalyticsEvent event(AnalyticsSchema::EarnCurrency);
    event.Set("virtual_currency_name", CurrencyName(type)).Set("value", std::abs(value));
    if (source) SetSource(event, *source);
    // With a sub-category present, SetSource has not used Source, so it is kept here as item_id.
    // Without one it already stands in sub_source and would be sent twice.
    if (source && !source->AnalyticItemSourceSubCategory.empty()) event.Set("item_id", source->Source);
    Log(event.Set("balance", BalanceOf(type)).Set("race_id", ActiveRaceId));
}

// Either half of the record may be empty: its fields are then left out and the event is still
// sent. A spend whose source is "capacity_limit" gives the notice but no event. The value is made
// positive, so a spend of -50 and one of 50 both report 50.
void AnalyticsManager::LogCurrencySpend(LocalCurrencyType type, double value, const AnalyticItemRecord& record) {
    const auto& [item, source] = record;
    Pass(__func__, {type, value, item ? item->ItemId : ""});
    if (source && source->Source == "capacity_limit") return;
    AnalyticsEvent event(AnalyticsSchema::SpendCurrency);
    event.Set("virtual_currency_name", CurrencyName(type)).Set("value", std::abs(value));
    if (item) event.Set("item_name", item->ItemId).Set("item_type", EnumName(item->AnalyticItemType));
    if (source) SetSource(event, *source);
    Log(event.Set("balance", BalanceOf(type)).Set("race_id", ActiveRaceId));
}

void AnalyticsManager::LogInsufficientFunds(Text place, Text itemId, LocalCurrencyType currencyType, double needed) {
    // Only a shortage met at the race button marks the card, and only if one is open. A later mark
    // replaces an earlier one, so fuel after funds leaves "fuel".
    if (place == kRaceCardPlace) MarkRaceCardBlocked("funds");
    Log(AnalyticsEvent(AnalyticsSchema::InsufficientFunds)
            .Set("place", place)
            .Set("item_id", itemId)
            .Set("currency", CurrencyName(currencyType))
            .Set("needed", needed)
            .Set("balance", BalanceOf(currencyType)));
}

void AnalyticsManager::LogFuelEmpty(Text place, double needed) {
    if (place == kRaceCardPlace) MarkRaceCardBlocked("fuel");
    AnalyticsEvent event(AnalyticsSchema::FuelEmpty);
    event.Set("place", place).Set("fuel", ToInt(BalanceOf(LocalCurrencyType::FUEL))).Set("needed", RoundToInt(needed));
    // The field is absent when there is no timer object. A timer that has already run out gives 0,
    // never a negative number of seconds.
    if (const auto& timer = LocalCurrencyManager_SO::Instance()->FuelUnbiasedTimerObject)
        event.Set("next_fuel_s", std::max(0, ToInt(timer->RemainingTimeFloat())));
    Log(event);
}

void AnalyticsManager::LogUpgradePurchase(Text carId, Text part, int levelBefore, int levelAfter, double vehiclePointBefore,
                                          double vehiclePointAfter, double cost, LocalCurrencyType currencyType,
                                          int timerSeconds) {
    Log(AnalyticsEvent(AnalyticsSchema::Upgrade)
            .Set("car", carId)
            .Set("part", part)
            .Set("level_before", levelBefore)
            .Set("level_after", levelAfter)
            .Set("vp_before", vehiclePointBefore)
            .Set("vp_after", vehiclePointAfter)
            .Set("cost", cost)
            .Set("currency", CurrencyName(currencyType))
            .Set("timer_s", timerSeconds));
}

void AnalyticsManager::LogUpgradePart(CarUpgradeType type, Text carId, int stage) {
    // Unlike LogUpgradePurchase, which always sends its event, this notice is held back during the
    // main tutorial.
    if (!InMainTutorial()) Pass(__func__, {type, carId, stage});
}

void AnalyticsManager::LogCarUnlocked(Text carId, Text carClass, Text channel, double price, Text currency) {
    Log(AnalyticsEvent(AnalyticsSchema::CarUnlocked)
            .Set("car", carId)
            .Set("class", carClass)
            .Set("channel", channel)
            .Set("price", price)
            .Set("currency", currency));
}

void AnalyticsManager::CarReadyToUnlock(Text carID, Text adjustEventId, const AnalyticItemSource& source) {
    Pass(__func__, {carID, adjustEventId, source.Source});
}

void AnalyticsManager::LogProgress(Text kind, Text target, int value) {
    Log(AnalyticsEvent(AnalyticsSchema::Progress)
            .Set("kind", kind)
            .Set("target", target)
            .Set("value", value)
            .Set("total_races", GlobalVariablesHolder_SO::Instance()->PlayedRaceCount));
}

// --- Races ---

void AnalyticsManager::LogRaceStart(Text raceCategoryId, int trackNumber) {
    // The notice goes out at each start, the hook below only at the first for this category and
    // track. Category "career" with track 3 gives the key "career:3:start_first_time".
    Pass(__func__, {raceCategoryId, trackNumber});
    if (TryMarkOnce(Format("{0}:{1}:start_first_time", raceCategoryId, trackNumber)))
        Tell(&Sink::LogRaceStartFirstTime, raceCategoryId, trackNumber);
}

void AnalyticsManager::LogRaceStart(Text carId, CarClass carClassOfRace, CarClass carClass, GameMode gameMode, Text trackName,
                                    Text raceCategoryId, int trackNumber, Difficulty difficulty, Text source,
                                    float difficultyDifference, int raceCount, int raceCountGameMode, int raceCountRaceSo,
                                    float personalSkill) {
    // The entry is stored for whoever calls TakeRaceEntry later, and a second start before that
    // overwrites it.
    RememberRaceEntry(source);
    // The card has to be closed here as "start"; left open, it would be reported as "back" by the
    // next BeginRaceCard.
    if (source == kRaceCardPlace) EndRaceCard("start");
    // The name is written out because __func__ would give "LogRaceStart", which the two-argument
    // overload already uses with other arguments.
    Pass("LogRaceStartFull", {carId, carClassOfRace, carClass, gameMode, trackName, raceCategoryId, trackNumber, difficulty,
                              source, difficultyDifference, raceCount, raceCountGameMode, raceCountRaceSo, personalSkill});
}

void AnalyticsManager::LogRaceStateDifficulty(Text raceCategoryId, int trackNumber, Difficulty difficulty,
                                              AnalyticsRaceState state) {
    if (state == AnalyticsRaceState::start_first_time)
        TryMarkOnce(Format("{0}:{1}:{2}:start_first_time", raceCategoryId, trackNumber, ToLower(EnumName(difficulty))));
    Pass(__func__, {raceCategoryId, trackNumber, difficulty, state});
}

void AnalyticsManager::LogRaceFinished(const RaceFinishedInfo& info) { Tell(&Sink::LogRaceFinished, info); }

void AnalyticsManager::LogCheckpoint(int checkpointIndex, Text additiveSceneName) {
    // Both conditions must hold: no race played yet, and the welcome tutorial active. Checkpoints
    // of later races are dropped.
    if (GlobalVariablesHolder_SO::Instance()->PlayedRaceCount == 0 && InWelcomeTutorial())
        Pass(__func__, {checkpointIndex, additiveSceneName});
}

void AnalyticsManager::LogSelectedControlType(CarControlSettingType type) {
    if (!InWelcomeTutorial()) Pass(__func__, {type});
    // Stands outside the condition, so the user properties follow the new choice even when the
    // tutorial suppresses the notice.
    RefreshSettingsUserProperties();
}

void AnalyticsManager::LogConsecutiveFails() {
    // The tutorial check must come first. TryMarkOnce uses up the mark when it is called, so in
    // the other order a failure during the tutorial would silence the first real one for good.
    if (!InMainTutorial() && TryMarkOnce("consecutive_fails")) Pass(__func__);
}

void AnalyticsManager::LogCareerProgression(CarClass carClass, std::array<int, 5> counts, std::array<int, 3> indexes) {
    if (InMainTutorial()) return;
    // The two arrays are flattened into nine arguments: the class at index 0, the counts at 1 to 5
    // and the indexes at 6 to 8.
    Pass(__func__, {carClass, counts[0], counts[1], counts[2], counts[3], counts[4], indexes[0], indexes[1], indexes[2]});
}

void AnalyticsManager::LogCareerRaceUnlocked(CarClass carClass) {
    if (!InMainTutorial() && TryMarkOnce("career_unlock:" + ToLower(EnumName(carClass))))
        Tell(&Sink::LogCareerRaceUnlocked, carClass);
}

void AnalyticsManager::LogCategoryUnlocked(CarClass carClass, Text raceCategoryId, AnalyticsRaceCategoryState state) {
    const std::string key = Format("category_unlocked:{0}:{1}:{2}", ToLower(EnumName(carClass)), raceCategoryId, state);
    // The tutorial is tested before the mark here too, so an unlock during it does not use up the
    // key.
    if (InMainTutorial() || !TryMarkOnce(key)) return;
    // The hook receives the whole key as its text, so its format is part of what sinks see, beyond
    // marking. The notice after it carries no state.
    Tell(&Sink::LogCategoryUnlocked, key);
    Pass(__func__, {carClass, raceCategoryId});
}

void AnalyticsManager::RememberRaceEntry(Text source) {
    // An unlisted source is kept as it is, so readers of the entry must expect more than the three
    // short names.
    const std::string entry = source == kRaceCardPlace   ? "map"
                              : source == "next_race"    ? "next"
                              : source == "restart_race" ? "retry"
                                                         : source;
    pendingRaceEntry = RaceEntry{entry, static_cast<float>(Time::Real())};
}

// Taking empties the slot: a second call without a new start returns nothing, so one entry can't
// be counted for two races.
std::optional<AnalyticsManager::RaceEntry> AnalyticsManager::TakeRaceEntry() { return std::exchange(pendingRaceEntry, {}); }

void AnalyticsManager::BeginRaceCard(Text race) {
    // A card still open is reported first, as left with "back"; without this its event would be
    // lost when the new card replaces it. With none open the call does nothing.
    EndRaceCard("back");
    raceCard = OpenRaceCard{race, Time::Real(), false, "none"};
}

void AnalyticsManager::MarkRaceCardCarChanged() {
    if (raceCard) raceCard->carChanged = true;
}

void AnalyticsManager::MarkRaceCardBlocked(Text blocked) {
    if (raceCard) raceCard->blocked = blocked;
}

void AnalyticsManager::EndRaceCard(Text outcome) {
    // The card is taken out before its event is built, so a second call finds none and sends
    // nothing. That makes it harmless to end a card that is already closed.
    if (const auto card = std::exchange(raceCard, std::nullopt))
        Log(BuildRaceCard(card->race, outcome, static_cast<float>(Time::Real() - card->openedAt), card->carChanged,
                          card->blocked));
}

AnalyticsEvent AnalyticsManager::BuildRaceCard(Text race, Text outcome, float viewSeconds, bool carChanged, Text blocked) {
    return AnalyticsEvent(AnalyticsSchema::RaceCard)
        .Set("race", race)
        .Set("outcome", outcome)
        .Set("view_s", RoundHalfEven(viewSeconds, 1))
        .Set("car_changed", carChanged)
        .Set("blocked", outcome == "start" || blocked.empty() ? "none" : blocked);
}

// --- Adverts ---

void AnalyticsManager::LogAdsFlow(Text placement, Text adFormat, Text state, Text reason) {
    // LogAdsFail gets no placement of its own, so the last one clicked or started is kept for it.
    // Other states, its own "error" among them, leave this value alone.
    if (state == "click" || state == "start") lastAdsPlacement = placement;
    Log(AnalyticsEvent(AnalyticsSchema::AdsFlow)
            .Set("placement", placement)
            .Set("ad_format", adFormat)
            .Set("state", state)
            .Set("reason", reason)
            .Set("race_id", ActiveRaceId));
}

void AnalyticsManager::LogAdsFail(Text source, Text adFormat, Text errorCode, Text message, Text info, Text network, Text adId) {
    // Only a failure to show becomes a step of the flow; other sources give the notice alone. The
    // event gets the clipped code, the notice below the full one. With no placement remembered yet
    // it says "unknown".
    if (source == "ShowFail")
        LogAdsFlow(lastAdsPlacement.empty() ? "unknown" : lastAdsPlacement, ToLower(adFormat), "error",
                   Clip(errorCode, AnalyticsSchema::MaxTextLength));
    Pass(__func__, {source, adFormat, errorCode, message, info, network, adId});
}

void AnalyticsManager::LogAds(Text adPlatform, Text adNetwork, Text adSpaceId, Text adFormat, Text adCurrency, double adRevenue,
                              AdType adType, Text adSource) {
    // The fields are filled by position and the first five are all texts, so reordering the struct
    // would mix them up without a compile error.
    Tell(&Sink::LogAds, AdRevenue{adPlatform, adNetwork, adSpaceId, adFormat, adCurrency, adRevenue, adType, adSource});
}

void AnalyticsManager::LogMemoryUsage(Text source) {
    const DeviceMemory memory = MemoryInfoHelper::GetInfo();
    Pass(__func__, {memory.total, memory.available, memory.threshold, memory.low, source});
}

// --- The player and his tutorial ---

void AnalyticsManager::LogPlayedVersions(const List<std::string>& versions) { Pass(__func__, {Join(versions, ",")}); }

void AnalyticsManager::LogUnlockAchievement(Text achievementName) {
    // The bare name is the key, so an achievement that gets a new name is reported once more.
    if (TryMarkOnce(achievementName)) Pass(__func__, {achievementName});
}

void AnalyticsManager::LogTutorialStep(Text groupId, Text stepId, bool complete) {
    // Names are normalised before they are marked, so "Step One" and "stepone" count as the same
    // step.
    const std::string group = TutorialKey(groupId), step = TutorialKey(stepId);
    // Start and completion have separate marks, for example "tutorial:start:welcome:stepone". A
    // repeat returns here, before both the hook and the event.
    if (!TryMarkOnce(Format("tutorial:{0}:{1}:{2}", complete ? "complete" : "start", group, step))) return;
    Tell(complete ? &Sink::LogTutorialComplete : &Sink::LogTutorialStart, group, step);
    Log(AnalyticsEvent(complete ? AnalyticsSchema::TutorialComplete : AnalyticsSchema::TutorialBegin)
            .Set("group", group)
            .Set("step", step));
}

void AnalyticsManager::LogTutorialStart(Text groupId, Text stepId) { LogTutorialStep(groupId, stepId, false); }
void AnalyticsManager::LogTutorialComplete(Text groupId, Text stepId) { LogTutorialStep(groupId, stepId, true); }
void AnalyticsManager::LogTutorialCompleted() { Tell(&Sink::LogTutorialCompleted); }

void AnalyticsManager::LogMainTutorialStepsStartEvent() {
    if (TryMarkOnce("main_tutorial_start")) Pass(__func__);
}

void AnalyticsManager::LogMainTutorialStepsDoneEvent() {
    if (TryMarkOnce("main_tutorial_complete")) Pass(__func__);
}

// --- Screens and crash reports ---

void AnalyticsManager::LogButtonClick(AnalyticsScreenType screen, Text buttonName) {
    // Shares its notice name with the one-argument overload, so a sink has to tell them apart by
    // the arguments: two here, one there. That overload is not held back in the tutorial.
    if (!InMainTutorial()) Pass(__func__, {screen, buttonName});
}

void AnalyticsManager::LogView(Text viewName) {
    // Set before the sinks are told, so a hook that reads LastScreen finds the new screen.
    LastScreen = viewName;
    Tell(&Sink::LogView, viewName);
}

void AnalyticsManager::LogPopup(Text popupName) {
    LastScreen = popupName;
    Tell(&Sink::LogPopup, popupName);
}

void AnalyticsManager::LogStoreOpen(Text place, Text trigger) {
    // Sends nothing by itself: it only remembers the visit, replacing an earlier one, until
    // LogStoreClosed clears it.
    storeVisit = StoreVisit{Clip(place, AnalyticsSchema::MaxTextLength), Clip(trigger, AnalyticsSchema::MaxTextLength)};
}

void AnalyticsManager::LogStoreClosed() { storeVisit.reset(); }

void AnalyticsManager::LogDesignEvent(const List<std::string>& parts) {
    Tell(&Sink::LogDesignEvent, parts);
    // The console line comes on top of the report and never replaces it; parts "a" and "b" are
    // shown as "a:b".
    if (LogToConsole()) LogInfo("[Analytics] design " + Join(parts, ":"));
}

void AnalyticsManager::LogScene(Text sceneName) { Tell(&Sink::LogScene, sceneName); }
void AnalyticsManager::LogInternetConnection() { Tell(&Sink::LogInternetConnection); }
void AnalyticsManager::AddAttribute(Text attribute, Text value) { Tell(&Sink::AddAttribute, attribute, value); }
void AnalyticsManager::AddLog(Text log) { Tell(&Sink::AddLog, log); }
// Tell takes the exception by reference, so a derived type is not cut down to its base on the way.
void AnalyticsManager::AddException(const std::exception& exception) { Tell(&Sink::AddException, exception); }
