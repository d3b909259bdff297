#include "race/scene_scripts/game_manager.h"

#include "cars/catalogue/car_database.h"
#include "vehicle_bridge/extras/rival_car_data.h"

DESCRIBE(GameManager) { Operation("SetSelectedMode", &GameManager::SetSelectedMode); }
DESCRIBE(Database) {
    FIELD(carDatabases);
    FIELD(rivalCarDatabases);
    FIELD(streetModes);
    FIELD(skarvoltModes);
    FIELD(freeRideModes);
    FIELD(policeChaseModes);
    FIELD(ambulanceModes);
}

void GameManager::SetSelectedMode(Ref<RaceModeDefinition> definition) {
    if (!definition) return;
    SelectedMode = definition->modeType;
    SelectedModeDefinition = std::move(definition);
}
