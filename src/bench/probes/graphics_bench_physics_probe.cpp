#include "bench/probes/graphics_bench_physics_probe.h"

#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "bench/ranked.h"
#include "engine/app/loop.h"
#include "engine/physics/rigid_body.h"

namespace {

constexpr float StallSeconds = 1;
constexpr float RecoverFactor = 1.5f;  // times the usual frame: it is over

[[clang::no_destroy]] Ref<GraphicsBenchPhysicsProbe> physicsProbe;

// Looks at its watch round the parts of each physics step.
class StepWatch {
public:
    // From the first probe on.
    static void Join() {
        [[maybe_unused]] static const Loop::Part parts[] = {
            {Phase::BeforeStep, [] { Begin(); }, INT_MIN},
            {Phase::BeforeStep, [] { times.phys += Lap(); }, INT_MAX},
            {Phase::Solver, [] { times.fixScr += Lap(); }, INT_MIN},
            {Phase::Solver, [] { EndStep(); }, INT_MAX},
        };
    }
    static int TakeSteps() { return std::exchange(steps, 0); }
    // Those of the frame before: the present one may not be over.
    static StepTimes TakeTimes() { return std::exchange(last, std::exchange(times, {})); }

private:
    using Clock = std::chrono::steady_clock;
    static void Begin() { began = Clock::now(); }
    static double Lap() {
        const Clock::time_point now = Clock::now();
        return std::chrono::duration<double, std::milli>(now - std::exchange(began, now)).count();
    }
    static void EndStep() {
        const double solver = Lap();
        times.sim += solver;
        times.phys += solver;
        ++steps;
    }

    static inline Clock::time_point began;
    static inline StepTimes times, last;
    static inline int steps = 0;
};

void BeginPhysics(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    if (config.Phys) GraphicsBenchPhysicsProbe::Install(config, drive);
}
void EndPhysics(const std::string&) { GraphicsBenchPhysicsProbe::LogSummary(); }
const GameplayProbe physicsOfDrive(GameplayProbe::Physics, {.begin = BeginPhysics, .end = EndPhysics});

}  // namespace

void GraphicsBenchPhysicsProbe::Install(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    if (physicsProbe) return;
    StepWatch::Join();
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchPhysicsProbe");
    Scenes::KeepAcrossScenes(*object);
    physicsProbe = object->Add<GraphicsBenchPhysicsProbe>();
    physicsProbe->drive = drive;
    physicsProbe->hitchMs = config.PhysHitchMs;
    physicsProbe->hitchEvery = config.PhysHitchEvery;
    physicsProbe->zones = config.PhysZones;
    physicsProbe->nextHitch = Time::Real() + config.PhysHitchEvery;
}

void GraphicsBenchPhysicsProbe::Start() {
    BenchLog(
        "PHYS armed phys=1 sim=1 fixScr=1 interp=0 physUpd=0 veh=0 solver=0 ccd=0 bpMarkers= zones={0} hitch={1:0}/{2:0}s "
        "fixedDt={3:0.0000} maxDt={4:0.0000} solver=na/na projectBp=na",
        zones, hitchMs, hitchEvery, Time::PhysicsDelta(), Time::LongestDelta());
}

void GraphicsBenchPhysicsProbe::Update() {
    const std::string& arm = CameraMotionBlurBench::CurrentArm;
    if (const std::string key = arm.empty() ? "base#0" : arm; key != blockKey) {
        Flush();
        blockKey = key;
        prevDist = -1;
        hitchFrame = -1;  // its end would be told of the wrong arm
    }
    const int steps = StepWatch::TakeSteps();
    const StepTimes times = StepWatch::TakeTimes();
    const float real = Time::UnscaledDelta(), game = Time::Delta(), gained = DistanceGained();
    if (real <= StallSeconds) {
        block.DistAll += gained;
        block.RealAll += real;
        block.GameAll += game;
    }
    ++framesSeen;
    if (hitchFrame >= 0) {
        const int since = Time::Frame() - hitchFrame;
        after[since] = {steps, real * 1000, game * 1000, times.phys + times.fixScr};
        if (since == HitchFrames + 1) EndHitch();
    } else if (framesSeen > 2) {
        if (real > StallSeconds) ++block.Stalls;
        else CountFrame(steps, times, gained);
    }
    const bool settled = !blockKey.starts_with("settle") && block.Frames > 30;
    if (hitchMs > 0 && hitchFrame < 0 && settled && Time::Real() >= nextHitch) HoldUp();
}

