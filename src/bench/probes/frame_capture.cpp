#include "bench/probes/frame_capture.h"

#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/knobs/low_knobs.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "bench/probes/memory_figures.h"
#include "bench/undo.h"
#include "engine/camera/camera_brain.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/reflection_probe.h"
#include "engine/render/screen.h"
#include "engine/render/texture_streaming.h"
#include "engine/text/words.h"
#include "foundation/graphics/graphics_log.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "graphics/road_reflections/track_reflection_driver.h"
#include "graphics/road_reflections/track_reflection_set.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/reflection_profile.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"

namespace {

double InMB(int64_t bytes) { return static_cast<double>(bytes) / 1048576; }
std::string NameOrNull(const Texture* texture) { return texture ? texture->name : "null"; }
int Streams(const Texture* texture) { return texture && texture->IsStreaming(); }

int64_t Texels(const Texture& texture) {
    return static_cast<int64_t>(texture.Width()) * texture.Height() * (texture.IsCube() ? CubeTexture::kFaces : 1);
}

[[clang::no_destroy]] Ref<FrameCapture> capture;

void BeginPictures(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    if (!config.CaptureAt.empty() && drive) capture = New<FrameCapture>(config, drive);
}
Routine TakePictures(const BenchConfig&, GraphicsBenchAutoDrive*) {
    if (!capture) co_return;
    if (capture->FrozenDue()) co_await capture->FrozenArms();
    capture->Tick();
}
void EndPictures(const std::string&) { capture = nullptr; }
const GameplayProbe picturesOfDrive(GameplayProbe::Pictures, {.begin = BeginPictures, .frame = TakePictures, .end = EndPictures});

}  // namespace

FrameCapture::FrameCapture(const BenchConfig& config, Ref<GraphicsBenchAutoDrive> drive)
    : drive(std::move(drive)), files(config.Tag), frames(config.CaptureFrames), settle(config.CaptureSettle) {
    for (const std::string& part : Split(config.CaptureAt, ","))
        if (const std::optional<float> mark = CameraMotionBlurBench::TryFloat(part)) marks.push_back(*mark);
    std::ranges::sort(marks);
    if (!config.CaptureArms.empty()) arms = Split(config.CaptureArms, "|");
}

bool FrameCapture::IsPastMark() const { return drive && next < marks.Count() && drive->Distance >= marks[next]; }

// --- on the way ---

void FrameCapture::Tick() {
    if (!arms.empty()) return;
    if (left == 0 && IsPastMark()) left = frames;
    if (left == 0) return;
    const float mark = marks[next];
    const int index = frames - left;
    const std::string file = Format("m{0:0}_f{1}.png", mark, index);
    if (drive) drive->StartRoutine(SavePicture(files, file));
    BenchLog(Culture::Device(), "CAPTURE mark={0:0} f={1} dist={2:0.0} file={3} {4}", mark, index, drive ? drive->Distance : -1,
             files.PathOf(file), LowKnobs::Readback());
    if (--left == 0) ++next;
}

Routine FrameCapture::SavePicture(CaptureFiles files, std::string file) {
    co_await EndOfFrame();
    GraphicsBenchHitchProbe::MarkProbe("capture");
    files.Write(file, Screen::Read().ToPng());
}

// --- standing still ---

bool FrameCapture::FrozenDue() const { return !arms.empty() && IsPastMark() && drive->Pass >= 1; }

