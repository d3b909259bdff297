#include "graphics/warmup/pso_warmup.h"

#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "foundation/helpers/resource_reference.h"
#include "graphics/quality/graphics_quality_levels.h"

DESCRIBE_ENUM(PsoWarmup::Mode, Asset, Off, On, Force);

namespace {

using PsoEntry = PsoWarmupSet_SO::Entry;

[[clang::no_destroy]] std::set<std::string> ranThisProcess;
bool psoIsRunning = false;
const AtStart resetPso(StartMoment::ResetStatics, PsoWarmup::ResetStatics);

struct PsoRunning {
    PsoRunning() { psoIsRunning = true; }
    ~PsoRunning() { psoIsRunning = false; }
};

std::string ShortHash(const PsoEntry& entry) { return entry.hash.empty() ? "-" : entry.hash.substr(0, 8); }

// The entry that is to be warmed, or why none is.
std::variant<PsoEntry, std::string> ResolveEntry(std::string_view platform, int tier) {
    using enum PsoWarmup::Mode;
    if (PsoWarmup::Override == Off) return "off";
    const Ref<PsoWarmupSet_SO> set = Assets::Load<PsoWarmupSet_SO>(PsoWarmupSet_SO::ResourcePath);
    const PsoEntry* entry = set ? set->Find(platform, tier) : nullptr;
    if (!entry || !entry->trace) return "noEntry";
    if (PsoWarmup::Override == Asset && !entry->enabled) return "disabled";
    if (!ranThisProcess.insert(WarmupEntryId(platform, tier)).second) return "process";
    const bool isStamped = Preferences::GetText(PsoWarmup::StampKey(platform, tier)) == PsoWarmup::Stamp(*entry);
    if (PsoWarmup::Override == Force || entry->everyLaunch || !isStamped) return *entry;
    return "stamp key=" + ShortHash(*entry);
}

// One way through a collection. An old one, of variants without states, cannot tell how far it is.
struct PsoPass {
    GraphicsStateCollection& collection;
    const WarmupWatch& watch;
    int slice;
    float budget;  // s
    double loadMs = watch.Elapsed();
    bool legacy = collection.StateCount() == 0;
    int total = legacy ? static_cast<int>(collection.variants.size()) : collection.StateCount();
    int slices = 0, stalls = 0, frames = 0;
    double longestSliceMs = 0, longestFrameMs = 0;

    std::optional<std::string_view> End() const {
        if (legacy ? slice * slices >= total : collection.IsWarmedUp()) return "warm";
        if (!legacy && stalls >= PsoWarmup::StallSlices) return "stall";
        if (watch.Elapsed() >= budget * 1000) return "budget";
        return std::nullopt;
    }
    void WarmSlice() {
        const WarmupWatch took;
        const int before = collection.CompletedCount();
        collection.WarmUp(slice);
        stalls = collection.CompletedCount() > before ? 0 : stalls + 1;
        ++slices;
        longestSliceMs = std::max(longestSliceMs, took.Elapsed());
    }
    float Progress() const {
        return Clamp01(static_cast<float>(legacy ? slices * slice : collection.CompletedCount()) / static_cast<float>(total));
    }
    std::string Report(const PsoEntry& entry, std::string_view end, const std::string& id) const {
        return Format("WARMUP done={0}/{1} ms={2:0.0} key={3} ", collection.CompletedCount(), total, watch.Elapsed(),
                      ShortHash(entry)) +
               Format("end={0} warmed={1} var={2} loadMs={3:0.0} slices={4} slice={5} legacy={6} ", end, end == "warm",
                      collection.variants.size(), loadMs, slices, slice, legacy) +
               Format("frames={0} maxSchedMs={1:0.0} maxFrameMs={2:0.0} budget={3:0.0} entry={4} ", frames, longestSliceMs,
                      longestFrameMs, budget, id) +
               Format("q={0} api={1} mode={2} everyLaunch={3}", AsOneWord(collection.qualityLevelName), collection.graphicsApi,
                      PsoWarmup::Override, entry.everyLaunch);
    }
};

}  // namespace

bool PsoWarmup::Running() { return psoIsRunning; }

Routine PsoWarmup::Run(WarmupProgress progress) {
    for (const double began = Time::Real(); psoIsRunning && Time::Real() - began < BusyWaitSeconds;) co_await NextFrame();
    psoIsRunning = false;

    const char* platform = GraphicsQualityLevels::PlatformPrefix;
    const int tier = GraphicsQualityLevels::CurrentTier();
    const std::string id = WarmupEntryId(platform, tier);
    const std::variant<PsoEntry, std::string> resolved = ResolveEntry(platform, tier);
    const PsoEntry* entry = std::get_if<PsoEntry>(&resolved);
    if (!entry) {
        if (Sink) Sink(Format("WARMUP skip reason={0} entry={1} mode={2}", std::get<std::string>(resolved), id, Override));
        co_return;
    }

    const PsoRunning running;
    const WarmupWatch watch;
    std::optional<GraphicsStateCollection> collection = LoadTrace(entry->trace->text, "psowarm_" + id);
    if (!collection || collection->graphicsApi != GraphicsStateCollection::kApi) {
        if (Sink)
            Sink(Format("WARMUP skip reason={0} entry={1} mode={2} key={3} api={4} runtimeApi={5}", collection ? "api" : "load",
                        id, Override, ShortHash(*entry), collection ? collection->graphicsApi : "-",
                        GraphicsStateCollection::kApi));
        co_return;
    }

    PsoPass pass{*collection, watch, SliceOverride >= 1 ? SliceOverride : std::max(entry->slice, 1),
                 BudgetOverride >= 0 ? BudgetOverride : entry->budgetSeconds};
    std::optional<std::string_view> end;
    while (!(end = pass.End())) {
        const WarmupWatch frame;
        pass.WarmSlice();
        if (progress) progress(pass.Progress());
        co_await NextFrame();
        pass.longestFrameMs = std::max(pass.longestFrameMs, frame.Elapsed());
        ++pass.frames;
    }
    if (end == "warm" && !entry->everyLaunch) {
        Preferences::SetText(StampKey(platform, tier), Stamp(*entry));
        Preferences::Flush();
    }
    if (progress) progress(1);
    if (Sink) Sink(pass.Report(*entry, *end, id));
}

void PsoWarmup::ResetStatics() {
    Override = Mode::Asset;
    SliceOverride = 0;
    BudgetOverride = -1;
    Sink = nullptr;
    psoIsRunning = false;
    ranThisProcess.clear();
}
