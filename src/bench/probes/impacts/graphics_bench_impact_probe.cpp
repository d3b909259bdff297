#include "bench/probes/impacts/graphics_bench_impact_probe.h"

#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/loading/graphics_bench_memory.h"
#include "engine/particles/particle_system.h"
#include "engine/platform/counter.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/text/utf8.h"
#include "presentation/impacts/car_impact_fx_sensor.h"
#include "presentation/impacts/props/prop_impact_profile.h"

namespace {

[[clang::no_destroy]] Ref<GraphicsBenchImpactProbe> impactProbe;

void BeginImpacts(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    if (config.Impact) GraphicsBenchImpactProbe::Install(config, drive);
}
void EndImpacts(const std::string&) { GraphicsBenchImpactProbe::LogSummary(); }
const GameplayProbe impactsOfDrive(GameplayProbe::Impacts, {.begin = BeginImpacts, .end = EndImpacts});

double Ms(int64_t nanoseconds) { return static_cast<double>(nanoseconds) / 1e6; }

std::string StatsText() {
    if (!ImpactFxSystem::Instance) return "system=null";
    const ImpactFxSystem::Stats stats = ImpactFxSystem::Instance->CurrentStats();
    return Format(
        "bursts={0} scrapes={1} emitted={2} external={3} prop={4} pops={5} rejI={6} rejD={7} rejF={8} rejB={9} rejAi={10}",
        stats.bursts, stats.scrapesStarted, stats.emitted, stats.externalBursts, stats.propBursts, stats.exhaustPops,
        stats.rejectIntensity, stats.rejectDistance, stats.rejectFrustum, stats.rejectBudget, stats.rejectAi);
}

// Bytes; what several use counts once.
struct EffectMemory {
    int64_t textures = 0, meshes = 0, materials = 0, systems = 0;
    std::set<const Object*> counted;

    bool IsNew(const Object* thing) { return thing && counted.insert(thing).second; }
    void Add(const ParticleSystem& system) {
        systems += static_cast<int64_t>(sizeof(system) + system.Particles().capacity() * sizeof(Particle));
        for (const Ref<Mesh>& mesh : system.meshes)
            if (IsNew(mesh.Get())) meshes += mesh->Bytes();
        for (const Ref<Material>& material : system.SharedMaterials()) {
            if (!IsNew(material.Get())) continue;
            materials += static_cast<int64_t>(sizeof(Material) + material->Values().All().size() * sizeof(PropertyValues::Value));
            for (const auto& [name, texture] : material->Textures())
                if (IsNew(texture.Get())) textures += texture->Bytes();
        }
    }
};

}  // namespace

void GraphicsBenchImpactProbe::Install(const BenchConfig& config, const Ref<GraphicsBenchAutoDrive>& drive) {
    if (impactProbe) return;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchImpactProbe");
    Scenes::KeepAcrossScenes(*object);
    impactProbe = object->Add<GraphicsBenchImpactProbe>();
    impactProbe->drive = drive;
    impactProbe->every = config.ImpactEvery;
    impactProbe->startAt = config.ImpactStart;
    ImpactFxSystem::BenchGc = ImpactFxSystem::BenchTiming = ImpactHaptics::TimePulses = true;
}

void GraphicsBenchImpactProbe::LogSummary() {
    if (!impactProbe) return;
    GraphicsBenchImpactProbe& probe = *impactProbe;
    probe.EndBlock();
    for (size_t i = 0; i < probe.firsts.size(); ++i)
        if (probe.firsts[i].state == First::Awaited) BenchLog("IFXFIRST kind={0} none", KindNames[i]);
    for (const auto& [arm, figures] : probe.arms) BenchLog("IFX arm={0} {1}", arm, figures.ToText());
    BenchLog("IFX end sets={0} {1}", probe.script.sets, StatsText());
    ImpactFxSystem::BenchTiming = ImpactHaptics::TimePulses = false;
    ImpactFxSystem::SetBenchDisabled(false);
    DestroyNow(probe.object);
}

void GraphicsBenchImpactProbe::Update() {
    ownTicks = ownHeapBytes = 0;
    if (Bind()) PlayScript();
}

