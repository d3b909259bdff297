#pragma once

#include "foundation/init/mono_init.h"
#include "foundation/types/cars.h"

class AllPerformanceParts_SO;
class CarDatabase_SO;
class PerformancePart;

// Which parts the player has, and where they are fitted.
class PerformancePartsManager : public SubManager {
public:
    Ref<AllPerformanceParts_SO> allPerformanceParts;

    void InitAwake() override { FillPerformanceParts(); }
    void FillPerformanceParts();  // finds the parts of the saved slots

    Ref<PerformancePart> GetPerformancePartyByID(std::string_view id) const;
    static bool IsPerformancePartCompatibleWithCar(const CarDatabase_SO& car, const PerformancePart& part, CarUpgradeType type);
    List<Ref<PerformancePart>> GetCompatiblePerformanceParts(const CarDatabase_SO& car, CarUpgradeType type) const;
    List<Ref<PerformancePart>> GetAvailablePerformanceParts(const CarDatabase_SO& car, CarUpgradeType type) const;  // and spare
    int GetOwnedPerformancePartsCount(CarUpgradeType type) const;
    static int GetPerformancePartUseCount(const Ref<PerformancePart>& part);  // in open slots
    static List<Ref<CarDatabase_SO>> GetPerformancePartCars(const Ref<PerformancePart>& part);

    // Both tell the hub, and save. False: it does not fit, or none is spare.
    bool UsePerformancePartAtIndex(const Ref<CarDatabase_SO>& car, const Ref<PerformancePart>& part, CarUpgradeType type,
                                   int index);
    void RemovePerformancePartFromIndex(const Ref<CarDatabase_SO>& car, CarUpgradeType type, int index);
};
