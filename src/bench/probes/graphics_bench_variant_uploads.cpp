#include "bench/camera_motion_blur_bench.h"
#include "bench/probes/graphics_state_probes.h"
#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/render/graphics_states.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/scenes/load_timeline.h"

namespace {

[[clang::no_destroy]] Ref<GraphicsBenchVariantUploads> uploadsProbe;

std::string LastStage() {
    if (LoadTimeline::Count == 0) return "-";
    return std::string(EnumName(LoadTimeline::Stages[static_cast<size_t>(LoadTimeline::Count - 1) % LoadTimeline::Capacity]));
}

}  // namespace

void GraphicsBenchVariantUploads::Install() {
    if (uploadsProbe) return;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchVariantUploads");
    Scenes::KeepAcrossScenes(*object);
    uploadsProbe = object->Add<GraphicsBenchVariantUploads>();
    ShaderProgram::OnMade += Bind<&GraphicsBenchVariantUploads::OnMade>(uploadsProbe.Get());
    Loop::OnQuit += Bind<&GraphicsBenchVariantUploads::Summary>(uploadsProbe.Get());
    BenchLog("VUP armed editor=0 api={0} parallelPSO=0 dev={1}", GraphicsStateCollection::kApi, int(kDebugBuild));
}

void GraphicsBenchVariantUploads::OnMade(const ShaderProgram::Origin& program, double took) {
    constexpr int kBothStages = 3;
    const std::string keywords = SortedKeywords(program.keywords, ",");
    const Ref<Shader> shader = Shader::Find(program.shader);
    ++count;
    ms += took;
    maxItemMs = std::max(maxItemMs, took);
    const auto place = std::ranges::find_if(items, [&](const Item& one) { return one.ms < took; });
    items.insert(place,
                 {took, Format("{0}|0.{1}|{2}|{3}", AsOneWord(program.shader), shader ? shader->PassIndex(program.pass) : -1,
                               keywords.empty() ? "-" : keywords, kBothStages)});
    if (items.Count() > MaxItems) items.pop_back();
}

void GraphicsBenchVariantUploads::LateUpdate() {
    const float dt = Time::UnscaledDelta() * 1000;
    const bool isHitch = frames++ > 0 && dt > HitchMs;
    hitches += isHitch;
    if (count == 0) return;
    hitchesWithVup += isHitch;
    ++events;
    uploads += count;
    totalMs += ms;
    maxFrameMs = std::max(maxFrameMs, ms);
    std::string slowest;
    for (int i = 0; i < items.Count(); ++i) slowest += Format(" u{0}={1}:{2:0.00}", i, items[i].description, items[i].ms);
    BenchLog("VUP n={0} f={1} dtPrev={2:0.0} count={3} ms={4:0.0} stage={5} d={6:0} thermal={7}{8}", events, Time::Frame(), dt,
             count, ms, LastStage(), MeasuredDistance(), CameraMotionBlurBench::ThermalState(), slowest);
    items.clear();
    count = 0;
    ms = 0;
}

void GraphicsBenchVariantUploads::Summary() {
    if (std::exchange(summarized, true)) return;
    ShaderProgram::OnMade -= Bind<&GraphicsBenchVariantUploads::OnMade>(this);
    Loop::OnQuit -= Bind<&GraphicsBenchVariantUploads::Summary>(this);
    BenchLog(
        "VUPSUM frames={0} uploadFrames={1} uploads={2} ms={3:0.0} maxFrameMs={4:0.0} maxItemMs={5:0.0} hitch50={6} "
        "hitch50WithVup={7}",
        frames, events, uploads, totalMs, maxFrameMs, maxItemMs, hitches, hitchesWithVup);
}
