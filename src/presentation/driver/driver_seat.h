#pragma once

#include "engine/animation/pose.h"
#include "engine/objects/scene_object.h"

class DriverCharacter_SO;
class DriverGripPoses;
class DriverSteeringTimeline;

// Where a car's driver sits, what his hands find there, and what this car asks of him that others do not.
class DriverSeat : public Component {
public:
    Pose leftHandGrip{{-0.19f, 0, -0.08f}}, rightHandGrip{{0.19f, 0, -0.08f}};  // of the wrists, in the steering wheel's space
    bool handTuned = false;                                                     // a note for whoever poses them
    bool noDriver = false;                                                      // the car shows none
    Ref<DriverCharacter_SO> character;                                          // for a player who has chosen none
    Ref<DriverSteeringTimeline> steeringTimeline;                               // in place of the character's
    Ref<DriverGripPoses> gripPoses;                                             // over the character's
    float maxStretch = -1;  // m that his arms may stretch; below 0: as the character says
    Pose gearShift;         // of the wrist on the lever, in the seat's space

    bool HasGearShift() const { return gearShift.position.LengthSquared() >= 1e-10f; }

    // A copy of a figure's template below the seat, moved from where the template stands.
    Ref<SceneObject> Receive(const Ref<SceneObject>& figure, Vector3 shift, int layer);
};