Routine FrameCapture::FrozenArms() {
    const float mark = marks[next];
    const LowKnobs::Snapshot baseline = LowKnobs::Snapshot::Capture();
    const Undo undo([&baseline, scale = Time::Scale()] {
        baseline.Restore();
        Time::SetScale(scale);
    });
    Time::SetScale(0);
    Mips first;
    for (const std::string& arm : arms) {
        baseline.Restore();
        LowKnobs::Apply(arm);
        for (int i = 0; i < settle; ++i) co_await NextFrame();
        co_await AwaitTextures();
        const std::string file = Format("frozen_m{0:0}_{1}.png", mark, CameraMotionBlurBench::SafeName(arm));
        co_await SavePicture(files, file);
        co_await NextFrame();
        BenchLog("CAPTURE frozen mark={0:0} arm={1} file={2} {3}", mark, arm, files.PathOf(file), LowKnobs::Readback());
        const Mips mips = LoadedMips();
        LogReflectionSources(mark, arm);
        if (&arm == &arms.front()) first = mips;
        else LogMipDiff(mark, arms.front(), arm, first, mips);
    }
    ++next;
}

// Until as much is loaded as an arm asks for, or it takes too long. Textures are there as soon as they are asked for.
Routine FrameCapture::AwaitTextures() const {
    for (int i = 0; i < 600 && MipStreamingBudget::Settling(); ++i) co_await NextFrame();
    const auto isOver = [] {
        return TextureStreaming::IsActive() && InMB(TextureStreaming::Now().current) > TextureStreaming::BudgetMB + 1;
    };
    for (int i = 0; i < 900 && isOver(); ++i) co_await NextFrame();
}

// --- what was loaded ---

FrameCapture::Mips FrameCapture::LoadedMips() {
    Mips mips;
    for (Texture* texture : LoadedTextures())
        if (texture->IsStreaming()) mips[texture] = texture->LoadedMip();
    return mips;
}

std::string FrameCapture::MipState(const Texture* texture) {
    if (!texture || dynamic_cast<const RenderTarget*>(texture)) return "-";
    return Format("desired={0} loaded={1} requested={2}", texture->StreamedMip(), texture->LoadedMip(),
                  texture->requestedMip.value_or(-1));
}

void FrameCapture::LogMipDiff(float mark, const std::string& armA, const std::string& armB, const Mips& a, const Mips& b) {
    constexpr int kMostLines = 40;
    struct Change {
        Ref<Texture> texture;
        int a, b;
    };
    List<Change> changes;
    for (const auto& [texture, mip] : a)
        if (const auto other = b.find(texture); texture && other != b.end() && other->second != mip)
            changes.push_back({texture, mip, other->second});
    BenchLog("CAPTURE mipdiff mark={0:0} armA={1} armB={2} streamed={3} changed={4}", mark, armA, armB, a.size(),
             changes.Count());
    std::ranges::stable_sort(changes, std::greater(), [](const Change& change) { return Texels(*change.texture); });
    for (const Change& change : std::span(changes).first(static_cast<size_t>(std::min(changes.Count(), kMostLines)))) {
        const Texture& texture = *change.texture;
        BenchLog("CAPTURE mipdiff mark={0:0} tex='{1}' type={2} size={3}x{4} mips={5} loadedA={6} loadedB={7} now: {8}", mark,
                 texture.name, TypeName(typeid(texture)), texture.Width(), texture.Height(), texture.MipCount(), change.a,
                 change.b, MipState(&texture));
    }
}

