/*
 * Swaps a car's materials for a ghost material and back. Init records what each renderer shows,
 * turning into a ghost refreshes that record, and the reset writes it back. The ghost flag guards
 * the record throughout, since reading the renderers in between would store the ghost material as
 * the car's own.
 */
#include "race/track/car_material_changer.h"

#include "engine/render/renderer.h"
#include "presentation/car_references.h"

DESCRIBE(CarMaterialChanger) {
    FIELD(resetColor);
    FIELD(carGhostMaterial);
    FIELD(_carReferenceHolderOnCarPrefab);
}

void CarMaterialChanger::Init(const Transform& root) {
    // Init may run again while the car is a ghost. Renderers known before keep their recorded
    // materials, new ones are read as they are, and those no longer on the car drop out.
    auto before = std::exchange(initialMaterials, {});
    if (!isGhost) before.clear();  // otherwise the renderers show the ghost's material, not their own
    for (const Ref<MeshRenderer>& renderer : root.GetAllInChildren<MeshRenderer>()) {
        if (renderer->object->name == "ShadowPlane" || renderer->object->name.starts_with("__")) continue;  // effects
        const auto known = before.find(renderer);
        initialMaterials[renderer] = known != before.end() ? known->second : renderer->SharedMaterials();
    }

    const CarReferenceHolderOnCarPrefab& car = *_carReferenceHolderOnCarPrefab;
    meshRenderersToHideOnGhost.clear();
    for (const auto* glows : {&car.brakeLightEffectsRenderers, &car.headLightEffectsRenderers, &car.tailLightEffectsRenderers})
        meshRenderersToHideOnGhost.insert(meshRenderersToHideOnGhost.end(), glows->begin(), glows->end());
    carGhostMaterial->SetColor("_BaseColor", resetColor);
}

void CarMaterialChanger::MakeTheCarGhost() {
    // Sirens, mirrors and reflections exchange materials during a race.
    if (!std::exchange(isGhost, true))
        for (auto& [renderer, own] : initialMaterials)
            if (renderer) own = renderer->SharedMaterials();
    // From within, the driver's hands and the dashboard stay solid: so does the steering wheel between them.
    const CarReferenceHolderOnCarPrefab& car = *_carReferenceHolderOnCarPrefab;
    // Null when there is no cockpit or it is switched off, and then the steering wheel turns into
    // a ghost too.
    const Transform* spared = car.cockpit && car.cockpit->IsActiveSelf() ? car.steeringWheel.Get() : nullptr;
    // The number of slots is kept: a renderer with three materials gets the ghost material three
    // times.
    for (const auto& [renderer, own] : initialMaterials)
        if (renderer && !(spared && renderer->transform->IsChildOf(spared)))
            renderer->SetSharedMaterials(List<Ref<Material>>(renderer->SharedMaterials().size(), carGhostMaterial));
    ShowGlows(false);
}

void CarMaterialChanger::ResetCarToInitialMaterials() {
    // Without this, a car that is no ghost would lose materials exchanged since the last record.
    if (!std::exchange(isGhost, false)) return;
    for (const auto& [renderer, own] : initialMaterials)
        if (renderer) renderer->SetSharedMaterials(own);
    ShowGlows(true);
}

void CarMaterialChanger::ShowGlows(bool shown) {
    for (const Ref<Renderer>& glow : meshRenderersToHideOnGhost)
        if (glow) glow->object->SetActive(shown);
}
