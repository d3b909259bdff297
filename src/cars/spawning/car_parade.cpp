#include "cars/spawning/car_parade.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/customization_group.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/render/lod_group.h"

DESCRIBE(CarParade::Entry) {
    FIELD(car);
    FIELD(looks);
    FIELD(own);
    FIELD(turn);
}
DESCRIBE(CarParade) {
    FIELD(entries);
    FIELD(columns);
    FIELD(across);
    FIELD(behind);
    FIELD(turn);
    FIELD(level);
}

void CarParade::Start() {
    for (const Entry& entry : entries) {
        const Ref<CarDatabase_SO> car = entry.car->Clone(true);
        for (const auto& [type, id] : entry.looks) car->customizationGroupDict.At(type)->savedItemId = id;
        for (const auto& made : entry.own) {
            CustomizationGroup& group = *car->customizationGroupDict.At(made->customizationType);
            made->id = group.NextFreeId();
            group.savedItemId = group.AddUnlocked(made)->ID();
        }
        const auto column = static_cast<float>(spawners.Count() % columns), row = static_cast<float>(spawners.Count() / columns);
        Transform* place = SceneObject::Make("Place", transform)->transform;
        place->SetLocalPosition(across * (column - static_cast<float>(columns - 1) / 2) + behind * row);
        place->SetLocalAngles({0, turn + entry.turn, 0});
        spawners.push_back(
            New<CarInstantiateHelper>(car, CarPlayerType::PLAYER, place, [level = level](Ref<SceneObject> spawned) {
                for (const auto& levels : spawned->GetAllInChildren<LodGroup>()) levels->ForceLevel(level);
            }));
    }
}
