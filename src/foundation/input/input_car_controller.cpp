/*
 * Builds one action asset and hands it to the four map wrappers, which take their actions from it.
 * Enabling, schemes and bindings all go through that shared asset.
 */
#include "foundation/input/input_car_controller.h"

InputCarController::InputCarController()
    : asset(InputActionAsset::Make("InputCarController")),
      player(*asset),
      ui(*asset),
      basicControl(*asset),
      decalEditor(*asset) {}

void InputCarController::Dispose() {
    // The test lets Dispose run twice, since the first call leaves asset null.
    if (asset) asset->Disable();
    asset = nullptr;
}

const InputControlScheme& InputCarController::Scheme(std::string_view name, int& index) const {
    // A negative index means not looked up yet; the caller's member keeps the result.
    if (index < 0) index = asset->FindControlSchemeIndex(name);
    return asset->ControlSchemes()[index];
}

List<Ref<InputAction>> InputCarController::Actions() const {
    List<Ref<InputAction>> all;
    for (const Ref<InputActionMap>& map : asset->Maps()) all.insert(all.end(), map->Actions().begin(), map->Actions().end());
    return all;
}

List<InputBinding> InputCarController::Bindings() const {
    List<InputBinding> all;
    for (const Ref<InputActionMap>& map : asset->Maps()) all.insert(all.end(), map->Bindings().begin(), map->Bindings().end());
    return all;
}
