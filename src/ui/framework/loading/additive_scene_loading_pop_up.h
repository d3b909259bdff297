// Covers the screen while scenes are added to the one that is open, and shows how far a download is.
#pragma once

#include "engine/events/event.h"
#include "foundation/types/app.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class AdditiveSceneLoaderController;
class AssetLoad;
class Label;
class LoadingPopupInfo;
class Progressor;

class AdditiveSceneLoadingPopupData : public Object {
public:
    using Loaded = Handler<Ref<AdditiveSceneLoaderController>>;  // gets what unloads them again
    AdditiveSceneLoadingPopupData(List<SceneNames> scenes, Loaded loaded)
        : sceneNamesToLoad(std::move(scenes)), callbackOnLoad(std::move(loaded)) {}

    List<SceneNames> sceneNamesToLoad;
    Loaded callbackOnLoad;  // never, when one of them cannot be loaded
};

class AdditiveSceneLoadingPopup : public PopUpOf<AdditiveSceneLoadingPopupData> {
public:
    Ref<LoadingPopupInfo> loadingPopupInfo;
    Ref<Progressor> progressor;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInitAfterHide() override;

private:
    Routine StartSceneLoading();
    void OnLoaded();
    void OnFailed(std::string part);
    Routine SendReadyEvent();

    Ref<AdditiveSceneLoaderController> controller;
};

class LoadingPopupRemoteOPDATA : public Object {
public:
    explicit LoadingPopupRemoteOPDATA(Ref<AssetLoad> download) : asyncOperationHandle(std::move(download)) {}
    Ref<AssetLoad> asyncOperationHandle;
};

class LoadingPopupRemoteOP : public PopUpOf<LoadingPopupRemoteOPDATA>, public IUpdateInit {
public:
    Ref<Label> progress;

    void UpdateInit(float deltaTime) override;
};
