#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "measure.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "race_trial.h"

namespace {

void HideAllWithShader(std::string_view shader, bool hidden) {
    for (Renderer* renderer : Renderer::All())
        if (renderer->SharedMaterial() && renderer->SharedMaterial()->ShaderName() == shader) renderer->forcedOff = hidden;
}

// Pictures of a police chase at night in the plainest quality: whole, then without the glows, then without the sirens' light on
// the road too, then without the washes on cars. The figure is what all three cost.
MEASURE("lights") {
    constexpr int kMoments = 30, kFramesBetween = 23;
    const Ref<RenderTarget> target = New<RenderTarget>(1280, 720);
    // The least of some: others use the processor too.
    const auto pictureMs = [&] {
        double least = INFINITY;
        for (int i = 0; i < 4; ++i)
            least = std::min(least, ProcessorMsOf([&] { Camera::Main()->Render(*target), target->Read(); }));
        return least / kMoments;
    };
    double whole = 0, noGlows = 0, noSirens = 0, none = 0, face = 0;
    int frame = 0;
    RaceTrial trial{.race = "ch4_career/5", .asAuthored = true};
    trial.afterFrame = [&] {
        if (++frame % kFramesBetween != 0 || frame > kMoments * kFramesBetween) return;
        Quality::SetLevel(0);
        CarRealtimeReflectionSettings::SetTierOverrides(0, 0, 0, 0);
        CarRealtimeReflectionSettings::Set(1);
        face += ProcessorMsOf([] { CarRealtimeReflectionSettings::Active->RenderFullCube(); }) / 6 / kMoments;
        CarRealtimeReflectionSettings::Set(0);
        whole += pictureMs();
        HideAllWithShader("Car Glow", true);
        noGlows += pictureMs();
        HideAllWithShader("Siren Road Light", true);
        noSirens += pictureMs();
        for (Light* light : Light::All())
            if (light->isWash) light->intensity = 0;  // until the next frame
        none += pictureMs();
        for (const char* shader : {"Car Glow", "Siren Road Light"}) HideAllWithShader(shader, false);
    };
    const int usualQuality = Quality::Level();
    trial.Run();
    Quality::SetLevel(usualQuality);
    std::puts(Format("A picture {0:0.0} ms: glows {1:0.0} ms, sirens on the road {2:0.0} ms, washes {3:0.0} ms. "
                     "A face of the coarsest reflection {4:0.0} ms",
                     whole, whole - noGlows, noGlows - noSirens, noSirens - none, face)
                  .c_str());
    return {whole - none, "ms"};
}

}  // namespace
