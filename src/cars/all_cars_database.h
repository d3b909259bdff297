#pragma once

#include "cars/car_database.h"

// Every car that can be owned, and which one the player drives.
class AllCarsDatabase_SO : public SaveableDatabaseRootOnly<CarDatabase_SO> {
public:
    static const Ref<AllCarsDatabase_SO>& Instance();

    std::string activeCarID;
    bool IsCarsUpdated = false;  // the main menu tells the player once

    Ref<CarDatabase_SO> ActiveCarDatabase() const { return FindItemById(activeCarID); }
    List<Ref<CarDatabase_SO>> GetUnlockedCars() const;
    void SetActiveCar(const Ref<CarDatabase_SO>& car);  // tells the car system's hub, and saves
    void SetToDefaultValues() override;
};

// Where another thing refers to a car, it is saved as the car's id.
struct CarDatabaseJsonConverter {
    using Item = CarDatabase_SO;
    static std::string GetUniqueID(const CarDatabase_SO& car) { return car.id; }
    static Ref<CarDatabase_SO> GetItem(const std::string& id) { return AllCarsDatabase_SO::Instance()->FindItemById(id); }
};
