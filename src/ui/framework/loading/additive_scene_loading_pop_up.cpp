#include "ui/framework/loading/additive_scene_loading_pop_up.h"

#include "engine/ui/label.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/scenes/additive_scene_loader_controller.h"
#include "ui/framework/loading/loading_pop_up_info.h"
#include "ui/framework/loading/progressor.h"

DESCRIBE(AdditiveSceneLoadingPopup) {
    FIELD(loadingPopupInfo);
    FIELD(progressor);
}
DESCRIBE(LoadingPopupRemoteOP) { FIELD(progress); }

void AdditiveSceneLoadingPopup::FirstInit() {
    PopUpBase::FirstInit();
    List<SceneInfo> scenes;
    for (SceneNames scene : Data()->sceneNamesToLoad)
        scenes.push_back(GlobalConstantsHolder_SO::Instance()->sceneNames.At(scene));
    controller = New<AdditiveSceneLoaderController>(std::move(scenes), false);
    progressor->SetValue(0, true);
    StartRoutine(StartSceneLoading());
}

void AdditiveSceneLoadingPopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    loadingPopupInfo->OnEnableInit();
}

void AdditiveSceneLoadingPopup::OnDisableInitAfterHide() {
    PopUpBase::OnDisableInitAfterHide();
    loadingPopupInfo->OnDisableInit();
}

Routine AdditiveSceneLoadingPopup::StartSceneLoading() {
    co_await NextFrame();
    controller->LoadScenes(Bind<&AdditiveSceneLoadingPopup::OnLoaded>(this), Bind<&AdditiveSceneLoadingPopup::OnFailed>(this));
}

void AdditiveSceneLoadingPopup::OnLoaded() {
    progressor->SetValue(100);
    StartRoutine(SendReadyEvent());
}

void AdditiveSceneLoadingPopup::OnFailed(std::string) {
    controller->UnloadScenes();
    uIPopup->Hide();
}

Routine AdditiveSceneLoadingPopup::SendReadyEvent() {
    co_await NextFrame();
    Data()->callbackOnLoad(controller);
    co_await NextFrame();
    uIPopup->Hide();
}

// A load tells only whether it is done, nothing in between.
void LoadingPopupRemoteOP::UpdateInit(float) {
    if (Data()->asyncOperationHandle->IsDone()) uIPopup->Hide();
    else progress->SetText("0");
}