float GraphicsBenchPhysicsProbe::DistanceGained() {
    if (!drive) return 0;
    const float before = std::exchange(prevDist, drive->Distance), length = drive->PathLength();
    if (before < 0 || drive->Distance < 0) return 0;
    const float gained = Repeat(drive->Distance - before, length > 0 ? length : 1e9f);
    return gained < 200 ? gained : 0;  // it was put somewhere else
}

void GraphicsBenchPhysicsProbe::CountFrame(int steps, const StepTimes& times, float gained) {
    if (block.MaxDt < 0) block.MaxDt = Time::LongestDelta();
    ++block.Frames;
    block.Steps += steps;
    ++block.StepHist[std::min(steps, 5)];
    block.Real += Time::UnscaledDelta();
    block.Game += Time::Delta();
    block.Dist += gained;
    block.Dt.push_back(Time::UnscaledDelta() * 1000);
    block.Ms.sim += times.sim;
    block.Ms.phys += times.phys;
    block.Ms.fixScr += times.fixScr;
    for (const Ref<RigidBody>& body : Scenes::FindAll<RigidBody>())
        if (!body->IsSleeping()) ++(body->IsKinematic() ? block.Kin : block.Dyn);
}

// --- frames that are held up ---

void GraphicsBenchPhysicsProbe::HoldUp() {
    nextHitch = Time::Real() + hitchEvery;
    hitchFrame = Time::Frame();
    GraphicsBenchHitchProbe::MarkProbe("physHitch");
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double, std::milli>(hitchMs);
    while (std::chrono::steady_clock::now() < end) {
    }
}

void GraphicsBenchPhysicsProbe::EndHitch() {
    hitchFrame = -1;
    const float usual = Percentile(block.Dt, 0.5);
    int recoverFrames = 0, extraSteps = 0;
    while (recoverFrames < HitchFrames && after[recoverFrames + 2].real > usual * RecoverFactor) ++recoverFrames;
    double lostMs = 0;
    for (int i = 1; i < static_cast<int>(after.size()); ++i) {
        lostMs += after[i].real - after[i].game;
        if (i > 1) extraSteps += std::max(after[i].steps - 1, 0);
    }
    ++block.Hitches;
    block.HitchDt += after[1].real;
    block.GameDtSum += after[1].game;
    block.CatchSteps += after[1].steps;
    block.CatchFrameMs += after[2].real;
    block.CatchPhysMs += after[2].phys;
    block.LostMs += lostMs;
    block.RecoverFrames += recoverFrames;

    const std::string held =
        Format("PHYSHITCH arm={0} spinMs={1:0} hitchDt={2:0.0} gameDt={3:0.0}", blockKey, hitchMs, after[1].real, after[1].game);
    const std::string caught =
        Format("catchSteps={0} nextSteps={1}/{2}/{3} extraSteps={4} catchFrameMs={5:0.00} catchPhysMs={6:0.00}", after[1].steps,
               after[2].steps, after[3].steps, after[4].steps, extraSteps, after[2].real, after[2].phys);
    BenchLog("{0} {1} medMs={2:0.00} recoverFrames={3} lostMs={4:0.0} maxDt={5:0.0000} d={6}", held, caught, usual, recoverFrames,
             lostMs, Time::LongestDelta(), drive ? ToText(drive->Distance, "0") : "-");
}

// --- blocks ---

void GraphicsBenchPhysicsProbe::Flush() {
    if (!blockKey.empty() && block.Frames > 0) {
        BenchLog("PHYS arm={0} {1}", blockKey, block.ToText());
        const std::string arm = blockKey.substr(0, blockKey.find('#'));
        auto pool = std::ranges::find(pooled, arm, &std::pair<std::string, Acc>::first);
        if (pool == pooled.end()) pool = pooled.insert(pool, {arm, {}});
        pool->second.Add(block);
    }
    block = {};
}

