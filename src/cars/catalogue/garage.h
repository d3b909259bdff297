#pragma once

#include "foundation/save/saveable.h"

class CarDatabase_SO;

// In which order the player's cars stand in the garage. It mends itself whenever it is read: cars that cannot be shown
// drop out, newly unlocked ones join at the end. An id that is asked for and not there is the empty text.
class Garage_SO : public SaveableDatabaseRootOnly<SaveableDataAsset> {
public:
    static const Ref<Garage_SO>& Instance();

    using Page = List<std::string>;  // car ids

    List<Page> garageIndexAndCarIDListList;  // as saved; older versions had several pages
    bool IsGarageChanged = false;            // the player has chosen another car or order
    Ref<CarDatabase_SO> NewCar;              // the last one added

    Page& GetStoredCarIds();
    int GetUnlockedCarCount() { return GetStoredCarIds().Count(); }
    bool ContainsCar(const std::string& id) { return GetGarageIndexOfCar(id) >= 0; }
    int GetGarageIndexOfCar(const std::string& id);  // -1: nowhere
    static bool IsCarSelectable(const Ref<CarDatabase_SO>& car);
    static bool IsCarSelectable(const std::string& id);

    // What screens see: a page for each car, of which only the active car's is filled.
    const List<Page>& GarageIndexAndCarIDListList();
    const Page& ActiveGarageCarIdList();
    std::string GetCarIdInActiveGarage(int index);
    std::optional<Page> GetCarIdsInGarage(int index);

    int GetActiveCarIndex();  // -1: it is not in the garage
    int ActiveGarageIndex() { return std::max(0, GetActiveCarIndex()); }
    std::string GetCarIdByActiveCarOffset(int offset);
    std::string GetNextCarIdInGarageByActiveCar() { return GetCarIdByActiveCarOffset(1); }
    std::string GetPreviousCarIdInGarageByActiveCar() { return GetCarIdByActiveCarOffset(-1); }
    bool IsNextCarExist();
    bool IsPreviousCarExist() { return GetActiveCarIndex() > 0; }
    bool IsNextGarageExist() const { return false; }
    bool IsPreviousGarageExist() const { return false; }

    void AddCar(const Ref<CarDatabase_SO>& car);
    void SetActiveGarageIndex(int index);
    // The two change places, and firstCar becomes the active one.
    void SwapCar(const std::string& firstId, const std::string& secondId, const Ref<CarDatabase_SO>& firstCar);

    void SetToDefaultValues() override;  // all unlocked cars

private:
    void NormalizeGarageData();
    List<Page> activeCarGarageView;
};
