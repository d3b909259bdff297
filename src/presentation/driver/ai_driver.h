#pragma once

#include "engine/objects/scene_object.h"

class Driver_SO;
class DriverCharacter_SO;
class DriverCharacterCatalog_SO;
class DriverSeat;

// The figure at the wheel of a rival's car. It keeps its pose.
class AIDriver {
public:
    static constexpr float MaxGripShift = 0.06f;  // m that it moves towards a wheel that is not where it has its hands

    static void Seat(SceneObject& car, const Ref<Driver_SO>& driver);  // as soon as it has loaded; without a figure nothing
    // The driver's own character, else always the same one for his name.
    static Ref<DriverCharacter_SO> Resolve(const Ref<Driver_SO>& driver);
    static Ref<DriverCharacterCatalog_SO> Catalog();                            // that of the player's driver
    static Vector3 GripCenter(const DriverSeat& seat, const Transform& wheel);  // between the hands, in the seat's space
    static void Place(const DriverCharacter_SO& character, const Ref<SceneObject>& figure, DriverSeat& seat, Vector3 gripCenter,
                      int layer);
};
