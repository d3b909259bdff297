/*
 * Describes the seat's fields for loading and places a driver's figure in the car. The figure
 * becomes a child of the seat, so its position counts in the seat's space.
 */
#include "presentation/driver/driver_seat.h"

#include "cars/catalogue/driver_characters.h"
#include "foundation/helpers/scene_helpers.h"
#include "presentation/driver/hands/grip_poses.h"
#include "presentation/driver/hands/steering_timeline.h"

DESCRIBE(DriverSeat) {
    FIELD(leftHandGrip);
    FIELD(rightHandGrip);
    FIELD(handTuned);
    FIELD(noDriver);
    FIELD(character).MayBeEmpty();
    FIELD(steeringTimeline).MayBeEmpty();
    FIELD(gripPoses).MayBeEmpty();
    FIELD(maxStretch);
    FIELD(gearShift);
}

Ref<SceneObject> DriverSeat::Receive(const Ref<SceneObject>& figure, Vector3 shift, int layer) {
    const Ref<SceneObject> seated = Clone(figure, transform);
    // The shift adds to the template's own offset: 0.1 up and a shift of 0.05 up give 0.15.
    seated->transform->SetLocalPosition(seated->transform->LocalPosition() + shift);
    SetLayerRecursively(*seated, layer);
    return seated;
}
