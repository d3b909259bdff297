// Parts that are collected, and fitted into the slots of a line of upgrades to raise it further.
#pragma once

#include "cars/catalogue/car_identity.h"
#include "foundation/holders/buyable.h"
#include "foundation/types/cars.h"

class UpgradeVariable;

enum class PerformancePartType { Generic, ManufacturerSpecific };
enum class PerformancePartSlotState { Empty, Full, StageRequired, StarUpRequired };

class PerformancePart : public Buyable {
public:
    static constexpr int PerformancePartSlotCount = 5;  // of each line
    static constexpr float baseBoostValue = 0.2f;       // levels for each step of rarity

    CarClass carClass = CarClass::D;
    Rarity rarity = Rarity::Common;
    CarUpgradeType relatedUpgradeType = CarUpgradeType::TopSpeed;
    CarManufacturer carManufacturer = CarManufacturer::GENERIC;  // GENERIC fits all
    int totalCount = 0;                                          // owned ones
    int useCount = 0;                                            // fitted ones; counted anew at the start

    ::PerformancePartType PerformancePartType() const;
    float BoostLevel() const;  // levels that it adds
    void IncreaseTotalCount(int amount) { totalCount += amount; }

    Ref<Currency> Price() const override { return {}; }
    bool IsDefault() const override { return totalCount == 0; }
    void SetToDefaultValues() override { totalCount = useCount = 0; }
};

// Besides its authored items it has a generic part for each class, line and rarity, known as "Part_D_TopSpeed_Rare".
class AllPerformanceParts_SO : public SaveableDatabaseRootOnly<PerformancePart> {
public:
    static const Ref<AllPerformanceParts_SO>& Instance();

    bool hasGenericParts = false;
    void OnLoaded() override;
};

// The slots of one line. A part in a slot that is not open stays there, and does nothing.
class PerformancePartsHolder : public Object, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    template <class T>
    using Slots = std::array<T, PerformancePart::PerformancePartSlotCount>;

    Ref<UpgradeVariable> upgradeVariable;
    Slots<std::string> performancePartsIds;  // what is saved
    Slots<Ref<PerformancePart>> performanceParts;

    bool IsPerformancePartsAvailable() const { return !performanceParts.empty(); }
    PerformancePartSlotState GetState(int index) const;
    int GetEmptySlotCount() const { return CountOf(PerformancePartSlotState::Empty); }
    int GetFullSlotCount() const { return CountOf(PerformancePartSlotState::Full); }
    int GetUnlockStage(int index) const;
    int GetRequiredStar(int index) const;
    const Ref<PerformancePart>& GetPerformancePart(int index) const { return performanceParts.at(static_cast<size_t>(index)); }
    List<Ref<PerformancePart>> GetUsingPerformanceParts() const;  // of the full slots

    void UsePartAtIndex(int index, const Ref<PerformancePart>& part);  // in place of the one that is there
    void RemovePartFromIndex(int index);
    void FillSOsFromIds(const AllPerformanceParts_SO& allParts);

    bool IsDefault() const override;
    void SetToDefaultValues() override;

private:
    int CountOf(PerformancePartSlotState state) const;
};