void GraphicsBenchPhysicsProbe::LogSummary() {
    if (!physicsProbe) return;
    physicsProbe->Flush();
    for (const auto& [arm, all] : physicsProbe->pooled) BenchLog("PHYSARM arm={0} blocks={1} {2}", arm, all.Blocks, all.ToText());
    DestroyNow(physicsProbe->object);
}

void GraphicsBenchPhysicsProbe::Acc::Add(const Acc& other) {
    ++Blocks;
    if (MaxDt < 0) MaxDt = other.MaxDt;
    for (int Acc::*count : {&Acc::Frames, &Acc::Hitches, &Acc::Steps, &Acc::Stalls}) this->*count += other.*count;
    for (double Acc::*sum :
         {&Acc::Real, &Acc::Game, &Acc::Dist, &Acc::RealAll, &Acc::GameAll, &Acc::DistAll, &Acc::Dyn, &Acc::Kin, &Acc::HitchDt,
          &Acc::GameDtSum, &Acc::CatchSteps, &Acc::CatchFrameMs, &Acc::CatchPhysMs, &Acc::LostMs, &Acc::RecoverFrames})
        this->*sum += other.*sum;
    for (double StepTimes::*ms : {&StepTimes::sim, &StepTimes::phys, &StepTimes::fixScr}) Ms.*ms += other.Ms.*ms;
    for (size_t i = 0; i < StepHist.size(); ++i) StepHist[i] += other.StepHist[i];
    Dt.insert(Dt.end(), other.Dt.begin(), other.Dt.end());
}

float GraphicsBenchPhysicsProbe::Percentile(const List<float>& values, double share) {
    return Ranked(values).At(static_cast<int>(RoundHalfEven((values.Count() - 1) * share)));
}

std::string GraphicsBenchPhysicsProbe::Acc::ToText() const {
    const auto per = [](double sum, double of) { return of == 0 ? 0 : sum / of; };
    std::string text = Format("maxDt={0:0.0000} frames={1} stalls={2} secs={3:0.0} stepsPS={4:0.0}", MaxDt, Frames, Stalls, Real,
                              Steps / std::max(Real, 0.001));
    text += Format(
        " physMsPS={0:0.00} simMsPS={1:0.00} fixScrMsPS={2:0.00} interpMsPS=0.00 physUpdMsPS=0.00 vehMsPS=0.00 solverMsPS=0.00 "
        "ccdMsPS=0.00 bpMsPS=0.00 bp=none",
        per(Ms.phys, Real), per(Ms.sim, Real), per(Ms.fixScr, Real));
    text += Format(" physPerStep={0:0.000} fixScrPerStep={1:0.000} steps={2}/{3}/{4}/{5}/{6}/{7}", per(Ms.phys, Steps),
                   per(Ms.fixScr, Steps), StepHist[0], StepHist[1], StepHist[2], StepHist[3], StepHist[4], StepHist[5]);
    text += Format(" dtP50={0:0.00} dtP99={1:0.00} gameOverReal={2:0.0000} kmhReal={3:0.00} kmhGame={4:0.00}",
                   Percentile(Dt, 0.5), Percentile(Dt, 0.99), per(Game, Real), per(Dist, Real) * 3.6, per(Dist, Game) * 3.6);
    text += Format(" kmhRealAll={0:0.00} gameOverRealAll={1:0.0000} statics=0 kin={2:0} dyn={3:0} overlaps=0",
                   per(DistAll, RealAll) * 3.6, per(GameAll, RealAll), per(Kin, Frames), per(Dyn, Frames));
    if (Hitches > 0) {
        const auto mean = [&](double sum) { return sum / Hitches; };
        text += Format(
            " hitches={0} hitchDt={1:0.0} gameDt={2:0.0} catchSteps={3:0.00} catchFrameMs={4:0.00} catchPhysMs={5:0.00} "
            "lostMs={6:0.0} recoverFrames={7:0.00}",
            Hitches, mean(HitchDt), mean(GameDtSum), mean(CatchSteps), mean(CatchFrameMs), mean(CatchPhysMs), mean(LostMs),
            mean(RecoverFrames));
    }
    return text;
}
