#include "bench/loading/graphics_bench_load_time.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/loading/load_policy_arms.h"
#include "bench/loading/load_stages.h"
#include "engine/platform/counter.h"
#include "engine/render/quality.h"
#include "engine/text/words.h"
#include "foundation/events/hubs.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/holders/global_constants_holder.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "graphics/warmup/first_race_draw_warmup.h"
#include "graphics/warmup/pso_warmup.h"

namespace {

using Stage = LoadTimeline::Stage;

constexpr float kHitchSeconds = 0.1f;
constexpr int kHitchTexts = 16;
constexpr int kSettleFrames = 2;  // after a load, before its objects are counted

[[clang::no_destroy]] Ref<GraphicsBenchLoadTime> loadTimeProbe;

std::string Word(const std::string& name) { return name.empty() ? "-" : AsOneWord(name); }
std::string MsText(float seconds) { return ToText(seconds * 1000, "0"); }

bool IsDue(int& frame) {
    if (frame < 0 || Time::Frame() < frame) return false;
    frame = -1;
    return true;
}

}  // namespace

void GraphicsBenchLoadTime::Configure(const BenchConfig& config) {
    loadFix = config.LoadFix;
    loadArms = config.LoadArms;
    loadInv = config.LoadInv;
    loadInvMenu = config.LoadInvMenu;
    ApplyLoadPolicy(loadFix, "boot");
}

void GraphicsBenchLoadTime::Install() {
    if (loadTimeProbe) return;
    const auto object = SceneObject::Make("GraphicsBenchLoadTime");
    Scenes::KeepAcrossScenes(*object);
    loadTimeProbe = object->Add<GraphicsBenchLoadTime>();
}

std::string GraphicsBenchLoadTime::NextArm() {
    if (loadArms.empty()) return loadFix;
    return loadArms[static_cast<size_t>(loadTimeProbe ? loadTimeProbe->loadIndex : 0) % loadArms.size()];
}

GraphicsBenchLoadTime::MemoryInUse GraphicsBenchLoadTime::MemoryInUse::Now() {
    return {Counter::Read("Total Used Memory").value_or(0), HeapInUse()};
}

void GraphicsBenchLoadTime::Awake() {
    load.arm = Word(loadFix);
    memory = MemoryInUse::Now();
    LoadTimeline::Sink = [this](Stage stage) { OnMark(stage); };
    const auto log = [](const std::string& text) { CameraMotionBlurBench::Log(text); };
    PsoWarmup::Sink = FirstRaceDrawWarmup::Sink = log;
    TextureAnisoTierCap::WalkSink = std::bind_front(&GraphicsBenchLoadTime::OnAnisoWalk, this);

    using Self = GraphicsBenchLoadTime;
    using Parts = AdditiveSceneLoaderController;
    subscriptions.Add(Parts::OnAddressedPrefabSceneLoaded, Bind<&Self::OnTrackPrefab>(this));
    subscriptions.Add(Parts::OnLatePrefabSceneLoaded, Bind<&Self::OnLateTrackPrefab>(this));
    subscriptions.Add(AddressedInstantiateHelper::PhaseSink, Bind<&Self::OnPrefabPhase>(this));
    subscriptions.Add(Scenes::OnLoaded, Bind<&Self::OnSceneLoaded>(this));
    subscriptions.Add(RaceHub::OnRaceIntroStarted, Bind<&Self::OnIntro>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&Self::OnControl>(this));
    subscriptions.Add(CommonHub::ReadyListenerSink, Bind<&Self::OnReadyListener>(this));

    for (int i = std::max(0, LoadTimeline::Count - LoadTimeline::Capacity); i < LoadTimeline::Count; ++i) {
        const auto slot = static_cast<size_t>(i % LoadTimeline::Capacity);
        Consume({LoadTimeline::Stages[slot], LoadTimeline::Times[slot]});
    }
}

void GraphicsBenchLoadTime::OnDestroy() {
    subscriptions.Clear();
    LoadTimeline::Sink = nullptr;
    PsoWarmup::Sink = FirstRaceDrawWarmup::Sink = nullptr;
    TextureAnisoTierCap::WalkSink = nullptr;
}

// --- the stages of a load ---

void GraphicsBenchLoadTime::OnMark(Stage stage) {
    const float time = LoadTimeline::Times[static_cast<size_t>((LoadTimeline::Count - 1) % LoadTimeline::Capacity)];
    lastHeard = {time, std::chrono::steady_clock::now()};
    if (!load.firstHeard) load.firstHeard = lastHeard;
    Consume({stage, time});

    if (const bool isRace = load.kind == "race"; isRace ? loadInv : loadInvMenu) {
        if (isRace && stage == Stage::UnloadUnused) inventories.TakeRaceBase();
        if (stage == Stage::Ready && !isRace) menuInvAt = Time::Frame() + kSettleFrames;
        if (stage == Stage::Ready && isRace && inventories.HasRaceBase()) invAt = Time::Frame() + kSettleFrames;
    }
    constexpr Stage kOfMemory[] = {Stage::Unloaded, Stage::UnloadUnused, Stage::CloseStart, Stage::CloseUnused, Stage::Ready};
    if (std::ranges::count(kOfMemory, stage)) memPending.push_back(stage);
}

