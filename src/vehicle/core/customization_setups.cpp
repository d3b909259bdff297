#include "vehicle/core/customization_setups.h"

#include "engine/objects/scene_object.h"
#include "vehicle/core/asset_instance.h"

DESCRIBE(Torvex_CustomizationSetups) {
    Field("customization", &Torvex_CustomizationSetups::customization);
    Field("decals", &Torvex_CustomizationSetups::decals);
    Field("neons", &Torvex_CustomizationSetups::neons);
    Field("paints", &Torvex_CustomizationSetups::paints);
    Field("sirens", &Torvex_CustomizationSetups::sirens);
    Field("spoilers", &Torvex_CustomizationSetups::spoilers);
    Field("upgrades", &Torvex_CustomizationSetups::upgrades);
    Field("wheels", &Torvex_CustomizationSetups::wheels);
}

const Ref<Torvex_CustomizationSetups>& Torvex_CustomizationSetups::Instance() {
    return AssetInstance<Torvex_CustomizationSetups>("Torvex_CustomizationSetups");
}
