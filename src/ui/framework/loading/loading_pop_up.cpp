#include "ui/framework/loading/loading_pop_up.h"

#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/manager_calls.h"
#include "app/boot/reference_manager_global.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/platform/window.h"
#include "engine/render/screen.h"
#include "engine/time/clock.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_policy.h"
#include "foundation/scenes/load_timeline.h"
#include "foundation/scenes/race_load_steps.h"
#include "foundation/sounds/audio_player_ui.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "graphics/warmup/first_race_draw_warmup.h"
#include "graphics/warmup/pso_warmup.h"
#include "graphics/warmup/scene_upload.h"
#include "services/ads/ad_events.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/loading/loading_pop_up_info.h"
#include "ui/framework/loading/progressor.h"
#include "ui/framework/navigation/scene_state_manager.h"
#include "ui/race/menu/race_category_ui_component.h"
#include "ui/race/menu/race_selection.h"

using namespace Quenbrel;
using Stage = LoadTimeline::Stage;

DESCRIBE(LoadingPopup) {
    Field("loadingPopupInfo", &LoadingPopup::_loadingPopupInfo);
    FIELD(progressor);
    FIELD(raceInfoRoot).MayBeEmpty();
    FIELD(raceSelectionBottomPanelUI).MayBeEmpty();
}

namespace {

constexpr float kLoadShare = 91, kWarmUpShare = 8;  // percent of the bar
constexpr float kReadyToActivate = 0.9f;            // of a load's progress

bool IsRace(const std::string& scene) { return GlobalConstantsHolder_SO::IsRaceScene(scene); }

// Its activation, its parts, its cars.
int RequiredEventCount(const std::string& scene) {
    if (IsRace(scene) || scene == NameOfScene(SceneNames::CarUnlockScene)) return 3;
    return scene == NameOfScene(SceneNames::Map_3D) ? 2 : 1;
}

Ref<GeneralSoundAndMusicManager> Sound() {
    const auto managers = ReferenceManager_Global::Instance();
    return managers ? managers->generalSoundAndMusicManager : nullptr;
}

Routine Frames(int count) {
    for (int i = 0; i < count; ++i) co_await NextFrame();
}

}  // namespace

// --- the window ---

bool LoadingPopup::ShowsRaceInfo() const { return raceSelectionBottomPanelUI && IsRace(Data()->SceneName); }

void LoadingPopup::FirstInit() {
    PopUpBase::FirstInit();
    target = Data()->SceneName;
    progressor->SetValue(0, true);
    if (raceInfoRoot) raceInfoRoot->SetActive(IsRace(target));
    if (ShowsRaceInfo()) raceSelectionBottomPanelUI->Init(RaceSelection::Series(), RaceSelection::Race());
}

void LoadingPopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    LoadTimeline::Begin(target);
    const bool fades = uIPopup->showing.seconds > 0;
    if (fades && LoadPolicy::LoadShowFadeMs > 0) uIPopup->showing.seconds = static_cast<float>(LoadPolicy::LoadShowFadeMs) / 1000;
    _loadingPopupInfo->OnEnableInit();
    if (ShowsRaceInfo()) raceSelectionBottomPanelUI->OnEnableInit();
    Common::EventManager::WillStartLoadingScene(target);
}

void LoadingPopup::OnEnableInitAfterShow() {
    PopUpBase::OnEnableInitAfterShow();
    LoadTimeline::Mark(Stage::Shown);
    Screen::SetCovered(true);
    StartRoutine(ChangeScene());
}

void LoadingPopup::OnDisableInit() {
    PopUpBase::OnDisableInit();
    Screen::SetCovered(false);
    Listen(false);
    consentHold.Unfreeze();
    if (Sound()) Sound()->ReleaseAudioListener();
}

void LoadingPopup::OnDisableInitAfterHide() {
    PopUpBase::OnDisableInitAfterHide();
    _loadingPopupInfo->OnDisableInit();
    if (ShowsRaceInfo()) raceSelectionBottomPanelUI->OnDisableInit();
}

