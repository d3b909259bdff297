// What concerns the whole program: scenes, the start, consent, pause, money, settings, timers.
#pragma once

#include "engine/members/values.h"
#include "foundation/events/hub.h"
#include "foundation/events/priority_event.h"
#include "foundation/types/app.h"
#include "foundation/types/economy.h"
#include "foundation/types/settings.h"

struct AnalyticItemRecord;
struct AnalyticItemSource;
class Component;
class InGameNotification;
class Stock_SO;
class UnbiasedTimerObject;
class VirtualCamera;

// Who hears of OnSceneReadyToPlay when. Among equals, the one who joined last is the first.
enum SceneReadyOrder {
    kScreensWhenReady = -100000,  // choose the scene's first view
    kRollingStartWhenReady = -1,  // the intro's cameras and its traffic go by the car's speed
    kWhenReady = 0,               // nearly all
    kAccountDialogsWhenReady = 999,
    kPopUpsWhenReady = 1000,          // and the first race, which locks buttons
    kTutorialWhenReady = 1001,        // sees the screen as it stays
    kMusicWhenReady = INT_MAX - 100,  // goes by what the scene has asked for
    kPictureWhenReady = INT_MAX,      // and the benchmark, which measures it
};

namespace Quenbrel::Common::EventManager {

// Scenes
EVENT(WillStartLoadingScene, std::string);  // scene
EVENT(AdditiveScenesLoaded);
EVENT(AdditiveScenesFailed, std::string);  // part; who shows the loading screen leaves the load
EVENT(SceneAboutToBeReady);
[[clang::no_destroy]] inline PriorityEvent<Handler<>> OnSceneReadyToPlay;  // by SceneReadyOrder
void SceneReadyToPlay();                                                   // sets the time scale to 1, then calls the listeners
HUB Event<std::string, float> ReadyListenerSink;  // hears how long each of them took: its class, milliseconds
EVENT(LoadScene, std::string);                    // scene
EVENT(ReturnPreviousScene);
QUERY(IsSceneStackClear, bool);
EVENT(GotoStartNode);
EVENT(RegisterOrvanEventFunction, OrvanEventFunction, Ref<Component>, Handler<>);
EVENT(ReloadGameStarted);

// The start of the program, and services
EVENT(RemoteConfigFetch, bool);  // whether it was fetched and applied
EVENT(OnlineTimeFetch);
EVENT(InternetConnection);
EVENT(SaveLoaded);
EVENT(NewSaveWillLoaded);
EVENT(AllGameSystemsAreReady);
EVENT(ExceptionOccurred, std::string);  // message
EVENT(EnterSegment, std::string);
EVENT(ExitSegment, std::string);
EVENT_AS(OnAuthenticateNativeSocialPlatform, TryAuthenticateNativeSocialPlatform);

// Consent: whether it was given, whether tracking is allowed, and the stored consent text, empty for none
EVENT(FirstConsentState, bool, bool, std::string);
EVENT(ConsentStateChanged, bool, bool, std::string);
EVENT(OrvanEventOptIn);
EVENT(OrvanEventOptOut);

// Pause
EVENT_AS(OnGamePauseRequest, PauseGame, bool);
EVENT(GamePaused, bool);

// Currencies: what changed and by how much, negative when spent
EVENT(CurrencyChange, LocalCurrencyType, double);
EVENT(CurrencyEarn, LocalCurrencyType, double, AnalyticItemSource);
EVENT(CurrencySpend, LocalCurrencyType, double, AnalyticItemRecord);
EVENT(StockHasChanged, Ref<Stock_SO>);
EVENT(FuelCapacityBought, AnalyticItemSource);
EVENT(UnlimitedFuelBought, AnalyticItemSource);
EVENT(TimeLimitedUnlimitedFuelBought, AnalyticItemSource);
EVENT(RewardedVideoStateChanged);
EVENT(ShowRewardedVideo, Handler<>, RewardedType);  // what to do once it was watched
EVENT(DailyRewardClaimed);

// Experience
EVENT(PlayerEarnedXp, float);
EVENT(PlayerLevelUp, int);  // the new level

// Settings
EVENT(SettingsChanged, int);  // quality index
EVENT(GraphicsSettingChanged);
EVENT(TargetFPSChanged, int);
EVENT(KMHChanged, bool);
EVENT(LanguageChanged);
EVENT(VibrationChanged, bool);
EVENT(LaneAssistChanged, bool);
EVENT(SteeringWeightChanged, SteeringWeight);

// Countdowns
EVENT(AddUnbiasedTimedObjectToList, Ref<UnbiasedTimerObject>, bool);  // whether to save
EVENT(RemoveUnbiasedTimedObjectFromList, Ref<UnbiasedTimerObject>);
QUERY(GetUnbiasedTimer, Ref<UnbiasedTimerObject>, std::string);  // by its id

// Pop-ups, notifications, tutorial
QUERY(HasCurrentPopUp, bool);
EVENT_AS(OnInGameNotification, ShowInGameNotification, Ref<InGameNotification>);
EVENT(TutorialActiveStateChanged, bool);
using TutorialData = std::vector<std::pair<std::string, Json>>;
QUERY(TriggerManualTutorial, bool, std::string, TutorialData);      // the group's node; whether it began
HUB Query<Json, std::string, std::string> OnGetManualTutorialData;  // node, key
template <class T>
T GetManualTutorialData(const std::string& nodeName, const std::string& key) {
    T data{};
    Json found = OnGetManualTutorialData(nodeName, key);
    Reading by;
    if (!found.IsNull()) TypeOf<T>().Read(&data, found, by);
    return data;
}

// Cameras
EVENT(MainMenuCameraIdleMovement);
EVENT(MainMenuCameraBackFromIdleMovement);
EVENT(CamRigCameraChanged, Ref<VirtualCamera>);
EVENT(CamRigCameraLive, Ref<VirtualCamera>);
EVENT(ActivatePhotoModeCamera, bool, bool);  // on; with the garage's focus camera

}  // namespace Quenbrel::Common::EventManager
