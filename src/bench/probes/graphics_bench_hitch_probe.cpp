#include "bench/probes/graphics_bench_hitch_probe.h"

#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/ranked.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/frame_timings.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

constexpr size_t kRing = 120;       // frames
constexpr int ReportDelay = 8;      // frames until the timings are there
constexpr double kHitchWindow = 2;  // s
constexpr int MaxLinesPerWindow = 12;
constexpr float BinMeters = 250;

// Where the drive or the flight is just now.
struct Whereabouts {
    int pass = CameraMotionBlurBench::CurrentRound;
    std::string role = CameraMotionBlurBench::CurrentRole;
    float distance = -1;

    Whereabouts() {
        if (const auto& drive = GraphicsBenchAutoDrive::Instance)
            pass = drive->Pass, role = drive->Role(), distance = drive->Distance;
        else distance = CameraMotionBlurBench::CurrentDistance();
    }
};

Vector3 CameraPlace() {
    const Ref<Camera> main = Camera::Main();
    return main ? main->transform->Position() : Vector3();
}

int64_t CounterOrNone(std::string_view name) { return Counter::Read(name).value_or(-1); }
bool AreKnown(int64_t now, int64_t before) { return now >= 0 && before >= 0; }
std::string MoreKB(int64_t now, int64_t before) { return AreKnown(now, before) ? ToText((now - before) / 1024) : "na"; }
std::string More(int64_t now, int64_t before) { return AreKnown(now, before) ? ToText(now - before) : "na"; }
int Added(int now, int before) { return AreKnown(now, before) ? now - before : 0; }

template <class Values, class Text>
std::string Joined(const Values& values, std::string_view between, Text text) {
    std::string all;
    for (const auto& value : values) all += (all.empty() ? "" : std::string(between)) + text(value);
    return all;
}

}  // namespace

void GraphicsBenchHitchProbe::Install(float hitchMs) {
    if (instance) return;
    HitchMs = hitchMs;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchHitchProbe");
    Scenes::KeepAcrossScenes(*object);
    instance = object->Add<GraphicsBenchHitchProbe>();
}

void GraphicsBenchHitchProbe::MarkProbe(const std::string& name) {
    probeFrame = Time::Frame();
    probeName = name;
}

GraphicsBenchHitchProbe::Readings GraphicsBenchHitchProbe::Readings::Now() {
    return {CounterOrNone("Gfx Used Memory"),
            CounterOrNone("Texture Memory"),
            CounterOrNone("Texture Count"),
            CounterOrNone("Mesh Memory"),
            CounterOrNone("Mesh Count"),
            TrafficController::SpawnCount,
            PsoCount(),
            VariantCount()};
}

void GraphicsBenchHitchProbe::Start() {
    const auto known = [](std::string_view name) { return Counter::Read(name).has_value(); };
    window.start = Time::UnscaledNow();
    BenchLog(
        "hitch armed hitchMs={0:0.0} factor={1:0.0} delay={2} gcAlloc={3} gfx={4} texMem={5} tex={6} meshMem={7} mesh={8} "
        "phases={9} pso={10} var={11}",
        HitchMs, MedianFactor, ReportDelay, known("GC Allocated In Frame"), known("Gfx Used Memory"), known("Texture Memory"),
        known("Texture Count"), known("Mesh Memory"), known("Mesh Count"), PhasesAvailable, PsoCount(), VariantCount());
}

void GraphicsBenchHitchProbe::LateUpdate() {
    const Readings now = Readings::Now();
    if (before) {
        const float ms = Time::UnscaledDelta() * 1000;
        TakeTimings();
        phases[CameraMotionBlurBench::CurrentArm].frame[Time::Frame() % kPeriod].Add(ms);
        AddToHistogram(ms);
        if (usual.IsKnown() && !CameraMotionBlurBench::CoolingDown() && ms > std::max(HitchMs, MedianFactor * usual.median))
            NoteHitch(ms, now);
        WriteDue();
        Count(ms, now);
        usual.Add(ms, Time::Frame() % 30 == 0);
    }
    before = now;
    if (Time::UnscaledNow() - window.start >= kHitchWindow) EndWindow();
}

void GraphicsBenchHitchProbe::Usual::Add(float ms, bool sort) {
    if (ring.size() < kRing) ring.push_back(ms);
    else ring[next] = ms;
    next = (next + 1) % static_cast<int>(kRing);
    if (sort && IsKnown()) median = Ranked(ring).Median();
}

void GraphicsBenchHitchProbe::TakeTimings() {
    std::array<FrameTiming, 4> timings;
    for (int i = FrameTimings::Latest(timings); i-- > 0;) {  // the newest one comes first
        const FrameTiming& timing = timings[i];
        if (timing.start <= lastStamp) continue;
        lastStamp = timing.start;
        ++timingsTaken;
        if (timing.gpu > 0) phases[CameraMotionBlurBench::CurrentArm].gpu[timingsTaken % kPeriod].Add(timing.gpu);
        for (Pending& hitch : pending) {
            hitch.main = std::max(hitch.main, timing.main - timing.presentWait);
            hitch.render = std::max(hitch.render, timing.render);
            hitch.gpu = std::max(hitch.gpu, timing.gpu);
        }
    }
}

void GraphicsBenchHitchProbe::AddToHistogram(float ms) {
    const Whereabouts here;
    if (here.distance < 0 || here.pass < 1 || CameraMotionBlurBench::CoolingDown()) return;
    if (!GraphicsBenchAutoDrive::Instance && here.role != "measure") return;
    Histogram& histogram = histograms[{here.pass, static_cast<int>(here.distance / BinMeters)}];
    ++histogram.counts[Clamp(ToInt(ms), 0, 100)];
    ++histogram.frames;
    histogram.sum += ms;
}