// --- the change ---

Routine LoadingPopup::ChangeScene() {
    for (;;) {
        StartStep("The end of the old scene", [] { GameEvents::Send(GameEventNameStrings::StartLoadScene); });
        co_await WaitForAudioToSettle();
        co_await UnloadPreviousScenes();
        co_await ShowInterstitial();
        co_await LoadTarget();
        co_await WaitUntilComplete();
        if (failure.empty()) break;
        LogError("The scene " + target + " does not get ready: " + failure);
        if (GlobalConstantsHolder_SO::IsMainMenuScene(target)) break;  // there is no better place
        TurnBackToMenu();
    }
    co_await ClosePopupDelayed();
}

Routine LoadingPopup::WaitForAudioToSettle() {
    co_await Until([began = Time::Real()] {
        const double waited = Time::Real() - began;
        const bool musicHolds = waited < musicSilenceWaitLimit && Sound() && !Sound()->IsMusicSilent();
        return !musicHolds && !(waited < uiSoundWaitLimit && AudioPlayerUI_SO::Instance()->IsHoldingSceneLoad());
    });
}

Routine LoadingPopup::UnloadPreviousScenes() {
    List<Ref<Scene>> previous;
    for (int i = 0; i < Scenes::Count(); ++i) previous.push_back(Scenes::At(i));
    Scenes::SetActive(Scenes::Create("EmptyScene"));
    if (Sound()) Sound()->HoldAudioListener();
    for (const Ref<Scene>& scene : previous) {
        if (!scene) continue;
        fromRace |= IsRace(scene->name);
        Scenes::Unload(scene);
    }
    LoadTimeline::Mark(Stage::Unloaded);
    co_await NextFrame();  // the memory of what has ended is returned between frames
    if (LoadPolicy::CollectBeforeUnload) Lifetimes::SweepCycles();
    Assets::ReleaseUnused();
    LoadTimeline::Mark(Stage::UnloadUnused);
}

Routine LoadingPopup::ShowInterstitial() {
    bool& isDue = GlobalVariablesHolder_SO::Instance()->IsInterstitialNeedToShowOnLoading;
    if (!isDue) co_return;
    Listen(true);
    isInterstitialShown = true;  // first: it may be over before the call returns
    if (!StoreSystem::EventManager::ShowInterstitial()) co_return;
    isDue = false;
    co_await Until([this] { return !isInterstitialShown; });
}

Routine LoadingPopup::LoadTarget() {
    LoadTimeline::Mark(Stage::LoadStart);
    requiredEventCount = RequiredEventCount(target);
    incomingEventCount = 0;
    additiveScenesCounted = false;
    failure.clear();
    Listen(true);
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogScene(target);

    load = Scenes::Load(target);
    load->allowActivation = false;
    co_await Until([this] { return load->progress >= kReadyToActivate || load->HasFailed(); });
    LoadTimeline::Mark(Stage::SceneLoaded);
    UpdateProgress();
    co_await consentHold.While(&ConsentHold::HoldsHeavyStep);
    load->allowActivation = true;
    co_await *load;
    if (load->HasFailed()) failure = "it cannot be loaded";
    LoadTimeline::Mark(Stage::Activated);
    OnEvent();
}

Routine LoadingPopup::WaitUntilComplete() {
    constexpr float kLongestStep = 0.1f;  // s: a slow machine is given as many frames as a fast one
    for (float waited = 0; incomingEventCount < requiredEventCount && failure.empty();) {
        co_await NextFrame();
        waited += std::min(Time::UnscaledDelta(), kLongestStep);
        if (waited > kPatience) failure = "parts of it never came";
    }
}

void LoadingPopup::TurnBackToMenu() {
    target = NameOfScene(SceneNames::Main_Menu);
    SceneStateManager::nextSceneResolver = nullptr;
    LoadTimeline::Begin(target);
    Common::EventManager::WillStartLoadingScene(target);
    UI::EventManager::ShowInfoPopUp(LocalizationHelper::GetTranslation("ATTENTION"),
                                    LocalizationHelper::GetTranslation("LOADING/FAILED"));
}

