/*
 * Limits how far each camera layer is drawn, except the vista layer, and passes the same distance
 * to the shaders and the cockpit mirror. Apply runs even when the feature is off, and then
 * overwrites earlier values with 0.
 */
#include "graphics/scenery/vista_applier.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"

int VistaApplier::VistaLayer() {
    const int layer = LayerNamed(LayerName);
    // Layer 0 counts as not found, which IsActive then rejects.
    return layer == 0 ? -1 : layer;
}

bool VistaApplier::IsActive(const ResolvedGraphicsSettings& resolved) {
    return resolved.vistaEnabled && resolved.detailDistance > 0 && VistaLayer() >= 0;
}

void VistaApplier::FillDistances(Distances& distances, bool on, float detailDistance, int vistaLayer) {
    // With 500 m and vista layer 9, entry 9 becomes 0 and the other 31 become 500.
    for (int layer = 0; layer < LayerCount; ++layer) distances[layer] = on && layer != vistaLayer ? detailDistance : 0;
}

void VistaApplier::Apply(const Ref<Camera>& camera, const ResolvedGraphicsSettings& resolved) {
    const bool on = IsActive(resolved);
    Distances distances;
    FillDistances(distances, on, resolved.detailDistance, VistaLayer());
    if (camera) {
        camera->layerDistances = distances;
        camera->layerDistancesAreSpherical = on;
    }
    const float detailDistance = on ? resolved.detailDistance : 0;
    ShaderGlobals::Values().SetFloat("_VistaDetailDistance", detailDistance);
    CockpitMirrorSettings::SetVista(detailDistance, distances);
}
