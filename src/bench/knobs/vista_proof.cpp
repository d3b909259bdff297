/*
 * Describes the distant scenery in one line of text for the bench log. Refresh collects the
 * renderers on the vista layer into a shared list, and Line counts how many of them touch the main
 * camera's view and adds distances and fog. The list is kept between calls and is built anew when
 * a scene loads or when Line finds it empty.
 */
#include "bench/knobs/vista_proof.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/pipeline.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "graphics/scenery/vista_applier.h"

void VistaProof::Refresh() {
    // A static is initialised once, so only the first Refresh subscribes to scene loading; the
    // comma expression merely gives it a value.
    [[maybe_unused]] static const bool listens = (
        Scenes::OnLoaded += [](const Ref<Scene>&, SceneMode) { Refresh(); }, true);
    renderers.clear();
    const int layer = VistaApplier::VistaLayer();
    for (Renderer* renderer : Renderer::All())
        if (renderer->object->layer == layer) renderers.emplace_back(renderer);
}

std::string VistaProof::Line() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return "VISTA cam=null";
    if (renderers.empty()) Refresh();
    const std::array<Plane, 6> frustum = camera->Frustum();
    // Renderers that are gone are not counted as visible, but they still count in vistaRenderers
    // until the next Refresh.
    const auto visible = std::ranges::count_if(
        renderers, [&](const Ref<Renderer>& renderer) { return renderer && Touches(frustum, renderer->GetBounds()); });
    // If the shader value was never set, the distance is 0 and the line says on=0.
    const PropertyValues::Value* const shared = ShaderGlobals::Values().Find("_VistaDetailDistance");
    const float detailDistance = shared ? shared->number.x : 0;
    return Format("VISTA on={0} far={1:0} dd={2:0} fog={3:0.00000} sph={4} ", detailDistance > 0 ? 1 : 0, camera->far,
                  detailDistance, BenchPipeline::FogDensity(), camera->layerDistancesAreSpherical ? 1 : 0) +
           Format("vistaRenderers={0} vistaVisible={1} cullDist[Default]={2:0}", renderers.size(), visible,
                  camera->layerDistances[0]);
}

// The distant ground has no shader of its own here, so there is nothing of it to tell.
std::string CameraMotionBlurBench::VistaGroundText() { return "VISTAGROUND renderers=0"; }
