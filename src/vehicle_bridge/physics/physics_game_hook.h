#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/types/cars.h"

class CarDatabase_SO;

// Decides for each car that is spawned for a race whether it gets its physics, and at which upgrade levels.
class CarPhysicsGameHook {
public:
    // The race rules answer these. While they do not, AI cars keep their template's physics.
    static inline std::function<bool()> IsRivalRace, IsPoliceRace;

    static void Register();  // with the spawner; done when the program starts
    static void ApplyBeforeActivation(const Ref<SceneObject>& car, const Ref<CarDatabase_SO>& database, CarPlayerType playerType);
    static bool IsLatePolice(const SceneObject& car);
};
