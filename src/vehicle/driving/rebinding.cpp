/*
 * Stores the player's changed bindings as JSON text in the preferences and puts them back onto the
 * shared action asset. Without that asset both directions do nothing.
 */
#include "vehicle/driving/rebinding.h"

#include "engine/core/log.h"
#include "engine/input/action_asset.h"
#include "engine/storage/preferences.h"
#include "vehicle/core/input_actions.h"

namespace {

constexpr std::string_view kKey = "rebinds";

// Null when either the holder or its asset is missing. The pointer is borrowed and owns nothing.
InputActionAsset* Actions() {
    const Ref<Torvex_InputActions>& actions = Torvex_InputActions::Instance();
    return actions ? actions->inputActions.Get() : nullptr;
}

}  // namespace

void Torvex_RebindSaveLoad::Save() {
    if (const InputActionAsset* actions = Actions()) Preferences::SetText(kKey, actions->SaveBindingOverridesAsJson());
}

void Torvex_RebindSaveLoad::Load() {
    InputActionAsset* actions = Actions();
    const std::string saved = Preferences::GetText(kKey);
    if (!actions || saved.empty()) return;
    try {
        // Text that cannot be parsed ends in a warning, so broken preferences don't stop the
        // caller.
        actions->LoadBindingOverridesFromJson(saved);
    } catch (const JsonError& error) {  // the keys stay as they are
        LogWarning("The saved keys cannot be read: " + std::string(error.what()));
    }
}
