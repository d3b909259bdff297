/*
 * Paints the body of a car and can give it its unpainted colours back. A painter gathers the
 * renderers' own copies of its material on first use and recolours those; the manager hands one
 * colour to its painters and on to the spoilers. Initialize takes the colour from the loadout,
 * Paint also keeps the new one, and Restore falls back on the defaults that Initialize has read.
 */
#include "vehicle/damage_fx/customization/paint.h"

#include "engine/core/log.h"
#include "engine/render/renderer.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/customization/attachments.h"
#include "vehicle/damage_fx/customization/customizer.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/damage/detachable_part.h"

DESCRIBE(Torvex_VehicleUpgrade_Paint) {
    FIELD(paintMaterial);
    Field("property", &Self::id);  // "id" names the component itself
}
DESCRIBE(Torvex_VehicleUpgrade_PaintManager) {
    FIELD(paints);
    Operation("Paint", &Self::Paint);
}

void Torvex_VehicleUpgrade_Paint::UpdatePaint(Color color) {
    if (!paintMaterial) {
        LogError("Body material is not selected for this painter, disabling this painter!");
        return SetEnabled(false);
    }
    // Copies once found are reused by later calls; while the list is empty, each call searches
    // again.
    if (instanceMaterials.empty()) CollectMaterials();
    const PropertyId base(id), rim("_RimColor");
    for (const Ref<Material>& material : instanceMaterials) {
        if (material->Has(base)) material->SetColor(base, color);
        // The rim is lighter than the body by 0.35 a channel: a red of 0.2 becomes 0.55.
        if (material->Has(rim)) material->SetColor(rim, color + Color::White() * 0.35f);
    }
}

void Torvex_VehicleUpgrade_Paint::CollectMaterials() {
    if (!CarController()) return;
    CollectMaterialsBelow(*CarController()->object);
    if (const Ref<Torvex_Damage>& damage = CarController()->Damage())
        for (const Ref<Torvex_DetachablePart>& part : damage->parts)
            if (part && part->Broken()) CollectMaterialsBelow(*part->object);  // a repair brings it back
}

void Torvex_VehicleUpgrade_Paint::CollectMaterialsBelow(const SceneObject& root) {
    // Inactive renderers count too. The test is made for each material slot, so a renderer with
    // two matching slots adds two copies.
    for (const Ref<Renderer>& renderer : root.GetAllInChildren<Renderer>(true))
        for (int part = 0; part < renderer->SharedMaterials().Count(); ++part)
            if (renderer->SharedMaterial(part) == paintMaterial) instanceMaterials.push_back(renderer->OwnMaterial(part));
}

// Keeps the order of paints. Initialize and Restore both go through this list, so entry i of
// defaultColors belongs to painter i.
List<Ref<Torvex_VehicleUpgrade_Paint>> Torvex_VehicleUpgrade_PaintManager::PaintersWithMaterial() const {
    List<Ref<Torvex_VehicleUpgrade_Paint>> painters = paints;
    std::erase_if(painters, [](const auto& painter) { return !painter || !painter->paintMaterial; });
    return painters;
}

void Torvex_VehicleUpgrade_PaintManager::Initialize() {
    if (paints.empty()) return;
    color = Chosen().paint;
    if (Torvex_CustomizationLoadout::IsPaint(color)) Paint(color);
    else Restore();
    // Can be read after painting, because the colours come from the shared material and the paint
    // went on the copies. While the list is still empty, Restore above paints nothing.
    defaultColors.clear();
    for (const auto& painter : PaintersWithMaterial())
        defaultColors.push_back(painter->paintMaterial->GetColor(PropertyId(painter->id)));
}

void Torvex_VehicleUpgrade_PaintManager::Paint(Color next) {
    if (paints.empty()) return;
    PaintWithoutSave(next);
    Keep();
}

void Torvex_VehicleUpgrade_PaintManager::PaintWithoutSave(Color next) {
    if (paints.empty()) return;
    color = next;
    for (const Ref<Torvex_VehicleUpgrade_Paint>& painter : paints)
        if (painter) painter->UpdatePaint(color);
    // Spoilers follow the body to a real paint, but not to kNoPaint.
    const Ref<Torvex_Customizer> customizer = CarController() ? CarController()->Customizer() : nullptr;
    if (customizer && customizer->SpoilerManager() && Torvex_CustomizationLoadout::IsPaint(color))
        customizer->SpoilerManager()->Paint(color);
}

void Torvex_VehicleUpgrade_PaintManager::Restore() {
    color = Chosen().paint;
    // The shorter list sets the limit below: with three painters and two defaults the third is
    // left as it is.
    const List<Ref<Torvex_VehicleUpgrade_Paint>> painters = PaintersWithMaterial();
    for (size_t i = 0; i < std::min(painters.size(), defaultColors.size()); ++i) painters[i]->UpdatePaint(defaultColors[i]);
}
