// How the picture is drawn just now, and what lies in memory for it.
#include "bench/loading/graphics_bench_memory.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "bench/stopwatch.h"
#include "engine/core/all_objects.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/mesh.h"
#include "engine/render/quality.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/quality/resolved_graphics_settings.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "presentation/race_cameras/rig/camera_director.h"

namespace {

double ToMB(int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); }

struct Resident {
    std::string label;
    int64_t bytes;
};

// " road:2D:1024x1024:Rgba8=4.0 ..."
std::string LargestOf(List<Resident> all, size_t most) {
    std::ranges::sort(all, std::greater(), &Resident::bytes);
    std::string text;
    for (const Resident& each : std::span(all).first(std::min(most, all.size())))
        text += Format(Culture::Device(), " {0}={1:0.0}", each.label, ToMB(each.bytes));
    return text;
}

std::string LabelOf(const Texture& texture, bool isTarget) {
    const char* kind = isTarget ? "Render" : texture.IsCube() ? "Cube" : "2D";
    return Format("{0}:{1}:{2}x{3}:{4}", AsOneWord(texture.name), kind, texture.Width(), texture.Height(), texture.Format());
}

}  // namespace

std::string GraphicsBenchAutoRun::RenderStateText() {
    const ResolvedGraphicsSettings& now = GraphicsSettingsState::Current();
    const auto preferred = static_cast<RaceCameraMode>(
        GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->PreferredRaceCameraModeValue());
    const Ref<RaceCameraDirector> director = RaceDirector();
    const bool reflects = CarRealtimeReflectionSettings::Active && CarRealtimeReflectionSettings::Enabled();
    return Format(Culture::Device(), "q={0} custom={1} rs={2:0.00} cascades={3} shDist={4:0} ",
                  AsOneWord(Quality::Current().name), now.isCustom, now.renderScale, now.shadowCascadeCount, now.shadowDistance) +
           Format("post={0} flare={1}{2} aa={3} bloom={4}{5} ", now.postMaster, now.lensFlare, now.lensFlareQuality,
                  now.antiAliasing, now.bloom, now.bloomQuality) +
           Format("mb={0}{1} refl={2} mirror={3}{4} ", now.cameraMotionBlur, now.cameraMotionBlurQuality, now.ReflectionLevel(),
                  now.rearViewMirror, now.mirrorQuality) +
           Format("camPref={0} camActive={1} reflActive={2} mirrorCam={3}", preferred,
                  director ? EnumName(director->ActiveMode) : "-", reflects ? 1 : 0, CockpitMirrorSettings::ActiveCamera ? 1 : 0);
}

void GraphicsBenchAutoRun::LogResident(const std::string& at) {
    List<Resident> textures, meshes;
    int64_t total = 0, targets = 0;
    for (const Texture* texture : LoadedTextures()) {
        const bool isTarget = dynamic_cast<const RenderTarget*>(texture);
        const int64_t bytes = texture->Bytes();
        total += bytes;
        if (isTarget) targets += bytes;
        textures.push_back({LabelOf(*texture, isTarget), bytes});
    }
    BenchLog("RESIDENT at={0} textures={1} texTotalMB={2:0} rtMB={3:0} top:{4}", at, textures.Count(), ToMB(total), ToMB(targets),
             LargestOf(textures, 40));

    total = 0;
    ForEachCounted([&](Object& thing) {
        const auto mesh = dynamic_cast<const Mesh*>(&thing);
        if (!mesh || mesh->Bytes() == 0) return;  // nobody has looked at it yet
        total += mesh->Bytes();
        meshes.push_back({Format("{0}:{1}v", AsOneWord(mesh->name), mesh->VertexCount()), mesh->Bytes()});
    });
    BenchLog("RESIDENT at={0} meshes={1} meshTotalMB={2:0} top:{3}", at, meshes.Count(), ToMB(total), LargestOf(meshes, 25));
}

// Our log never tells from where it was called, so one figure stands for all three ways.
std::string GraphicsBenchAutoRun::LogCostLine() {
    constexpr int kLines = 50;
    const Stopwatch watch;
    for (int i = 0; i < kLines; ++i) LogInfo("LOGCOST probe");
    const double cost = watch.Ms() * 1000 / kLines;
    return Format("LOGCOST n={0} shipped=None noneUs={1:0} scriptOnlyUs={1:0} fullUs={1:0}", kLines, cost);
}

Ref<RaceCameraDirector> GraphicsBenchAutoRun::RaceDirector() {
    [[clang::no_destroy]] static Ref<RaceCameraDirector> raceDirector;
    if (!raceDirector) raceDirector = Scenes::FindFirst<RaceCameraDirector>();
    return raceDirector;
}
