#include "vehicle/core/input_actions.h"

#include "engine/input/action_asset.h"
#include "vehicle/core/asset_instance.h"

DESCRIBE(Torvex_InputActions) { FIELD(inputActions); }

const Ref<Torvex_InputActions>& Torvex_InputActions::Instance() {
    return AssetInstance<Torvex_InputActions>("Torvex_InputActions");
}
