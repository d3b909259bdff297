// The lists of graphics states that a run records, and those that it draws with before the game begins.
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "bench/stopwatch.h"
#include "engine/render/graphics_states.h"
#include "engine/storage/files.h"
#include "foundation/graphics/graphics_log.h"

namespace {

int VariantCount(const GraphicsStateCollection& states) { return static_cast<int>(states.variants.size()); }

struct TraceFile {
    std::string name, quality;
    bool written = false;
};

TraceFile WriteTrace(const GraphicsStateCollection& states, const std::string& tag, const std::string& quality,
                     std::string_view ending) {
    GraphicsStateCollection named;
    named.variants = states.variants;
    named.qualityLevelName = quality.empty() ? states.qualityLevelName : quality;
    TraceFile file{Format("devedu_{0}_{1}{2}.graphicsstate", CameraMotionBlurBench::SafeName(tag), named.graphicsApi, ending),
                   AsOneWord(named.qualityLevelName)};
    try {
        Files::Write(Files::PersistentFolder() + "/" + file.name, named.ToText());
        file.written = true;
    } catch (const FileError& error) {
        LogWarning(error.what());
    }
    return file;
}

}  // namespace

void GraphicsBenchAutoRun::WarmUp(const std::string& fileName) {
    const std::optional<std::string> path = Files::Inside(Files::PersistentFolder(), fileName);
    if (!path || !Files::Read(*path)) return BenchLog("WARMUP missing file={0}", fileName);

    const Stopwatch watch;
    std::optional<GraphicsStateCollection> loaded = GraphicsStateCollection::Load(*path);
    const double loadMs = watch.Ms();
    GraphicsStateCollection states = loaded ? std::move(*loaded) : GraphicsStateCollection();
    if (loaded) states.WarmUp(std::max(states.StateCount(), VariantCount(states)));
    const double warmMs = watch.Ms() - loadMs;
    BenchLog(
        "WARMUP ok={0} loadMs={1:0} warmMs={2:0} pso={3} var={4} done={5} warmed={6} api={7} platform=- quality={8} "
        "runtimeApi={9}",
        loaded.has_value(), loadMs, warmMs, states.StateCount(), VariantCount(states), states.CompletedCount(),
        states.IsWarmedUp(), states.graphicsApi, states.qualityLevelName, GraphicsStateCollection::kApi);
}

void GraphicsBenchAutoRun::BeginTrace() {
    GraphicsStateCollection::BeginRecording();
    const auto states = [] {
        return GraphicsStateCollection::Recording() ? GraphicsStateCollection::Recording()->StateCount() : -1;
    };
    const auto variants = [] {
        return GraphicsStateCollection::Recording() ? VariantCount(*GraphicsStateCollection::Recording()) : -1;
    };
    GraphicsBenchHitchProbe::PsoCount = states;
    GraphicsBenchHitchProbe::VariantCount = variants;
    BenchLog("trace begin ok=True tracing={0} pso={1} var={2}", GraphicsStateCollection::Recording() != nullptr, states(),
             variants());
}

void GraphicsBenchAutoRun::SaveTrace() const {
    if (!GraphicsStateCollection::Recording()) return;
    const GraphicsStateCollection states = GraphicsStateCollection::EndRecording();
    const TraceFile file = WriteTrace(states, config.Tag, traceQuality, "");
    BenchLog("trace saved ok={0} pso={1} var={2} q={3} file={4}", file.written, states.StateCount(), VariantCount(states),
             file.quality, file.name);
}

void GraphicsBenchAutoRun::SaveTracePre() const {
    const GraphicsStateCollection* states = GraphicsStateCollection::Recording();
    if (!states) return;
    const TraceFile file = WriteTrace(*states, config.Tag, traceQuality, "_pre");
    BenchLog("trace pre saved ok={0} tracing=True pso={1} var={2} q={3} file={4}", file.written, states->StateCount(),
             VariantCount(*states), file.quality, file.name);
}
