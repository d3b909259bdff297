#include "bench/probes/secondary_camera_probe.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/probes/memory_figures.h"
#include "engine/render/camera.h"
#include "engine/render/cube_texture.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"
#include "foundation/graphics/graphics_log.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_renderer.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "presentation/player_reflections/reflection_profile.h"
#include "presentation/player_reflections/side_camera.h"

namespace {

// The same picture as the game's own cameras would draw it, against how this one is used.
std::string CompareKinds(Camera& camera, int width, int height, float lodBiasRatio) {
    const Ref<RenderTarget> target = New<RenderTarget>(width, height);
    const auto draw = [&](CameraKind kind) {
        const CameraKind before = std::exchange(camera.kind, kind);
        RenderSideCamera(camera, *target, lodBiasRatio);
        camera.kind = before;
        return target->Read();
    };
    const Image asUsed = draw(camera.kind);
    return SecondaryCameraProbe::Compare(draw(CameraKind::Game), asUsed);
}

}  // namespace

void SecondaryCameraProbe::Install() {
    if (std::exchange(installed, true)) return;
    stats.clear();
    BenchLog("SECCAM device gpu=\"{0}\" model={1} guard={2} copyDifferentTypes=0", Device::Get().GraphicsCard(),
             Device::Get().Model(), int(AutoGraphicSettingsManager::SecondaryCameraGuardActive()));
    Camera::OnAfterRender += &SecondaryCameraProbe::AfterCamera;
}

void SecondaryCameraProbe::Uninstall() {
    if (std::exchange(installed, false)) Camera::OnAfterRender -= &SecondaryCameraProbe::AfterCamera;
}

void SecondaryCameraProbe::AfterCamera(Camera& camera) {
    const RenderTarget* const target = RenderTarget::Current();
    if (!target || target == &Screen::Target() || Camera::Main() == &camera) return;
    const int width = RoundToInt(static_cast<float>(target->Width()) * camera.area.width);
    const int height = RoundToInt(static_cast<float>(target->Height()) * camera.area.height);
    const bool matches = camera.sceneWidth == width && camera.sceneHeight == height;
    if (equivalence) {
        if (camera.kind == CameraKind::Game) equivalence->Add(matches);
        return;
    }
    const std::string& name = camera.object->name;
    auto its = std::ranges::find(stats, name, &std::pair<std::string, Renders>::first);
    if (its == stats.end()) {
        its = stats.insert(its, {name, {}});
        BenchLog("SECCAM first name={0} type={1} tgt={2}x{3} pix={4}x{5} scaledSP={6}x{7} match={8}", name, camera.kind,
                 target->Width(), target->Height(), width, height, camera.sceneWidth, camera.sceneHeight, int(matches));
    }
    its->second.Add(matches);
}

// --- the summary ---

void SecondaryCameraProbe::LogSummary() {
    LogMemory(GraphicsBenchMemory::Fields());
    GraphicsBenchMemory::LogRegions("mem");
    LogCameras();
}

void SecondaryCameraProbe::LogSummary(const std::string& memory, const std::string& regions) {
    LogMemory(memory);
    if (!regions.empty()) BenchLog("VMREGIONS at=mem {0}", regions);
    LogCameras();
}

void SecondaryCameraProbe::LogMemory(const std::string& fields) {
    const MemoryFigures now = MemoryFigures::Now();
    BenchLog(Culture::Device(),
             "MEM allocMB={0:0} reservedMB={1:0} gfxMB={2:0} sysMB={3} vramMB=-1 texMB={4:0.0} texCurMB={5:0.0} mipLimit={6} {7}",
             now.allocated, now.reserved, now.graphics, Device::Get().Memory().total / 1048576, now.textures, now.texturesNow,
             TextureDetail::MipLimit(), fields);
}

void SecondaryCameraProbe::LogCameras() {
    for (const auto& [name, renders] : stats)
        BenchLog("SECCAM sum name={0} renders={1} mismatch={2}", name, renders.all, renders.mismatched);
}

// --- both ways ---

void SecondaryCameraProbe::RunEquivalence() {
    const std::string setting =
        Format(Culture::Device(), "q={0} rs={1:0.00}", AsOneWord(Quality::Current().name), Quality::Current().renderScale);
    equivalence = Renders();
    try {
        CompareReflection(setting);
        CompareMirror(setting);
    } catch (const std::exception& error) {
        BenchLog("SECCAM eq error {0} {1}", TypeName(typeid(error)), error.what());
    }
    const Renders renders = *std::exchange(equivalence, {});
    BenchLog("SECCAM eq oldPath renders={0} mismatch={1} (old Game path, expected >0 when rs<1; not counted in SECCAM sum)",
             renders.all, renders.mismatched);
}

void SecondaryCameraProbe::CompareReflection(const std::string& setting) {
    const Ref<CarRealtimeReflection>& reflection = CarRealtimeReflectionSettings::Active;
    if (!reflection || !reflection->Cube()) return;
    constexpr std::pair<int, const char*> kFaces[] = {{4, "PositiveZ"}, {0, "PositiveX"}, {5, "NegativeZ"},
                                                      {1, "NegativeX"}, {2, "PositiveY"}, {3, "NegativeY"}};
    const ReflectionLevelSettings level = reflection->CurrentLevel();
    Camera& camera = *reflection->captureCamera;
    camera.near = reflection->profile->nearClip;
    camera.far = level.farClip;
    const int size = reflection->Cube()->Width();
    for (const auto& [face, name] : kFaces) {
        camera.transform->SetPose(reflection->carRoot->Position() + Vector3::Up() * reflection->profile->captureHeight,
                                  CubeTexture::FaceRotation(face));
        BenchLog("SECCAM eq cam=refl face={0} {1} {2}", name, setting, CompareKinds(camera, size, size, level.lodBiasMultiplier));
    }
}

void SecondaryCameraProbe::CompareMirror(const std::string& setting) {
    const Ref<Camera>& camera = CockpitMirrorSettings::ActiveCamera;
    const Ref<CockpitMirrorRenderer> mirror = Scenes::FindFirst<CockpitMirrorRenderer>();
    if (!camera || !camera->target || !mirror || !mirror->UpdatePose()) return;
    BenchLog("SECCAM eq cam=mirror {0} {1}", setting,
             CompareKinds(*camera, camera->target->Width(), camera->target->Height(), mirror->lodBiasRatio));
}

std::string SecondaryCameraProbe::Compare(const Image& a, const Image& b) {
    constexpr int kClearly = 15;  // of 255
    int different = 0, clearly = 0, most = 0, alpha = 0;
    for (size_t i = 0; i < a.pixels.size(); i += 4) {
        int distance = 0;
        for (size_t channel = i; channel < i + 3; ++channel)
            distance = std::max(distance, std::abs(a.pixels[channel] - b.pixels[channel]));
        alpha += a.pixels[i + 3] != b.pixels[i + 3];
        different += distance > 0;
        clearly += distance > kClearly;
        most = std::max(most, distance);
    }
    return Format("px={0} diffPx={1} n16={2} max={3} alphaDiff={4}", a.pixels.size() / 4, different, clearly, most, alpha);
}
