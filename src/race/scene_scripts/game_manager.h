// What hand-made scenes keep from one to the next: the chosen mode, and all that can be chosen.
#pragma once

#include "engine/objects/scene.h"
#include "race/scene_scripts/race_mode_definitions.h"

class CarDatabase_SO;
class RivalCarDatabase_SO;

// The first one outlives its scene; any later one removes itself.
template <class Self>
class KeptAcrossScenes : public Component {
public:
    static Ref<Self> Instance() { return instance; }

    void Awake() {
        if (instance) return Destroy(object);
        instance = static_cast<Self*>(this);
        Scenes::KeepAcrossScenes(*object);
    }

private:
    [[clang::no_destroy]] static inline Ref<Self> instance;
};

class GameManager : public KeptAcrossScenes<GameManager> {
public:
    RaceModeType SelectedMode = RaceModeType::FreeRide;
    Ref<RaceModeDefinition> SelectedModeDefinition;

    void SetSelectedMode(Ref<RaceModeDefinition> definition);  // none changes nothing
};

class Database : public KeptAcrossScenes<Database> {
public:
    List<Ref<CarDatabase_SO>> carDatabases;
    List<Ref<RivalCarDatabase_SO>> rivalCarDatabases;
    List<Ref<RaceModeDefinition>> streetModes, skarvoltModes, freeRideModes, policeChaseModes, ambulanceModes;
};