void GraphicsBenchImpactProbe::LateUpdate() {
    if (!ImpactFxSystem::Instance || !car) return;
    if (script.sets == 0 && firsts[NaturalPop].state == First::Awaited &&
        ImpactFxSystem::Instance->CurrentStats().exhaustPops > 0)
        Record(NaturalPop, true);
    const ArmLabel label = ArmLabel::Parse(CameraMotionBlurBench::CurrentArm);
    const Readings now = Readings::Now(), gained = now - std::exchange(last, now);
    const float ms = Time::UnscaledDelta() * 1000;
    if (label.name != "settle") Accumulate(label, ms, gained);
    WatchFirsts(ms);
}

// --- the car and the effects ---

bool GraphicsBenchImpactProbe::Bind() {
    if (!ImpactFxSystem::Instance || !ImpactFxSystem::Player) return false;
    if (car == ImpactFxSystem::Player && sensor) return true;
    const ImpactFxSystem& system = *ImpactFxSystem::Instance;
    car = ImpactFxSystem::Player;
    body = car->Get<RigidBody>();
    const List<Ref<CarImpactFxSensor>> sensors = car->GetAllInChildren<CarImpactFxSensor>(true);
    const auto players = std::ranges::find_if(sensors, [](const auto& one) { return one->IsPlayer(); });
    sensor = players == sensors.end() ? nullptr : *players;
    cone = nullptr;
    for (const PropLook& look : system.Settings()->props)
        if (!cone && look.profile && ToLower(look.profile->name).find("cone") != std::string::npos) cone = look.profile;
    FindTraffic();
    last = Readings::Now();
    if (!std::exchange(settingsLogged, true)) {
        LogSettings();
        LogMemory();
    }
    return true;
}

GraphicsBenchImpactProbe::Readings GraphicsBenchImpactProbe::Readings::Now() {
    ImpactFxSystem& system = *ImpactFxSystem::Instance;
    const ImpactFxSystem::Stats stats = system.CurrentStats();
    return {ImpactFxSystem::BenchTicks,
            ImpactHaptics::PulseTicks,
            ImpactFxSystem::BenchGcBytes,
            stats.emitted,
            stats.bursts,
            system.Haptics() ? system.Haptics()->CurrentStats().calls : 0};
}

GraphicsBenchImpactProbe::Readings GraphicsBenchImpactProbe::Readings::operator-(const Readings& before) const {
    return {ticks - before.ticks,     pulseTicks - before.pulseTicks, heapBytes - before.heapBytes,
            emitted - before.emitted, bursts - before.bursts,         pulses - before.pulses};
}

void GraphicsBenchImpactProbe::LogSettings() const {
    ImpactFxSystem& system = *ImpactFxSystem::Instance;
    const TierBudget& budget = system.Budget();
    const std::string budgetText =
        Format("bursts{0}/scrapes{1}/emit{2}/debris{3:0.00}/smoke{4}/aiAi{5}/dist{6:0}", budget.maxBursts, budget.maxScrapes,
               budget.emitsPerFrame, budget.debrisMultiplier, int(budget.smoke), int(budget.aiAi), budget.maxDistance);
    const ImpactHaptics* const haptics = system.Haptics();
    const IHapticsBackend* const backend = haptics ? haptics->Backend() : nullptr;
    const std::string hapticsText = Format("{0}/setting{1}/backend{2}", int(haptics && haptics->Active()),
                                           int(haptics && haptics->SettingOn()), backend ? TypeName(typeid(*backend)) : "-");
    BenchLog("IFXSET tier={0} budget={1} sensor={2} pipes={3} cone={4} traffic={5} haptics={6} every={7:0.0} start={8:0.0}",
             system.Tier(), budgetText, int(bool(sensor)), sensor ? sensor->PipeCount() : 0, cone ? cone->name : "-",
             traffic.Count(), hapticsText, every, startAt);
}

void GraphicsBenchImpactProbe::LogMemory() const {
    EffectMemory memory;
    const List<Ref<ParticleSystem>> systems = ImpactFxSystem::Instance->GetAllInChildren<ParticleSystem>(true);
    for (const Ref<ParticleSystem>& system : systems) memory.Add(*system);
    const auto mb = [](int64_t bytes) { return static_cast<double>(bytes) / 1048576; };
    BenchLog("IFXMEM systems={0} texMB={1:0.000} meshMB={2:0.000} matMB={3:0.000} psMB={4:0.000} totalMB={5:0.000} footMB={6}",
             systems.Count(), mb(memory.textures), mb(memory.meshes), mb(memory.materials), mb(memory.systems),
             mb(memory.textures + memory.meshes + memory.materials + memory.systems), GraphicsBenchMemory::FootprintMB());
}