void GraphicsBenchLoadTime::Consume(Mark mark) {
    if (mark.stage == Stage::Begin) OnBegin(mark.time);
    if (mark.stage == Stage::Garage) GarageAfterLast = true;
    if (!open) return OnLateMark(mark);
    if (mark.stage == Stage::Garage && load.garageAt < 0) load.garageAt = mark.time;
    load.marks.push_back(mark);
    last = mark.stage;
    if (mark.stage != Stage::ReadyCallbacks) return;
    if (load.kind != "boot" || GlobalConstantsHolder_SO::IsMainMenuScene(LoadTimeline::Target)) Close("ready");
}

void GraphicsBenchLoadTime::OnBegin(float time) {
    const std::string& target = LoadTimeline::Target;
    if (open && load.kind == "boot") {
        load.to = Word(target);
        return;
    }
    if (open) Close("superseded");

    const int cycle = load.cycle + 1;
    const std::string arm = NextArm();
    if (!loadArms.empty()) ApplyLoadPolicy(arm, Format("cycle{0}", cycle));
    ++loadIndex;
    Load next{.cycle = cycle, .from = Word(load.to), .to = Word(target), .arm = Word(arm), .begin = time};
    next.kind = GlobalConstantsHolder_SO::IsRaceScene(target)       ? "race"
                : GlobalConstantsHolder_SO::IsMainMenuScene(target) ? "menu"
                                                                    : "other";
    load = std::move(next);
    open = true;
    memory = MemoryInUse::Now();
    GarageAfterLast = false;
    window.ForgetRace();
    trackRoots.clear();
}

void GraphicsBenchLoadTime::OnLateMark(Mark mark) {
    if (lateLines >= MaxLateLines) return;
    ++lateLines;
    BenchLog("LOADTIME late cycle={0} kind={1} stage={2} sinceReadyMs={3}", load.cycle, load.kind, LoadStages::NameOf(mark.stage),
             MsText(mark.time - lastReadyTime));
}

void GraphicsBenchLoadTime::Close(const char* end) {
    open = false;
    const float ready = load.marks.back().time;
    const std::string garage = load.garageAt < 0 ? "-1" : MsText(load.garageAt - load.begin);
    const std::string head = Format("LOADTIME cycle={0} kind={1} from={2} to={3} cold={4} end={5}", load.cycle, load.kind,
                                    load.from, load.to, LoadTimeline::Cold ? 1 : 0, end);
    const std::string stages =
        Format("totalMs={0} garageMs={1} t0={2:0.000} n={3} missing={4} dup={5}", MsText(ready - load.begin), garage, load.begin,
               load.marks.Count(), MissingText(), DuplicateText());
    const std::string frames =
        Format("peakMB={0} peakAt={1} maxFrameMs={2} maxFrameAt={3} frames100={4}", load.peakMB, LoadStages::NameOf(peakAt),
               MsText(load.maxFrame), LoadStages::NameOf(maxFrameAt), load.hitches);
    BenchLog("{0} {1} {2} {3} arm={4} upl={5}/{6} q={7} stages={8}", head, stages, SpanText(), frames, load.arm, load.maxSlice,
             load.maxBuffer, AsOneWord(Quality::Current().name), StageText());
    if (load.hitches > 0)
        BenchLog("LOADHITCH cycle={0} kind={1} arm={2} n={3} frames={4}", load.cycle, load.kind, load.arm, load.hitches,
                 load.hitchText);
    LogReadyListeners();

    lastReadyTime = ready;
    if (load.kind == "race" && end == std::string_view("ready")) {
        window.Open(ready);
        ControlWindowDone = false;
        raceCycle = load.cycle;
        raceArm = load.arm;
        stateAt = Time::Frame() + kSettleFrames;
    }
    lateLines = 0;
    LastKind = load.kind;
    ++Completed;
}

// By the wall's clock and by the game's: the two differ when the game's clocks are driven by hand.
std::string GraphicsBenchLoadTime::SpanText() const {
    if (!load.firstHeard) return "wallMs=-1 rtMs=-1";
    const std::chrono::duration<double, std::milli> wall = lastHeard->clock - load.firstHeard->clock;
    return Format("wallMs={0:0} rtMs={1}", wall.count(), MsText(lastHeard->time - load.firstHeard->time));
}

std::string GraphicsBenchLoadTime::StageText() const {
    List<std::string> texts;
    float before = load.begin;
    for (const auto& [stage, time] : load.marks)
        texts.push_back(Format("{0}:{1}", LoadStages::NameOf(stage), MsText(time - std::exchange(before, time))));
    return Join(texts, ",");
}

