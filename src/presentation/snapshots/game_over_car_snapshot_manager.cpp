#include "presentation/snapshots/game_over_car_snapshot_manager.h"

#include "foundation/events/in_game.h"

DESCRIBE(GameOverCarSnapshotManager) {}

void GameOverCarSnapshotManager::Take(const Ref<CarDatabase_SO>&) {
    Quenbrel::InGameSystem::EventManager::GameOverSnapshotPhaseEnded();
}