Vector3 GraphicsBenchImpactProbe::Velocity() const { return body ? body->Velocity() : Vector3(); }

// --- figures ---

ImpactFigures* GraphicsBenchImpactProbe::FiguresOf(const std::string& arm) {
    const auto found = std::ranges::find(arms, arm, &std::pair<std::string, ImpactFigures>::first);
    return found == arms.end() ? nullptr : &found->second;
}

void GraphicsBenchImpactProbe::Accumulate(const ArmLabel& label, float ms, const Readings& gained) {
    if (!block || block->label.name != label.name || block->label.block != label.block) {
        EndBlock();
        block = Block{.label = label};
        block->dt.reserve(BlockFrames);
        block->fx.reserve(BlockFrames);
    }
    if (!FiguresOf(label.name)) arms.push_back({label.name, {}});
    ImpactFigures& arm = *FiguresOf(label.name);

    int live = 0;
    for (size_t type = 0; type < arm.LiveMax.size(); ++type) {
        const int these = ImpactFxSystem::Instance->LiveParticles(static_cast<ImpactFxType>(type));
        arm.LiveMax[type] = std::max(arm.LiveMax[type], these);
        live += these;
    }
    const double effectMs = Ms(gained.ticks + ownTicks);
    const auto add = [&](auto& dt, auto& fx, int most) {
        if (dt.Count() >= most) return;
        dt.push_back(ms);
        fx.push_back(static_cast<float>(effectMs));
    };
    add(arm.Dt, arm.Fx, ImpactFigures::MaxFrames);
    arm.TotalLiveMax = std::max(arm.TotalLiveMax, live);
    arm.EmitFrameMax = std::max(arm.EmitFrameMax, gained.emitted);
    arm.Emitted += gained.emitted;
    arm.Bursts += gained.bursts;
    arm.Pulses += gained.pulses;
    arm.PulseMs += Ms(gained.pulseTicks);
    arm.GcBytes += static_cast<double>(gained.heapBytes + ownHeapBytes);
    arm.Over50 += ms > 50;
    arm.Over33 += ms > 33.4f;

    add(block->dt, block->fx, BlockFrames);
    block->fxMax = std::max(block->fxMax, effectMs);
    block->liveMax = std::max(block->liveMax, live);
    block->emitMax = std::max(block->emitMax, gained.emitted);
}

std::string GraphicsBenchImpactProbe::PlaceText() const {
    return Format("d={0:0} thermal={1}", drive ? drive->Distance : -1, CameraMotionBlurBench::ThermalState());
}

void GraphicsBenchImpactProbe::EndBlock() {
    const std::optional<Block> ended = std::exchange(block, {});
    if (!ended) return;
    const FrameSpread frames = FrameSpread::Of(ended->dt), effects = FrameSpread::Of(ended->fx);
    const std::string frameText = Format("dtMean={0:0.00} p50={1:0.00} p95={2:0.00} p99={3:0.00} max={4:0.0}", frames.mean,
                                         frames.p50, frames.p95, frames.p99, frames.max);
    BenchLog("IFXBLK arm={0} block={1} n={2} {3} fxMean={4:0.000} fxMax={5:0.00} liveMax={6} emitMax={7} {8}", ended->label.name,
             ended->label.block, ended->dt.Count(), frameText, effects.mean, ended->fxMax, ended->liveMax, ended->emitMax,
             PlaceText());
    ++FiguresOf(ended->label.name)->Blocks;
}

void GraphicsBenchImpactProbe::WatchFirsts(float ms) {
    for (size_t i = 0; i < firsts.size(); ++i) {
        First& first = firsts[i];
        if (first.state != First::Watched) continue;
        if (Time::Real() - first.at > FirstWindow + ms / 1000) {
            BenchLog("IFXFIRST kind={0} arm={1} maxDtMs={2:0.0} over50={3} window={4:0.0}s {5}", KindNames[i], first.arm,
                     first.maxMs, first.over50, FirstWindow, PlaceText());
            first.state = First::Told;
        } else {
            first.maxMs = std::max(first.maxMs, ms);
            first.over50 += ms > 50;
        }
    }
}
