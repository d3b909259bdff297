#include "cars/upgrades/performance_parts.h"

#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/format.h"

using PartSlots = PerformancePartsHolder;

DESCRIBE_ENUM(PerformancePartType, Generic, ManufacturerSpecific);
DESCRIBE_ENUM(PerformancePartSlotState, Empty, Full, StageRequired, StarUpRequired);
DESCRIBE(PerformancePart) {
    FIELD(totalCount).Saved("tc");
    FIELD(carClass);
    FIELD(rarity);
    FIELD(relatedUpgradeType);
    FIELD(carManufacturer);
}
DESCRIBE(AllPerformanceParts_SO) {
    Base<SaveableDatabaseRootOnly<PerformancePart>>();
    FIELD(hasGenericParts);
}
DESCRIBE(PerformancePartsHolder) {
    FIELD(upgradeVariable).MayBeEmpty();
    FIELD(performancePartsIds).Saved("ids");
    FIELD(performanceParts);
}

namespace {

const PerformancePartUnlockData& UnlockOfSlot(int index) {
    return CarSystemConstantsHolder_SO::Instance()->carConstantsHolder->performancePartUnlockData[static_cast<size_t>(index)];
}

Ref<PerformancePart> GenericPart(CarClass carClass, CarUpgradeType type, Rarity rarity) {
    Ref<PerformancePart> part = New<PerformancePart>();
    part->name = part->id = Format("Part_{0}_{1}_{2}", carClass, type, rarity);
    part->carClass = carClass;
    part->relatedUpgradeType = type;
    part->rarity = rarity;
    return part;
}

}  // namespace

PerformancePartType PerformancePart::PerformancePartType() const {
    return carManufacturer == CarManufacturer::GENERIC ? PerformancePartType::Generic : PerformancePartType::ManufacturerSpecific;
}

float PerformancePart::BoostLevel() const {
    const int steps = static_cast<int>(rarity) + (PerformancePartType() == PerformancePartType::Generic ? 1 : 2);
    return static_cast<float>(steps) * baseBoostValue;
}

void AllPerformanceParts_SO::OnLoaded() {
    if (!hasGenericParts) return;
    for (CarClass carClass : EnumValues<CarClass>())
        for (CarUpgradeType type : kCarUpgradeTypes)
            for (Rarity rarity : EnumValues<Rarity>()) items.push_back(GenericPart(carClass, type, rarity));
}

PerformancePartSlotState PartSlots::GetState(int index) const {
    const PerformancePartUnlockData& unlock = UnlockOfSlot(index);
    if (unlock.UseStarEarned && upgradeVariable->StarsEarned() < unlock.UnlockAtStarEarned)
        return PerformancePartSlotState::StarUpRequired;
    if (!unlock.UseStarEarned && upgradeVariable->StageLevel() < static_cast<float>(unlock.UnlockAtStage))
        return PerformancePartSlotState::StageRequired;
    return GetPerformancePart(index) ? PerformancePartSlotState::Full : PerformancePartSlotState::Empty;
}

int PartSlots::CountOf(PerformancePartSlotState state) const {
    int count = 0;
    for (int slot = 0; slot < PerformancePart::PerformancePartSlotCount; ++slot) count += GetState(slot) == state;
    return count;
}

int PartSlots::GetUnlockStage(int index) const { return UnlockOfSlot(index).UnlockAtStage; }
int PartSlots::GetRequiredStar(int index) const { return UnlockOfSlot(index).UnlockAtStarEarned; }

List<Ref<PerformancePart>> PartSlots::GetUsingPerformanceParts() const {
    List<Ref<PerformancePart>> parts;
    for (int slot = 0; slot < PerformancePart::PerformancePartSlotCount; ++slot)
        if (GetPerformancePart(slot) && GetState(slot) == PerformancePartSlotState::Full)
            parts.push_back(GetPerformancePart(slot));
    return parts;
}

void PartSlots::UsePartAtIndex(int index, const Ref<PerformancePart>& part) {
    const Ref<PerformancePart> fitted = part;  // it may be the slot's own reference
    if (GetPerformancePart(index)) RemovePartFromIndex(index);
    if (!fitted) return;
    performanceParts[static_cast<size_t>(index)] = fitted;
    performancePartsIds[static_cast<size_t>(index)] = fitted->id;
    ++fitted->useCount;
}

void PartSlots::RemovePartFromIndex(int index) {
    const auto slot = static_cast<size_t>(index);
    if (const Ref<PerformancePart> part = std::exchange(performanceParts.at(slot), nullptr)) --part->useCount;
    performancePartsIds[slot].clear();
}

void PartSlots::FillSOsFromIds(const AllPerformanceParts_SO& allParts) {
    for (int slot = 0; slot < PerformancePart::PerformancePartSlotCount; ++slot)
        UsePartAtIndex(slot, allParts.FindItemById(performancePartsIds[static_cast<size_t>(slot)]));
}

bool PartSlots::IsDefault() const { return std::ranges::all_of(performancePartsIds, &std::string::empty); }

void PartSlots::SetToDefaultValues() {
    performancePartsIds = {};
    performanceParts = {};
}

const Ref<AllPerformanceParts_SO>& AllPerformanceParts_SO::Instance() {
    return OnlyAsset<AllPerformanceParts_SO>("AllPerformanceParts_SO");
}