void GraphicsBenchHitchProbe::NoteHitch(float ms, const Readings& now) {
    const int frame = Time::Frame();
    const bool ours = frame - probeFrame < 2;
    ++window.hitches, ++totals.hitches;
    totals.ours += ours;
    if (++window.lines > MaxLinesPerWindow) {
        ++totals.dropped;
        return;
    }
    const Whereabouts here;
    const Vector3 camera = CameraPlace();
    const std::string place =
        Format("HITCH f={0} dt={1:0.0} med={2:0.0} seg={3} r={4} role={5} d={6:0} pos={7:0},{8:0} thermal={9} tfps={10}", frame,
               ms, usual.median, CameraMotionBlurBench::CurrentSegment, here.pass, here.role, here.distance, camera.x, camera.z,
               CameraMotionBlurBench::ThermalState(), Time::TargetFrameRate());
    pending.push_back(
        {frame,
         Format("{0} gc=0 allocKB=na pso={1} var={2} gfxKB={3} texKB={4} tex={5} meshKB={6} mesh={7} spawn={8} probe={9}", place,
                Added(now.pso, before->pso), Added(now.variants, before->variants), MoreKB(now.gfx, before->gfx),
                MoreKB(now.texMem, before->texMem), More(now.texCount, before->texCount), MoreKB(now.meshMem, before->meshMem),
                More(now.meshCount, before->meshCount), now.spawned - before->spawned, ours ? probeName : "-")});
}

void GraphicsBenchHitchProbe::Pending::Write() const {
    BenchLog("{0} ftMain={1:0.00} ftRend={2:0.00} ftGpu={3:0.00} ph0=na ph1={4}", head, main, render, gpu,
             Time::Frame() > frame ? "na" : "-");
}

void GraphicsBenchHitchProbe::WriteDue() {
    std::erase_if(pending, [](const Pending& hitch) {
        const bool due = Time::Frame() >= hitch.frame + ReportDelay;
        if (due) hitch.Write();
        return due;
    });
}

void GraphicsBenchHitchProbe::Count(float ms, const Readings& now) {
    const int pso = Added(now.pso, before->pso), variants = Added(now.variants, before->variants);
    ++window.frames, ++totals.frames;
    window.over25 += ms > 25;
    window.over33 += ms > 33.4f;
    window.over50 += ms > 50, totals.over50 += ms > 50;
    window.over100 += ms > 100, totals.over100 += ms > 100;
    window.pso += pso, totals.pso += pso;
    window.variants += variants, totals.variants += variants;
    window.spawned += now.spawned - before->spawned;
    window.longest = std::max(window.longest, ms), totals.longest = std::max(totals.longest, ms);
    if (AreKnown(now.gfx, before->gfx)) window.gfx += now.gfx - before->gfx;
    if (AreKnown(now.texMem, before->texMem)) window.texture += now.texMem - before->texMem;
}

void GraphicsBenchHitchProbe::EndWindow() {
    const Whereabouts here;
    const Vector3 camera = CameraPlace();
    const std::string frames = Format(
        "HW seg={0} r={1} role={2} d={3:0} pos={4:0},{5:0} frames={6} med={7:0.0} n25={8} n33={9} n50={10} n100={11} "
        "max={12:0.0}",
        CameraMotionBlurBench::CurrentSegment, here.pass, here.role, here.distance, camera.x, camera.z, window.frames,
        usual.median, window.over25, window.over33, window.over50, window.over100, window.longest);
    BenchLog("{0} hitch={1} pso={2} var={3} gfxKB={4} texKB={5} gc=0 spawn={6} thermal={7} tfps={8}", frames, window.hitches,
             window.pso, window.variants, window.gfx / 1024, window.texture / 1024, window.spawned,
             CameraMotionBlurBench::ThermalState(), Time::TargetFrameRate());

    const auto text = [](const Mean& mean) { return mean.count ? ToText(mean.sum / mean.count, "0.00") : "na"; };
    for (const auto& [arm, means] : phases)
        BenchLog("PER r={0} role={1} arm={2} d={3:0} dt={4} gpu={5}", here.pass, here.role, arm.empty() ? "-" : arm,
                 here.distance, Joined(means.frame, "/", text), Joined(means.gpu, "/", text));
    phases.clear();
    window = {.start = Time::UnscaledNow()};
}

void GraphicsBenchHitchProbe::LogSummary() {
    if (!instance) return;
    GraphicsBenchHitchProbe& probe = *instance;
    for (const Pending& hitch : probe.pending) hitch.Write();
    for (const auto& [place, histogram] : probe.histograms) {
        std::string counts;
        for (size_t ms = 0; ms < histogram.counts.size(); ++ms)
            if (const int count = histogram.counts[ms]) counts += Format("{0}{1}:{2}", counts.empty() ? "" : ",", ms, count);
        BenchLog("DTH r={0} bin={1} n={2} sum={3:0} h={4}", place.first, place.second * static_cast<int>(BinMeters),
                 histogram.frames, histogram.sum, counts);
    }
    const Totals& all = probe.totals;
    BenchLog(
        "HITCHSUM frames={0} hitches={1} n50={2} n100={3} max={4:0.0} pso={5} var={6} droppedLines={7} psoTotal={8} varTotal={9} "
        "probeHitches={10}",
        all.frames, all.hitches, all.over50, all.over100, all.longest, all.pso, all.variants, all.dropped, PsoCount(),
        VariantCount(), all.ours);
    DestroyNow(probe.object);
}
