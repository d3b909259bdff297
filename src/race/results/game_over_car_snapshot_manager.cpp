#include "race/results/game_over_car_snapshot_manager.h"

#include "cars/catalogue/car_database.h"
#include "engine/render/texture.h"
#include "engine/text/format.h"
#include "engine/ui/sprite.h"
#include "foundation/events/hubs.h"
#include "presentation/snapshots/photo_booth.h"
#include "race/results/game_over_world_releaser.h"

DESCRIBE(GameOverCarSnapshotManager) {}

namespace {

void ReportProgress(std::string_view step) {
    if (GameOverWorldReleaser::Probe) GameOverWorldReleaser::Probe(step);
}

}  // namespace

bool GameOverCarSnapshotManager::HasSnapshotRig(const Ref<CarDatabase_SO>& car) {
    return car && car->RuntimeTransform && CarSnapshotHelper::HasSnapshotRig(*car->RuntimeTransform);
}

void GameOverCarSnapshotManager::Take(const Ref<CarDatabase_SO>& opponent) {
    if (!IsOpponentCardEnabled || !HasSnapshotRig(opponent)) return InGameHub::GameOverSnapshotPhaseEnded();
    ReportProgress("boothLoad");
    StartRoutine(Shoot(opponent));
}

Routine GameOverCarSnapshotManager::Shoot(Ref<CarDatabase_SO> opponent) {
    co_await CaptureOpponentCard(opponent);
    if (OpponentSprite) InGameHub::GameOverSnapshotsTaken();
    InGameHub::GameOverSnapshotPhaseEnded();
}

Routine GameOverCarSnapshotManager::CaptureOpponentCard(Ref<CarDatabase_SO> opponent) {
    PhotoBoothLoader booth;
    co_await booth.Instantiate();
    if (booth.IsLoaded()) ReportProgress("boothReady");
    if (!booth.ResolveMaterial() || !HasSnapshotRig(opponent) || !opponent->RuntimeTransform->object->IsActive()) co_return;
    try {
        const Ref<Texture> card = New<Texture>(CarCardCapture::Width, CarCardCapture::Height);
        const PhotoBoothLoader::Shot shot = booth.Shoot(*opponent->RuntimeTransform, *card, Supersample);
        LogInfo(Format("CARCARD gameover x{0} car={1} {2}", Supersample, opponent->name, shot.ToText()));
        OpponentSprite = New<Sprite>(card);
    } catch (const std::exception& error) {
        LogError(error.what());
    }
}

void GameOverCarSnapshotManager::OnDisableInit() {
    GeneralShapshotManager::OnDisableInit();
    StopAllRoutines();
    OpponentSprite = nullptr;
}
