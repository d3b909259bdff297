#include "cars/upgrades/performance_parts_manager.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/performance_parts.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/events/car_system.h"

using PartsManager = PerformancePartsManager;

DESCRIBE(PerformancePartsManager) { FIELD(allPerformanceParts); }

namespace {

PerformancePartsHolder& SlotsOf(const CarDatabase_SO& car, CarUpgradeType type) {
    return *car.carUpgradeVariablesHolder->GetUpgradeVariableByType(type)->performancePartsHolder;
}

int TimesFitted(const Ref<PerformancePart>& part, const CarDatabase_SO& car) {
    return static_cast<int>(std::ranges::count(SlotsOf(car, part->relatedUpgradeType).GetUsingPerformanceParts(), part));
}

}  // namespace

void PartsManager::FillPerformanceParts() {
    for (const auto& car : AllCarsDatabase_SO::Instance()->GetUnlockedCars())
        for (CarUpgradeType type : kCarUpgradeTypes) SlotsOf(*car, type).FillSOsFromIds(*allPerformanceParts);
}

Ref<PerformancePart> PartsManager::GetPerformancePartyByID(std::string_view id) const {
    return allPerformanceParts->FindItemById(id);
}

bool PartsManager::IsPerformancePartCompatibleWithCar(const CarDatabase_SO& car, const PerformancePart& part,
                                                      CarUpgradeType type) {
    return part.relatedUpgradeType == type && part.carClass == car.CarClass() &&
           (part.PerformancePartType() == PerformancePartType::Generic || part.carManufacturer == car.Manufacturer());
}

List<Ref<PerformancePart>> PartsManager::GetCompatiblePerformanceParts(const CarDatabase_SO& car, CarUpgradeType type) const {
    List<Ref<PerformancePart>> parts = allPerformanceParts->items;
    std::erase_if(parts, [&](const auto& part) { return !IsPerformancePartCompatibleWithCar(car, *part, type); });
    return parts;
}

List<Ref<PerformancePart>> PartsManager::GetAvailablePerformanceParts(const CarDatabase_SO& car, CarUpgradeType type) const {
    List<Ref<PerformancePart>> parts = GetCompatiblePerformanceParts(car, type);
    std::erase_if(parts, [](const auto& part) { return part->useCount >= part->totalCount; });
    return parts;
}

int PartsManager::GetOwnedPerformancePartsCount(CarUpgradeType type) const {
    int count = 0;
    for (const auto& part : allPerformanceParts->items)
        if (part->relatedUpgradeType == type) count += part->totalCount;
    return count;
}

int PartsManager::GetPerformancePartUseCount(const Ref<PerformancePart>& part) {
    int count = 0;
    for (const auto& car : AllCarsDatabase_SO::Instance()->GetUnlockedCars()) count += TimesFitted(part, *car);
    return count;
}

List<Ref<CarDatabase_SO>> PartsManager::GetPerformancePartCars(const Ref<PerformancePart>& part) {
    List<Ref<CarDatabase_SO>> cars = AllCarsDatabase_SO::Instance()->GetUnlockedCars();
    std::erase_if(cars, [&](const auto& car) { return TimesFitted(part, *car) == 0; });
    return cars;
}

bool PartsManager::UsePerformancePartAtIndex(const Ref<CarDatabase_SO>& car, const Ref<PerformancePart>& part,
                                             CarUpgradeType type, int index) {
    if (!IsPerformancePartCompatibleWithCar(*car, *part, type) || part->useCount >= part->totalCount) return false;
    SlotsOf(*car, type).UsePartAtIndex(index, part);
    Quenbrel::CarSystem::EventManager::PerformancePartInstalled(car, type, index, part);
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
    return true;
}

void PartsManager::RemovePerformancePartFromIndex(const Ref<CarDatabase_SO>& car, CarUpgradeType type, int index) {
    SlotsOf(*car, type).RemovePartFromIndex(index);
    Quenbrel::CarSystem::EventManager::PerformancePartRemoved(car, type, index);
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
}
