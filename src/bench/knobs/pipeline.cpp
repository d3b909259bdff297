#include "bench/knobs/pipeline.h"

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "foundation/graphics/graphics_log.h"

namespace {

EdgeSmoothing SmoothingOf(const Camera& camera) {
    return camera.smoothEdges.value_or(Quality::Current().smoothEdges ? EdgeSmoothing::Blur : EdgeSmoothing::Off);
}

}  // namespace

std::string BenchPipeline::Name() { return AsOneWord(Quality::Current().name); }
std::string BenchPipeline::UpscalingFilter() { return UpscalingFilter(Quality::Current().sharpUpscaling); }

std::string BenchPipeline::AssetText() {
    const QualityLevel& level = Quality::Current();
    return Format("pipe={0} hdrAsset={1} grading=n/a upscale={2} msaa={3} shadowDist={4:0.0}", Name(), level.hdr ? 1 : 0,
                  UpscalingFilter(), level.samples, level.shadowDistance);
}

float BenchPipeline::FogDensity() {
    const float own = Environment::Current().fogDensity;
    return Quality::Fog().on ? std::max(own, Quality::Fog().density) : own;
}

std::pair<int, int> BenchPipeline::ScreenSize() {
    const float share = Screen::SurfaceShare();
    return {RoundToInt(static_cast<float>(Window::Width()) * share), RoundToInt(static_cast<float>(Window::Height()) * share)};
}

std::string BenchPipeline::Px3D() {
    const Ref<Camera> camera = Camera::Main();
    return camera ? Format("{0}x{1}", std::max(1, camera->sceneWidth), std::max(1, camera->sceneHeight)) : "1x1";
}

std::string BenchPipeline::AntiAliasing(const Camera& camera) {
    const EdgeSmoothing smoothing = SmoothingOf(camera);
    return smoothing == EdgeSmoothing::Off ? "Off" : smoothing == EdgeSmoothing::Blur ? "FXAA" : "SMAA";
}

std::string BenchPipeline::AntiAliasingQuality(const Camera& camera) {
    switch (SmoothingOf(camera)) {
        case EdgeSmoothing::TracedLow: return "Low";
        case EdgeSmoothing::TracedMedium: return "Medium";
        case EdgeSmoothing::TracedHigh: return "High";
        default: return "-";
    }
}
