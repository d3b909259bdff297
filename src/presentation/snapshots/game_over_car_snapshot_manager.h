#pragma once

#include "foundation/init/mono_init.h"

class CarDatabase_SO;
class Sprite;

// The picture of the opponent's car on the results. The race's world stays until the hub hears that this phase has ended.
class GameOverCarSnapshotManager : public MonoInit_Base {
public:
    Ref<Sprite> OpponentSprite;  // empty when none was taken

    void Take(const Ref<CarDatabase_SO>& opponent);  // also without one
};
