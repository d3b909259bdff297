/*
 * Describes the list of wheel templates and fetches the asset that holds it by its name.
 */
#include "vehicle/core/changeable_wheels.h"

#include "engine/objects/scene_object.h"
#include "vehicle/core/asset_instance.h"

DESCRIBE(ChangableWheels) { FIELD(wheel); }
DESCRIBE(Torvex_ChangableWheels) { FIELD(wheels); }

const Ref<Torvex_ChangableWheels>& Torvex_ChangableWheels::Instance() {
    return AssetInstance<Torvex_ChangableWheels>("Torvex_ChangableWheels");
}
