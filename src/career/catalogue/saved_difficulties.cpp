/*
 * Records the best upgrade level and vehicle points of the player's unlocked cars by class, and
 * answers later questions from that record. Capture fills all fields at once; HasSnapshot then
 * decides whether the Reference methods read the record or measure the garage afresh.
 */
#include "career/catalogue/saved_difficulties.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"

DESCRIBE(SavedDifficulties) {
    FIELD(savedDifficulties).Saved("d");
    FIELD(lastSaveRaceIndex).Saved("i");
    FIELD(savedVehiclePoints).Saved("v");
    FIELD(snapshotVersion).Saved("sv");
}

namespace {

std::optional<float> BestOwned(CarClass carClass, float (CarUpgradeVariablesHolder::*measure)() const) {
    std::optional<float> best;
    // An empty optional compares less than any value, so the first car of the class always
    // replaces it, even with a measure of 0 or below.
    for (const auto& car : AllCarsDatabase_SO::Instance()->GetUnlockedCars())
        if (car->CarClass() == carClass) best = std::max(best, std::optional((*car->carUpgradeVariablesHolder.*measure)()));
    return best;
}

}  // namespace

float SavedDifficulties::BestLevel(CarClass carClass) {
    return BestOwned(carClass, &CarUpgradeVariablesHolder::GetAverageUpgradeLevel).value_or(1);
}

std::optional<float> SavedDifficulties::BestVehiclePoint(CarClass carClass) {
    return BestOwned(carClass, &CarUpgradeVariablesHolder::GetVehiclePoint);
}

OrderedMap<CarClass, float> SavedDifficulties::CaptureBestLevels() {
    OrderedMap<CarClass, float> levels;
    for (CarClass carClass : EnumValues<CarClass>()) levels[carClass] = BestLevel(carClass);
    return levels;
}

OrderedMap<CarClass, float> SavedDifficulties::CaptureBestVehiclePoints() {
    OrderedMap<CarClass, float> points;
    for (CarClass carClass : EnumValues<CarClass>())
        if (const auto best = BestVehiclePoint(carClass)) points[carClass] = *best;
    return points;
}

bool SavedDifficulties::IsSound() const {
    return !HasSnapshot() || std::ranges::all_of(EnumValues<CarClass>(), [this](CarClass carClass) {
        // Missing points pass, because the class may not have been owned; stored points of 0 or
        // less fail. The level must be there, since ReferenceLevel reads it without a fallback.
        return savedDifficulties.Contains(carClass) && ReferenceVehiclePoint(carClass).value_or(1) > 0;
    });
}

void SavedDifficulties::Capture(int cursorIndex) {
    *this = {CaptureBestLevels(), cursorIndex, CaptureBestVehiclePoints(), kSnapshotVersion};
}

bool SavedDifficulties::DropLaunchSnapshot(bool isCursorAtFirst) {
    // With the current version at 1, a snapshot of version 0 goes only while the cursor is at the
    // first race; later it is kept.
    if (!HasSnapshot() || snapshotVersion >= kSnapshotVersion || !isCursorAtFirst) return false;
    *this = {};
    return true;
}

float SavedDifficulties::ReferenceLevel(CarClass carClass) const {
    return HasSnapshot() ? savedDifficulties.At(carClass) : BestLevel(carClass);
}

std::optional<float> SavedDifficulties::ReferenceVehiclePoint(CarClass carClass) const {
    if (!HasSnapshot()) return BestVehiclePoint(carClass);
    const float* saved = savedVehiclePoints.Find(carClass);
    // A class missing from the snapshot stays without points, even if the player has bought such a
    // car since.
    return saved ? std::optional(*saved) : std::nullopt;
}
