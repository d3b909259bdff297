// How hard the progression model makes a race, and against what it measures the rivals.
#include "career/catalogue/chapter.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/constants/race_constants.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"

Ref<DynamicDifficulty> ProgressionModel_SO::Difficulty() {
    if (!difficulty) difficulty = New<DynamicDifficultyProgressionModel>(*this);
    return difficulty;
}

// Chapter series go by sources alone, the others by nonChapterModelCategories. A chapter's
// FastBuck series with authored difficulty therefore stays authored, although FastBuck is in the
// default list.
bool ProgressionModel_SO::UsesModelDifficulty(const Ref<RaceCategoryListHolder_SO>& category) const {
    if (category.As<ChapterRaceCategoryListHolder_SO>()) return UsesModel(category, ProgressionValue::Difficulty);
    return category && nonChapterModelCategories.Contains(category->raceCategory);
}

bool ProgressionModel_SO::UsesModelDifficulty(const Race& race) const {
    return UsesModelDifficulty(race->raceCategoryListHolder);
}

// The table comes first, and its difficulty is given whatever the source says; the curve serves
// races outside the chapters.
float ProgressionModel_SO::GetRaceDifficulty(const Race& race) {
    if (const RaceEntry* entry = TryGetEntry(race)) return entry->Difficulty;
    const auto& series = race->raceCategoryListHolder;
    // A chapter race gets here when the table has no entry for it, and the curve for the other
    // series must not stand in.
    if (series.As<ChapterRaceCategoryListHolder_SO>() || !UsesModelDifficulty(series))
        throw std::logic_error("[ProgressionModel_SO] " + race->name +
                               ": zorluğu yok (modelin yarışlarında değil, chapter dışı model kategorisinde de değil).");
    // With the default curve the third of five races has progress 0.5 and difficulty 1.75. The
    // outer clamp holds a steeper curve to the scale.
    return Clamp(nonChapterDifficultyByProgress.At(Clamp01(Progress(race->raceIndex, series->RaceCount()))), 0, 4);
}

std::optional<DifficultyAnchor> ProgressionModel_SO::AnchorOf(DynamicDifficultyType type) {
    switch (type) {
        case DynamicDifficultyType::BasedOnCar:
        case DynamicDifficultyType::BasedOnPreDefinedDifficultyBasedOnCar: return DifficultyAnchor::Car;
        case DynamicDifficultyType::BasedOnPreDefinedDifficulty: return DifficultyAnchor::Garage;
        case DynamicDifficultyType::BasedOnRaceIndex: return DifficultyAnchor::Fixed;
        default: return {};
    }
}

DifficultyAnchor ProgressionModel_SO::GetAnchor(const Race& race) const {
    const auto& series = race->raceCategoryListHolder;
    const auto fault = [&](const std::string& what) {
        return std::logic_error("[ProgressionModel_SO] " + series->name + ": " + what);
    };
    // The authored strategy is read for its type alone: it picks the anchor, while the difficulty
    // number comes from the model.
    const auto strategy = RaceConstants_SO::Instance()->GetAuthoredCategoryDifficulty(series);
    if (!strategy) throw fault("zorluk tipi atanmamış, çapa seçilemiyor.");
    const auto anchor = AnchorOf(strategy->DynamicDifficultyType());
    if (!anchor) throw fault(Format("{0} zorluk tipinin model karşılığı yok.", strategy->DynamicDifficultyType()));
    // A fixed anchor needs the expected vehicle point from the table, which holds chapter races
    // only.
    if (anchor == DifficultyAnchor::Fixed && !series.As<ChapterRaceCategoryListHolder_SO>())
        throw fault(
            "chapter dışında beklenen güç yok, BasedOnRaceIndex (sabit güç) seçilemez; "
            "BasedOnCar ya da BasedOnPreDefinedDifficulty seç.");
    // When the race forces a car, that car becomes the measure instead of the garage.
    return anchor == DifficultyAnchor::Garage && RacePlayerCarResolver::ForcesCar(race) ? DifficultyAnchor::Car : *anchor;
}

// The order matters: GetAnchor throws for a series without a usable strategy, and races with
// authored difficulty must not get that far.
bool ProgressionModel_SO::IsAnchoredToPlayer(const Race& race) const {
    return UsesModelDifficulty(race) && GetAnchor(race) != DifficultyAnchor::Fixed;
}

std::optional<float> ProgressionModel_SO::GarageVehiclePoint(const Ref<RaceCategoryListHolder_SO>& category, CarClass carClass) {
    return category->SavedDifficultiesData.ReferenceVehiclePoint(carClass);
}

float ProgressionModel_SO::AnchorVehiclePoint(const Race& race, const Ref<CarDatabase_SO>& car) {
    return AnchorVehiclePoint(race, car->carUpgradeVariablesHolder->GetVehiclePoint(), car->CarClass());
}

float ProgressionModel_SO::AnchorVehiclePoint(const Race& race, float playerVehiclePoint, CarClass playerClass) {
    switch (GetAnchor(race)) {
        case DifficultyAnchor::Garage:
            // Without a saved value for this class the player's own point stands in, so the anchor
            // acts as Car.
            return GarageVehiclePoint(race->raceCategoryListHolder, playerClass).value_or(playerVehiclePoint);
        case DifficultyAnchor::Fixed: return GetExpectedVehiclePoint(race);
        default: return playerVehiclePoint;
    }
}

float ProgressionModel_SO::TargetVehiclePoint(const Race& race, float anchorVehiclePoint, int slotOffset) {
    const auto& settings = OpponentDifficultySettings_SO::Instance();
    // Offset 0 gets the race's full difficulty. At difficulty 3 with a step of 0.25, offset 2 is
    // measured at 2.5.
    const float eased = GetRaceDifficulty(race) - settings->difficultyStepBetweenOpponents * static_cast<float>(slotOffset);
    return anchorVehiclePoint * settings->GetVehiclePointRatio(eased);
}

float ProgressionModel_SO::GetOpponentTargetVehiclePoint(const Race& race, int slotOffset, float playerVehiclePoint,
                                                         CarClass playerClass) {
    return TargetVehiclePoint(race, AnchorVehiclePoint(race, playerVehiclePoint, playerClass), slotOffset);
}

float ProgressionModel_SO::PlayerDifficulty(const Race& race, const Ref<CarDatabase_SO>& car) {
    return PlayerDifficulty(race, car->carUpgradeVariablesHolder->GetVehiclePoint(), car->CarClass());
}

// Goes back from strength to difficulty, with the target of offset 0 set against the car given.
// For an anchor of 600 and a ratio of 0.9 the target is 540; a player at 540 then faces a ratio of
// 1, not 0.9.
float ProgressionModel_SO::PlayerDifficulty(const Race& race, float playerVehiclePoint, CarClass playerClass) {
    const float anchor = AnchorVehiclePoint(race, playerVehiclePoint, playerClass);
    // With equal points the division would give back the race's own ratio, so the lookup is
    // skipped. A Car anchor ends here.
    if (Approximately(anchor, playerVehiclePoint)) return GetRaceDifficulty(race);
    return OpponentDifficultySettings_SO::Instance()->GetDifficulty(TargetVehiclePoint(race, anchor, 0) / playerVehiclePoint);
}
