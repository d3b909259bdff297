#include "ui/loading/scene_change.h"

#include "app/boot/load_timeline.h"
#include "app/boot/manager_calls.h"
#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/ui/views/game_event.h"
#include "foundation/events/common.h"
#include "foundation/helpers/ui_names.h"

using namespace Quenbrel::Common;
using Stage = LoadTimeline::Stage;

Routine ChangeScene(std::string name) {
    if (!Scenes::Exists(name)) {
        LogError("There is no scene \"" + name + "\": the player stays where he is");
        co_return;
    }
    LoadTimeline::Begin(name);
    EventManager::WillStartLoadingScene(name);
    StartStep("The end of the old scene", [] { GameEvents::Send(GameEventNameStrings::StartLoadScene); });
    LoadTimeline::Mark(Stage::LoadStart);
    const Ref<SceneLoad> load = Scenes::Load(name);
    co_await *load;
    LoadTimeline::Mark(Stage::Activated);
    Assets::ReleaseUnused();
    LoadTimeline::Mark(Stage::UnloadUnused);
    EventManager::SceneAboutToBeReady();
    LoadTimeline::Mark(Stage::Ready);
    EventManager::SceneReadyToPlay();
    LoadTimeline::Mark(Stage::ReadyCallbacks);
}
