// Every change of scene runs behind this window. Nobody opens it by hand: UI::EventManager::LoadScene does.
#pragma once

#include "ui/framework/loading/consent_hold.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class LoadingPopupInfo;
class Progressor;
class RaceCategoryUIComponent;
class SceneLoad;

class LoadingPopupData : public Object {
public:
    explicit LoadingPopupData(std::string scene) : SceneName(std::move(scene)) {}
    std::string SceneName;
};

class LoadingPopup : public PopUpOf<LoadingPopupData> {
public:
    static constexpr double musicSilenceWaitLimit = 1, uiSoundWaitLimit = 2;  // s
    static constexpr float kPatience = 30;  // s after which a scene that does not get complete is given up

    Ref<LoadingPopupInfo> _loadingPopupInfo;
    Ref<Progressor> progressor;
    Ref<SceneObject> raceInfoRoot;  // shown on the way to a race; may be empty, as may the next
    Ref<RaceCategoryUIComponent> raceSelectionBottomPanelUI;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnEnableInitAfterShow() override;
    void OnDisableInit() override;
    void OnDisableInitAfterHide() override;
    void InterstitialCompleted() { isInterstitialShown = false; }  // the load waits for the advert no longer

private:
    Routine ChangeScene();
    Routine WaitForAudioToSettle();
    Routine UnloadPreviousScenes();
    Routine ShowInterstitial();
    Routine LoadTarget();
    Routine WaitUntilComplete();
    void TurnBackToMenu();
    Routine ClosePopupDelayed();
    Routine WarmUpRace();

    void Listen(bool on);
    void OnEvent();
    void OnAdditiveScenesLoaded();
    void OnAdditiveScenesFailed(std::string part) { failure = "\"" + part + "\" cannot be loaded"; }
    void OnInterstitialLoadFailed(std::string) { InterstitialCompleted(); }
    void UpdateProgress();
    bool ShowsRaceInfo() const;

    std::string target;
    bool fromRace = false;
    bool isInterstitialShown = false;
    Ref<SceneLoad> load;
    int requiredEventCount = 1, incomingEventCount = 0;  // of those that tell that the new scene is complete
    bool additiveScenesCounted = false;
    std::string failure;  // why it will never be
    ConsentHold consentHold;
};
