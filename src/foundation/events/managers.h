// What views tell the managers that are always there, and what the store's list of cars asks for.
#pragma once

#include "foundation/events/hub.h"

class AssetLoad;
class CarDatabase_SO;
class SceneObject;

namespace Quenbrel::Managers::EventManager {

EVENT(FullscreenViewEnabled, bool);
EVENT(OnlyUIViewEnabled, bool);
EVENT(ShowRemoteOperationProgress, Ref<AssetLoad>);
EVENT(CarUnlockTimelineCompleted);

}  // namespace Quenbrel::Managers::EventManager

namespace Quenbrel::Managers::StoreCarListScene::EventManager {

EVENT(CarSpawnRequest, Ref<CarDatabase_SO>);
EVENT(ReleaseSpawnedCar);
EVENT(CarSpawned, Ref<SceneObject>);

}  // namespace Quenbrel::Managers::StoreCarListScene::EventManager
