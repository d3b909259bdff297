#pragma once

#include "presentation/snapshots/general_snapshot_manager.h"

class CarDatabase_SO;
class Sprite;

// The picture of the opponent's car on the results. The race's world stays until the hub hears that this phase has ended.
class GameOverCarSnapshotManager : public GeneralShapshotManager {
public:
    static inline bool IsOpponentCardEnabled = true;
    static inline int Supersample = 2;

    Ref<Sprite> OpponentSprite;  // empty when none was taken

    static bool HasSnapshotRig(const Ref<CarDatabase_SO>& car);
    void Take(const Ref<CarDatabase_SO>& opponent);  // also without one

    void OnDisableInit() override;

private:
    Routine Shoot(Ref<CarDatabase_SO> opponent);
    Routine CaptureOpponentCard(Ref<CarDatabase_SO> opponent);
};