std::string GraphicsBenchLoadTime::MissingText() const {
    List<std::string> names;
    for (const Stage stage : LoadStages::ExpectedOf(load.kind))
        if (!std::ranges::count(load.marks, stage, &Mark::stage)) names.push_back(LoadStages::NameOf(stage));
    return names.empty() ? "-" : Join(names, ",");
}

std::string GraphicsBenchLoadTime::DuplicateText() const {
    List<std::string> names;
    for (const Stage stage : EnumValues<Stage>())
        if (const auto count = std::ranges::count(load.marks, stage, &Mark::stage); count > 1)
            names.push_back(Format("{0}x{1}", LoadStages::NameOf(stage), count));
    return names.empty() ? "-" : Join(names, ",");
}

void GraphicsBenchLoadTime::OnReadyListener(const std::string& name, float ms) {
    if (open && load.kind == "race") load.readyListeners.emplace_back(name, ms);
}

void GraphicsBenchLoadTime::LogReadyListeners() {
    auto& listeners = load.readyListeners;
    if (listeners.empty()) return;
    std::ranges::stable_sort(listeners, std::greater(), &std::pair<std::string, float>::second);
    float total = 0;
    std::string slowest;
    for (const auto& [name, ms] : listeners) {
        total += ms;
        if (ms >= 1) slowest += Format(" {0}:{1:0.0}", name, ms);
    }
    BenchLog("READYCB cycle={0} arm={1} n={2} totalMs={3:0.0}{4}", load.cycle, load.arm, listeners.Count(), total, slowest);
}

// --- frames ---

void GraphicsBenchLoadTime::Update() {
    LogMemoryOfStages();
    if (IsDue(invAt)) inventories.LogRace(load.cycle, load.arm);
    if (IsDue(menuInvAt)) inventories.LogMenu(load.cycle, load.kind);
    if (IsDue(stateAt)) TrackState("ready");
    if (window.IsOpen()) MeasureControl();
    for (auto& [address, phase] : prefabPhases) phase.maxDt = std::max(phase.maxDt, Time::UnscaledDelta());
    if (open) MeasureFrame();
}

std::string GraphicsBenchLoadTime::CounterMB(std::string_view name) {
    const std::optional<int64_t> bytes = Counter::Read(name);
    return bytes ? ToText(static_cast<double>(*bytes) / (1 << 20), "0.0") : "na";
}

void GraphicsBenchLoadTime::LogMemoryOfStages() {
    if (memPending.empty()) return;
    const std::string figures =
        Format("usedMB={0} texMB={1} meshMB={2} objects={3}", CounterMB("Total Used Memory"), CounterMB("Texture Memory"),
               CounterMB("Mesh Memory"), Counter::Read("Object Count").value_or(-1));
    for (const Stage stage : std::exchange(memPending, {}))
        BenchLog("LOADMEM cycle={0} kind={1} arm={2} stage={3} {4}", load.cycle, load.kind, load.arm, LoadStages::NameOf(stage),
                 figures);
}

void GraphicsBenchLoadTime::MeasureFrame() {
    FrameTimings::Capture();  // so that those of the first frames after the load are there, too
    load.maxSlice = std::max(load.maxSlice, LoadPolicy::LoadUploadSliceMs);
    load.maxBuffer = std::max(load.maxBuffer, LoadPolicy::LoadUploadBufferMB);

    const float seconds = Time::UnscaledDelta();
    const MemoryInUse before = std::exchange(memory, MemoryInUse::Now());
    if (seconds > kHitchSeconds && ++load.hitches <= kHitchTexts)
        load.hitchText += Format(" {0}:{1}/gc0/used{2}/heap{3}", LoadStages::NameOf(last), MsText(seconds),
                                 (memory.used - before.used) / (1 << 20), (memory.heap - before.heap) / (1 << 20));
    if (seconds > load.maxFrame) {
        load.maxFrame = seconds;
        maxFrameAt = last;
    }

    if (Time::Real() < nextSample) return;
    nextSample = Time::Real() + 1;
    const int footprint = GraphicsBenchMemory::FootprintMB();
    if (footprint <= load.peakMB) return;
    load.peakMB = footprint;
    peakAt = last;
}

void GraphicsBenchLoadTime::OnAnisoWalk(std::string_view reason, float ms, int renderers, int slots, int materials,
                                        int textures) const {
    const char* at = open ? LoadStages::NameOf(last) : !window.IsOpen() ? "-" : window.HasControl() ? "control" : "intro";
    BenchLog("ANISOWALK reason={0} ms={1:0.0} renderers={2} slots={3} materials={4} textures={5} cycle={6} kind={7} at={8} f={9}",
             reason, ms, renderers, slots, materials, textures, load.cycle, load.kind, at, Time::Frame());
}
