/*
 * Keeps the order of the player's cars in one saved page of ids, and derives the active car's
 * neighbours and the screens' view from it. Reads go through GetStoredCarIds, which first
 * normalizes the page against the car catalogue, so an index holds for the list as it stands at
 * that moment. Which car is active is held by AllCarsDatabase_SO and found here by its id. AddCar
 * and SwapCar ask for a save, normalizing by itself does not.
 */
#include "cars/catalogue/garage.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "foundation/events/car_system.h"

DESCRIBE(Garage_SO) {
    Base<SaveableDatabaseRootOnly<SaveableDataAsset>>();
    FIELD(garageIndexAndCarIDListList).Saved("gl").ReplaceOnRead();
}

namespace {

std::string IdAt(const Garage_SO::Page& page, int index) {
    return index >= 0 && index < page.Count() ? page[static_cast<size_t>(index)] : "";
}

// Joins the pages in order and keeps the first of equal ids: {a, b} and {b, c} give {a, b, c}.
Garage_SO::Page Folded(const List<Garage_SO::Page>& pages) {
    Garage_SO::Page all;
    for (const auto& page : pages)
        for (const std::string& id : page)
            if (!all.Contains(id)) all.push_back(id);
    return all;
}

}  // namespace

const Ref<Garage_SO>& Garage_SO::Instance() { return OnlyAsset<Garage_SO>("Garage_SO"); }

bool Garage_SO::IsCarSelectable(const Ref<CarDatabase_SO>& car) {
    return car && car->IsUnlocked() && car->carModelSO && !car->carModelSO->assetReference.empty();
}

bool Garage_SO::IsCarSelectable(const std::string& id) {
    return IsCarSelectable(AllCarsDatabase_SO::Instance()->GetCarSOByID(id));
}

// The order of what remains is kept: {a, x, b} with x no longer selectable and c newly unlocked
// becomes {a, b, c}.
void Garage_SO::NormalizeGarageData() {
    List<Page>& pages = garageIndexAndCarIDListList;
    // A list without pages is replaced too, by one empty page, so that pages[0] exists below.
    if (pages.size() != 1) pages = {Folded(pages)};
    Page& ids = pages[0];
    std::erase_if(ids, [](const std::string& id) { return !IsCarSelectable(id); });
    for (const auto& car : AllCarsDatabase_SO::Instance()->items)
        if (IsCarSelectable(car) && !ids.Contains(car->id)) ids.push_back(car->id);
}

Garage_SO::Page& Garage_SO::GetStoredCarIds() {
    NormalizeGarageData();
    return garageIndexAndCarIDListList[0];
}

int Garage_SO::GetGarageIndexOfCar(const std::string& id) { return id.empty() ? -1 : GetStoredCarIds().IndexOf(id); }
int Garage_SO::GetActiveCarIndex() { return GetGarageIndexOfCar(AllCarsDatabase_SO::Instance()->activeCarID); }

// With cars a, b, c and b active the view is {}, {b}, {}; an empty garage gives one empty page.
// The view is rebuilt at each call, so a reference returned earlier shows the new content.
const List<Garage_SO::Page>& Garage_SO::GarageIndexAndCarIDListList() {
    const size_t active = static_cast<size_t>(ActiveGarageIndex());
    const Page& ids = GetStoredCarIds();
    activeCarGarageView.assign(std::max<size_t>(1, ids.size()), {});
    if (!ids.empty()) activeCarGarageView[active] = {ids[active]};
    return activeCarGarageView;
}

const Garage_SO::Page& Garage_SO::ActiveGarageCarIdList() {
    return GarageIndexAndCarIDListList()[static_cast<size_t>(ActiveGarageIndex())];
}

// The active page holds at most one car, so an index other than 0 gives the empty text.
std::string Garage_SO::GetCarIdInActiveGarage(int index) { return IdAt(ActiveGarageCarIdList(), index); }

std::optional<Garage_SO::Page> Garage_SO::GetCarIdsInGarage(int index) {
    const std::string id = IdAt(GetStoredCarIds(), index);
    return id.empty() ? std::nullopt : std::optional(Page{id});
}

std::string Garage_SO::GetCarIdByActiveCarOffset(int offset) {
    const int index = GetActiveCarIndex() + offset;
    return IdAt(GetStoredCarIds(), index);
}

bool Garage_SO::IsNextCarExist() {
    const int active = GetActiveCarIndex();
    return active >= 0 && active < GetUnlockedCarCount() - 1;
}

void Garage_SO::AddCar(const Ref<CarDatabase_SO>& car) {
    if (!IsCarSelectable(car)) return;
    NewCar = car;
    if (!ContainsCar(car->id)) GetStoredCarIds().push_back(car->id);
    SaveAtEndOfTheFrame();
}

void Garage_SO::SetActiveGarageIndex(int index) {
    const std::string id = IdAt(GetStoredCarIds(), index);
    if (id.empty() || index == ActiveGarageIndex()) return;
    AllCarsDatabase_SO::Instance()->SetActiveCar(id);
    IsGarageChanged = true;
}

// Nothing happens if either id is absent. The event comes last, so that listeners find the new
// order and the new active car.
void Garage_SO::SwapCar(const std::string& firstId, const std::string& secondId, const Ref<CarDatabase_SO>& firstCar) {
    Page& ids = GetStoredCarIds();
    const int first = ids.IndexOf(firstId), second = ids.IndexOf(secondId);
    if (first < 0 || second < 0) return;
    std::swap(ids[static_cast<size_t>(first)], ids[static_cast<size_t>(second)]);
    SaveAtEndOfTheFrame();
    AllCarsDatabase_SO::Instance()->SetActiveCar(firstCar);
    IsGarageChanged = true;
    Quenbrel::CarSystem::EventManager::GarageUpdated();
}

// The cleared list makes NormalizeGarageData build a new page in catalogue order, from the cars
// that are selectable at this moment.
void Garage_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    garageIndexAndCarIDListList.clear();
    NormalizeGarageData();
    NewCar = nullptr;
}
