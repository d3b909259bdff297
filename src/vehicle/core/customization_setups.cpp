#include "vehicle/core/customization_setups.h"

#include "engine/objects/scene_object.h"
#include "vehicle/core/asset_instance.h"

DESCRIBE(Torvex_CustomizationSetups) {
    FIELD(customization);
    FIELD(decals);
    FIELD(neons);
    FIELD(paints);
    FIELD(sirens);
    FIELD(spoilers);
    FIELD(upgrades);
    FIELD(wheels);
}

const Ref<Torvex_CustomizationSetups>& Torvex_CustomizationSetups::Instance() {
    return AssetInstance<Torvex_CustomizationSetups>("Torvex_CustomizationSetups");
}