void FrameCapture::LogReflectionSources(float mark, const std::string& arm) {
    const std::string head = Format("CAPTURE reflsrc mark={0:0} arm={1}", mark, arm);
    const Surroundings& around = Environment::Current();
    const Ref<Material>& sky = around.sky;
    BenchLog("{0} defaultMode={1} customRefl={2} sky={3}", head, around.reflection ? "Custom" : "Skybox",
             NameOrNull(around.reflection.Get()), sky ? sky->name + "/" + sky->ShaderName() : "null");
    if (sky && sky->GetShader())
        for (const Shader::Property& property : sky->GetShader()->Properties()) {
            if (property.kind != Shader::Kind::Texture) continue;
            if (const Ref<Texture> texture = sky->GetTexture(property.id))
                BenchLog("{0} skyTex {1}='{2}' size={3} streamed={4} {5}", head, property.id.Name(), texture->name,
                         texture->Width(), Streams(texture.Get()), MipState(texture.Get()));
        }

    const Ref<TrackReflectionDriver>& driver = TrackReflectionDriver::Active;
    for (const Ref<ReflectionProbe>& probe : Scenes::FindAll<ReflectionProbe>(true)) {
        const bool isDriven = driver && driver->probe == probe && driver->OriginalTexture();
        const Ref<CubeTexture> baked = isDriven ? driver->OriginalTexture() : probe->texture;
        BenchLog("{0} probe='{1}' active={2} mode={3} texture='{4}' baked='{5}' streamed={6} {7}", head, probe->object->name,
                 int(probe->IsActiveAndEnabled()), baked == probe->texture ? "Baked" : "Custom", NameOrNull(probe->texture.Get()),
                 NameOrNull(baked.Get()), Streams(probe->texture.Get()), MipState(probe->texture.Get()));
    }

    const Ref<CarRealtimeReflection>& overlay = CarRealtimeReflectionSettings::Active;
    if (!overlay || !overlay->Cube()) return BenchLog("{0} overlay off", head);
    const ReflectionLevelSettings level = overlay->CurrentLevel();
    BenchLog(Culture::Device(), "{0} overlay res{1}/far{2:0}/fpf{3}/every{4}/props{5}/traffic{6}/bonnet{7}/sky{8:0.##}/set{9}",
             head, overlay->Cube()->Width(), level.farClip, level.facesPerFrame, level.framesPerFace, int(level.reflectProps),
             int(level.reflectTraffic), int(overlay->Bonnet()), CarRealtimeReflectionSettings::DebugBonnetSky.Value(),
             driver && driver->Set() ? driver->Set()->name : "none");
}

// --- the trace ---

Routine FrameCapture::MipTrace(float seconds, std::function<bool()> hasStarted) {
    std::optional<Vector3> carStart;
    for (const double begin = Time::Real(); Time::Real() - begin < seconds; co_await RealSeconds(0.5)) {
        const Ref<Camera> camera = Camera::Main();
        const Ref<CameraBrain> brain = camera ? camera->Get<CameraBrain>() : nullptr;
        const Ref<VirtualCameraBase> shown = brain ? brain->ActiveCamera() : nullptr;
        const Ref<Torvex_SceneManager> cars = Torvex_SceneManager::Instance();
        const Ref<Torvex_CarController> car = cars ? cars->activePlayerVehicle : nullptr;
        const Vector3 cameraPlace = camera ? camera->transform->Position() : Vector3();
        const Vector3 carPlace = car ? car->transform->Position() : Vector3();
        if (car && !carStart) carStart = carPlace;

        const TextureStreaming::Figures& textures = TextureStreaming::Now();
        const MemoryFigures loaded = MemoryFigures::Now();  // also when nothing streams
        const std::string state = Format("s={0:0.0} started={1} settling={2} active={3}", Time::Real() - begin, int(hasStarted()),
                                         int(MipStreamingBudget::Settling()), int(TextureStreaming::IsActive()));
        const std::string memory =
            Format("budgetMB={0:0} desiredMB={1:0.0} curMB={2:0.0} nonStreamMB={3:0.0} renderers={4}", TextureStreaming::BudgetMB,
                   InMB(textures.desired), loaded.texturesNow, loaded.textures, textures.renderers);
        const std::string pose = Format("fov={0:0.0} cam={1:0},{2:0},{3:0} camToCar={4:0.0} carMoved={5:0.0} kmh={6:0}",
                                        camera ? camera->fieldOfView : 0, cameraPlace.x, cameraPlace.y, cameraPlace.z,
                                        car ? ::Distance(cameraPlace, carPlace) : -1, car ? ::Distance(carPlace, *carStart) : -1,
                                        car ? car->speed : 0);
        BenchLog("MIPTRACE {0} {1} {2} vcam={3} blend={4}", state, memory, pose, shown ? AsOneWord(shown->object->name) : "-",
                 int(brain && brain->IsBlending()));
    }
}
