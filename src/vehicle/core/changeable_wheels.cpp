#include "vehicle/core/changeable_wheels.h"

#include "engine/objects/scene_object.h"
#include "vehicle/core/asset_instance.h"

DESCRIBE(ChangableWheels) { Field("wheel", &ChangableWheels::wheel); }
DESCRIBE(Torvex_ChangableWheels) { Field("wheels", &Torvex_ChangableWheels::wheels); }

const Ref<Torvex_ChangableWheels>& Torvex_ChangableWheels::Instance() {
    return AssetInstance<Torvex_ChangableWheels>("Torvex_ChangableWheels");
}