Routine LoadingPopup::ClosePopupDelayed() {
    LoadTimeline::Mark(Stage::CloseStart);
    co_await Frames(3);
    const bool keepsUnused = IsRace(target) ? LoadPolicy::SkipCloseUnused : fromRace && LoadPolicy::SkipMenuCloseUnused;
    if (!keepsUnused) Assets::ReleaseUnused();
    LoadTimeline::Mark(Stage::CloseUnused);
    if (IsRace(target)) co_await WarmUpRace();

    co_await consentHold.While(&ConsentHold::HoldsReady);
    ConsentHold::End();
    Screen::SetCovered(false);  // the first pictures of a scene take longest: they are made behind the window
    StartStep("The last step before the scene", [] { Common::EventManager::SceneAboutToBeReady(); });
    LoadTimeline::Mark(Stage::PreReady);
    co_await Frames(2);

    progressor->SetValue(100, true);
    uIPopup->Hide();
    LoadTimeline::Mark(Stage::Ready);
    Common::EventManager::SceneReadyToPlay();
    LoadTimeline::Mark(Stage::ReadyCallbacks);
}

Routine LoadingPopup::WarmUpRace() {
    const auto show = [this](float part) { progressor->SetValue(kLoadShare + kWarmUpShare * part); };
    co_await consentHold.While(&ConsentHold::HoldsHeavyStep);
    // A run without pictures has nothing to warm up. A window that is minimised will show some.
    const bool isDrawn = Window::IsOpen() || Screen::IsWatched();
    if (isDrawn) co_await PsoWarmup::Run(show);
    LoadTimeline::Mark(Stage::Warmup);
    const bool isFirst = Screen::IsWatched() && FirstRaceDrawWarmup::Due();
    Screen::SetCovered(!isFirst && !RaceLoadSteps::Any());  // both draw with the race's camera
    if (isFirst) co_await FirstRaceDrawWarmup::Run(show);
    else FirstRaceDrawWarmup::LogSkip();
    LoadTimeline::Mark(Stage::DrawWarm);
    if (RaceLoadSteps::Any()) co_await RaceLoadSteps::RunAll();
    Screen::SetCovered(true);
    if (isDrawn) co_await UploadScene();
    MipStreamingBudget::BeginRace();
}

// --- what the new scene tells ---

void LoadingPopup::Listen(bool on) {
    const auto follow = [on](auto& event, const auto& handler) {
        event -= handler;
        if (on) event += handler;
    };
    follow(CarSystem::EventManager::OnCarsInstantiateInShowroom, Bind<&LoadingPopup::OnEvent>(this));
    follow(CarSystem::EventManager::OnAllCarsInRaceAreSpawned, Bind<&LoadingPopup::OnEvent>(this));
    follow(Common::EventManager::OnAdditiveScenesLoaded, Bind<&LoadingPopup::OnAdditiveScenesLoaded>(this));
    follow(Common::EventManager::OnAdditiveScenesFailed, Bind<&LoadingPopup::OnAdditiveScenesFailed>(this));
    follow(StoreSystem::EventManager::OnInterstitialDismiss, Bind<&LoadingPopup::InterstitialCompleted>(this));
    follow(StoreSystem::EventManager::OnInterstitialLoadFailed, Bind<&LoadingPopup::OnInterstitialLoadFailed>(this));
}

void LoadingPopup::OnAdditiveScenesLoaded() {
    if (!std::exchange(additiveScenesCounted, true)) OnEvent();
}

void LoadingPopup::OnEvent() {
    if (!load || incomingEventCount >= requiredEventCount) return;
    ++incomingEventCount;
    UpdateProgress();
}

void LoadingPopup::UpdateProgress() {
    const float loaded = std::min(load->progress / kReadyToActivate, 1.f);
    progressor->SetValue((loaded + static_cast<float>(incomingEventCount)) / static_cast<float>(requiredEventCount + 1) *
                         kLoadShare);
}
