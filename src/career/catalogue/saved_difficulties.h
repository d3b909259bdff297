#pragma once

#include "engine/core/ordered_map.h"
#include "foundation/types/cars.h"

// How strong the player's garage was at some point of a series. Rivals are measured against it, so that upgrades bought since
// then are felt.
struct SavedDifficulties {
    static constexpr int kSnapshotVersion = 1;

    OrderedMap<CarClass, float> savedDifficulties;   // the best average stage level
    int lastSaveRaceIndex = -1;                      // the series' cursor then; -1: there is no snapshot
    OrderedMap<CarClass, float> savedVehiclePoints;  // only of classes that he owned
    int snapshotVersion = 0;

    bool HasSnapshot() const { return lastSaveRaceIndex >= 0; }
    bool IsSound() const;  // none, or one with a level for each class and points above 0
    void Capture(int cursorIndex);
    bool DropLaunchSnapshot(bool isCursorAtFirst);  // one that an older version took before the first race

    // From the snapshot, or without one from the garage as it is.
    float ReferenceLevel(CarClass carClass) const;
    std::optional<float> ReferenceVehiclePoint(CarClass carClass) const;

    static float BestLevel(CarClass carClass);  // 1 without a car of the class
    static std::optional<float> BestVehiclePoint(CarClass carClass);
    static OrderedMap<CarClass, float> CaptureBestLevels();
    static OrderedMap<CarClass, float> CaptureBestVehiclePoints();
};
