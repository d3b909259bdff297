/*
 * Swaps lamp materials on renderers for runtime copies and puts the originals back. ReplacedSlots
 * notes what a slot held before each swap, and Restore plays the notes backwards.
 */
#include "presentation/lights/lamp_slots.h"

#include "engine/render/renderer.h"

DESCRIBE(LampMaterialSlot) {
    FIELD(renderer).MayBeEmpty();
    FIELD(materialIndex);
}

Ref<Material> LampMaterialSlot::Held() const {
    // Holds off a lost renderer or an index outside its list; Hold relies on this check too.
    if (!renderer || materialIndex < 0 || materialIndex >= renderer->SharedMaterials().Count()) return {};
    return renderer->SharedMaterial(materialIndex);
}

void LampMaterialSlot::Hold(const Ref<Material>& material) const {
    if (!Held()) return;
    List<Ref<Material>> materials = renderer->SharedMaterials();
    materials[materialIndex] = material;
    renderer->SetSharedMaterials(materials);
}

Ref<Material> ReplacedSlots::RuntimeCopy(const Material& source, std::string_view label) {
    const Ref<Material> copy = source.Copy();
    copy->name = source.name + " (runtime copy, " + std::string(label) + ") - edit " + source.name + " instead";
    return copy;
}

void ReplacedSlots::Put(const LampMaterialSlot& slot, const Ref<Material>& copy) {
    // Must come before Hold, or the copy would be noted as the original.
    originals.emplace_back(slot, slot.Held());
    slot.Hold(copy);
}

Ref<Material> ReplacedSlots::PutOneCopy(const List<LampMaterialSlot>& slots, std::string_view label) {
    Ref<Material> copy;
    for (const LampMaterialSlot& slot : slots) {
        if (!slot.Held()) continue;
        if (!copy) copy = RuntimeCopy(*slot.Held(), label);
        Put(slot, copy);
    }
    return copy;
}

void ReplacedSlots::Restore() {
    // A slot that went from M to copy A to copy B gets A back first, then M.
    for (; !originals.empty(); originals.pop_back()) originals.back().first.Hold(originals.back().second);
}
