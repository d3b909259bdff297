#include "ui/framework/loading/boot_view_managers.h"

#include "app/boot/reference_manager_global.h"
#include "app/consent/consent_manager.h"
#include "engine/ui/views/game_event.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/core/ui_events.h"

using namespace Quenbrel;

DESCRIBE(ConsentViewManager) {}
DESCRIBE(WaitSaveViewManager) {}
DESCRIBE(LoadingUIViewManager) {}

void ConsentViewManager::FirstInit() {
    ViewManagerBase::FirstInit();
    ReferenceManager_Global::Instance()->consentManager->BeginBootConsent();
    GameEvents::Send(GameEventNameStrings::ConsentApproved);
}

void WaitSaveViewManager::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    StartRoutine(WaitForManagers());
}

Routine WaitSaveViewManager::WaitForManagers() {
    do co_await NextFrame();
    while (!GlobalVariablesHolder_SO::Instance()->InitCompleted);
    GameEvents::Send(GameEventNameStrings::OnGlobalManagerInited);
}

void LoadingUIViewManager::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    StartRoutine(LoadSecondScene());
}

Routine LoadingUIViewManager::LoadSecondScene() {
    Common::EventManager::SceneReadyToPlay();
    co_await NextFrame();
    UI::EventManager::LoadScene(GlobalVariablesHolder_SO::Instance()->SecondSceneName, false, false);
}
