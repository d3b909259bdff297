#pragma once

#include "cars/catalogue/car_database.h"

class SceneObject;

// Every car that can be owned, and which one the player drives.
class AllCarsDatabase_SO : public SaveableDatabaseRootOnly<CarDatabase_SO> {
public:
    static const Ref<AllCarsDatabase_SO>& Instance();

    List<Ref<CarDatabase_SO>> extraCars;  // nobody owns these: patrol cars, the van, the ambulance

    // What a car gets for its role when it is spawned: templates with AdditiveCarComponents on their root.
    Ref<SceneObject> playerAdditiveCarComponents, aiAdditiveCarComponents;
    Ref<SceneObject> multiplayerClientAdditiveCarComponents, ghostAdditiveCarComponents;
    Ref<SceneObject> playerstreetAdditiveCarComponents, aistreetAdditiveCarComponents;  // besides, in street races

    List<CarManufacturer> removedCarManufacturers;  // never the car of the day
    std::string activeCarID;
    bool IsCarsUpdated = false;  // the main menu tells the player once

    Ref<CarDatabase_SO> ActiveCarDatabase() const { return GetCarSOByID(activeCarID); }
    // Both tell the car system's hub, and save. No car: nobody is told.
    void SetActiveCar(const Ref<CarDatabase_SO>& car);
    void SetActiveCar(const std::string& id);
    void SetActiveCar(std::nullptr_t) { SetActiveCar(Ref<CarDatabase_SO>()); }
    // Makes the car that a race begins with the active one, silently, if it is one of the player's own.
    bool RememberRaceCarAsActive(const Ref<CarDatabase_SO>& car);

    Ref<CarDatabase_SO> GetCarSOByID(std::string_view id) const { return FindItemById(id); }
    const Ref<CarDatabase_SO>& GetCarSOBYIndex(int index) const { return items[static_cast<size_t>(index)]; }
    const List<Ref<CarDatabase_SO>>& InGameItems() const;  // as they were when it was first asked
    List<Ref<CarDatabase_SO>> GetUnlockedCars() const;
    bool IsClassUnlocked(CarClass carClass) const;
    CarClass GetBestUnlockedCarClass() const;

    using SaveableDatabaseRootOnly::Load;
    void Load() override;  // with the thumbnails of unlocked cars
    void SetToDefaultValues() override;
    void OnLoaded() override;

private:
    mutable std::optional<List<Ref<CarDatabase_SO>>> inGameItems;
};

// Where another thing refers to a car, it is saved as the car's id.
struct CarDatabaseJsonConverter {
    using Item = CarDatabase_SO;
    static std::string GetUniqueID(const CarDatabase_SO& car) { return car.id; }
    static Ref<CarDatabase_SO> GetItem(const std::string& id) { return AllCarsDatabase_SO::Instance()->GetCarSOByID(id); }
};

class CarDatabaseListHelper {
public:
    static List<Ref<CarDatabase_SO>> FilterByClass(List<Ref<CarDatabase_SO>> cars, CarClass carClass);
    static List<Ref<CarDatabase_SO>> FilterByManufacturer(List<Ref<CarDatabase_SO>> cars, CarManufacturer maker);
};
