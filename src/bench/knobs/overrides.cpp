#include "bench/knobs/detail/overrides.h"
#include "bench/knobs/pipeline.h"
#include "bench/knobs/vista_proof.h"
#include "engine/camera/virtual_camera.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "graphics/post/scene_post_fx.h"
#include "graphics/scenery/vista_applier.h"
#include "roads/scenery/road_view.h"

namespace {

// All cameras that the race may switch to.
void SetClip(float Lens::*lensClip, float Camera::*cameraClip, float metres) {
    if (const Ref<Camera> camera = Camera::Main()) (*camera).*cameraClip = metres;
    for (const Ref<VirtualCamera>& camera : Scenes::FindAll<VirtualCamera>(true)) camera->lens.*lensClip = metres;
}
void SetFarClip(float metres) {
    SetClip(&Lens::far, &Camera::far, metres);
    for (const Ref<RoadView>& road : Scenes::FindAll<RoadView>()) road->viewDistance = 0;  // or it would show all of its land
}

}  // namespace

void PostKnobs::Apply() const {
    if (!GraphicsSettingsState::HasValue()) return;
    ResolvedGraphicsSettings settings = GraphicsSettingsState::Current();
    if (postOverride >= 0) settings.postMaster = postOverride;
    if (flareOverride >= 0) settings.lensFlare = flareOverride;
    if (cvOverride >= 0) settings.colorVision = static_cast<ColorVisionMode>(cvOverride);
    if (briOverride >= 0) settings.brightness = briOverride;
    if (fsrOverride >= 0) settings.fsrUpscaler = fsrOverride;
    for (const Ref<SkarvoltScenePostFX>& effects : Scenes::FindAll<SkarvoltScenePostFX>())
        if (effects->drivenByGraphicsSettings) effects->ApplyDriven(settings);
}

void VistaKnobs::Apply() const {
    if (!GraphicsSettingsState::HasValue()) return;
    constexpr float kFogByDistance = 2.048f;  // without scenery behind it, the fog must hide where the road ends
    ResolvedGraphicsSettings settings = GraphicsSettingsState::Current();
    const bool hadVista = settings.vistaEnabled;
    if (vistaOverride >= 0) settings.vistaEnabled = vistaOverride;
    if (ddOverride > 0) settings.detailDistance = ddOverride;
    if (settings.vistaEnabled) {
        settings.farClipPlane = vfarOverride > 0 ? vfarOverride : settings.vistaFarClip;
        settings.fogDensity = settings.vistaFogDensity;
    } else {
        settings.farClipPlane = settings.detailDistance;
        if (hadVista) settings.fogDensity = kFogByDistance / settings.detailDistance;
    }
    if (fogdOverride > 0) settings.fogDensity = fogdOverride;

    SetFarClip(settings.farClipPlane);
    SetFogDensity(settings.fogDensity);
    VistaApplier::Apply(Camera::Main(), settings);
    VistaProof::Refresh();
}

void SetFar(float metres) {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || metres <= 0) return;
    SetFogDensity(BenchPipeline::FogDensity() * camera->far / metres);
    SetFarClip(metres);
}
void SetNear(float metres) {
    if (Camera::Main() && metres > 0) SetClip(&Lens::near, &Camera::near, metres);
}

// The scene has a fog, and so have the player's settings; the thicker one is drawn.
void SetFogDensity(float density) {
    Quality::Fog().density = density;
    if (Environment* around = Environment::Holding()) around->fogDensity = density;
}

float FogAtFar(const Ref<Camera>& camera) {
    if (!camera) return -1;
    const float thickness = BenchPipeline::FogDensity() * camera->far;
    return std::exp(-thickness * thickness);
}
