#include "ui/loading/loading_ui_view_manager.h"

#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/loading/scene_change.h"

DESCRIBE(LoadingUIViewManager) {}

Routine LoadingUIViewManager::LoadSecondScene() {
    Quenbrel::Common::EventManager::SceneReadyToPlay();
    co_await NextFrame();
    const std::string next = GlobalVariablesHolder_SO::Instance()->SecondSceneName;
    if (!next.empty()) ::StartRoutine(ChangeScene(next));
}
