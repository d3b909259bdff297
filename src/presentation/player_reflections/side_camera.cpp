#include "presentation/player_reflections/side_camera.h"

#include "engine/assets/layer_set.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"

Ref<Camera> MakeSideCamera(const std::string& name, Transform& parent, float fieldOfView) {
    const Ref<Camera> camera = SceneObject::Make(name, &parent)->Add<Camera>();
    camera->SetEnabled(false);
    camera->kind = CameraKind::Reflection;
    camera->fieldOfView = fieldOfView;
    return camera;
}

void RenderSideCamera(Camera& camera, RenderTarget& into, float lodBiasRatio) {
    camera.hdr = camera.keepsLight;
    camera.antiAliasing = camera.postEffects = camera.drawsShadows = false;
    QualityLevel& quality = Quality::Current();
    const float bias = std::exchange(quality.lodBias, quality.lodBias * lodBiasRatio);
    camera.Render(into);
    quality.lodBias = bias;
}

uint32_t MainCameraMask() {
    const Ref<Camera> main = Camera::Main();
    return main ? main->cullingMask : ~0u;
}

uint32_t MaskOfKnownLayers(const List<std::string>& names) {
    uint32_t mask = 0;
    for (const std::string& name : names) mask |= LayerSet::FromText(name).value_or(LayerSet()).mask;
    return mask;
}
