/*
 * Keeps the list of ownable cars and the id of the active one, and answers questions about which
 * are unlocked. Loading first restores the saved state and then fetches the player's pictures for
 * unlocked cars. The active car is held as an id and looked up when needed, so a change is a
 * matter of storing the id, telling listeners where that is wanted, and asking for a save.
 */
#include "cars/catalogue/all_cars_database.h"

#include "cars/catalogue/garage.h"
#include "engine/objects/scene_object.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "foundation/events/car_system.h"

using AllCars = AllCarsDatabase_SO;

DESCRIBE(AllCarsDatabase_SO) {
    Base<SaveableDatabaseRootOnly<CarDatabase_SO>>();
    FIELD(extraCars);
    FIELD(playerAdditiveCarComponents);
    FIELD(aiAdditiveCarComponents);
    FIELD(multiplayerClientAdditiveCarComponents);
    FIELD(ghostAdditiveCarComponents);
    FIELD(playerstreetAdditiveCarComponents);
    FIELD(aistreetAdditiveCarComponents);
    FIELD(removedCarManufacturers);
    FIELD(activeCarID).Saved("aci");
}

const Ref<AllCars>& AllCars::Instance() { return OnlyAsset<AllCars>("All Cars Database"); }

// Two cars with one id would write over each other's saves; two of one model would share their name.
void AllCars::OnLoaded() {
    std::map<std::string, Ref<CarDatabase_SO>> byId;
    std::map<CarModel, Ref<CarDatabase_SO>> byModel;
    // emplace leaves an existing entry alone and returns it, so a different car there means the
    // key is taken. The same car listed twice passes.
    const auto refuseSecond = [this](const auto& first, const Ref<CarDatabase_SO>& car, const char* what) {
        if (first->second != car)
            throw ContentError(name + ": " + first->second->name + " and " + car->name + " have the same " + what);
    };
    for (const auto& car : items) {
        refuseSecond(byId.emplace(car->id, car).first, car, "id");
        refuseSecond(byModel.emplace(car->CarModel(), car).first, car, "carModel");
    }
}

void AllCars::SetActiveCar(const Ref<CarDatabase_SO>& car) {
    if (car) return SetActiveCar(car->id);
    activeCarID.clear();
    SaveAtEndOfTheFrame();
}

// The id is stored before the event goes out, because ActiveCarDatabase() looks the car up by it.
void AllCars::SetActiveCar(const std::string& id) {
    activeCarID = id;
    Quenbrel::CarSystem::EventManager::ActiveCarChanged(ActiveCarDatabase());
    SaveAtEndOfTheFrame();
}

bool AllCars::RememberRaceCarAsActive(const Ref<CarDatabase_SO>& car) {
    // The null test has to come first. Comparing the listed car with the given one refuses a copy
    // that merely has the same id.
    if (!car || car->id == activeCarID || GetCarSOByID(car->id) != car || !car->IsUnlocked()) return false;
    const auto& garage = Garage_SO::Instance();
    // Without a garage asset this test falls away and being unlocked is enough.
    if (garage && !garage->ContainsCar(car->id)) return false;
    activeCarID = car->id;
    SaveAtEndOfTheFrame();
    return true;
}

const List<Ref<CarDatabase_SO>>& AllCars::InGameItems() const {
    // Filters a copy on the first call and keeps it; later changes to items or to a model's inGame
    // flag do not show here.
    if (!inGameItems) std::erase_if(inGameItems.emplace(items), [](const auto& car) { return !car || !car->InGame(); });
    return *inGameItems;
}

List<Ref<CarDatabase_SO>> AllCars::GetUnlockedCars() const {
    // A copy, so that the erasing leaves the database's own list whole.
    List<Ref<CarDatabase_SO>> unlocked = items;
    std::erase_if(unlocked, [](const auto& car) { return !car->IsUnlocked(); });
    return unlocked;
}

bool AllCars::IsClassUnlocked(CarClass carClass) const {
    return !CarDatabaseListHelper::FilterByClass(GetUnlockedCars(), carClass).empty();
}

// Gives D when no car is unlocked. std::max goes by the order of the enum, so the classes must be
// declared from the lowest to the highest.
CarClass AllCars::GetBestUnlockedCarClass() const {
    CarClass best = CarClass::D;
    for (const auto& car : GetUnlockedCars()) best = std::max(best, car->CarClass());
    return best;
}

void AllCars::Load() {
    // Must come before the loop, since the saved unlock status decides which cars get a picture.
    SaveableDatabaseRootOnly::Load();
    for (const auto& car : GetUnlockedCars()) {
        std::optional<Image> picture = Image::Load(car->GetImageSavePath());
        // A missing picture clears the thumbnail, so none is left from an earlier load.
        car->CarThumbnail = picture ? New<Sprite>(New<Texture>(std::move(*picture))) : nullptr;
    }
}

void AllCars::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    IsCarsUpdated = false;
    activeCarID.clear();
}

// Takes the list by value and shrinks that copy; the caller's list keeps its cars. No match gives
// an empty list.
List<Ref<CarDatabase_SO>> CarDatabaseListHelper::FilterByClass(List<Ref<CarDatabase_SO>> cars, CarClass carClass) {
    std::erase_if(cars, [&](const auto& car) { return car->CarClass() != carClass; });
    return cars;
}

List<Ref<CarDatabase_SO>> CarDatabaseListHelper::FilterByManufacturer(List<Ref<CarDatabase_SO>> cars, CarManufacturer maker) {
    std::erase_if(cars, [&](const auto& car) { return car->Manufacturer() != maker; });
    return cars;
}
