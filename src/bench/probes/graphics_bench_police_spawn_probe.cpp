// Calls the hard shoulder's police at a given second, and tells how long the frames took in which they came.
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/ranked.h"
#include "engine/app/program.h"
#include "engine/storage/files.h"
#include "race/police/emergency_lane_police_controller.h"

class GraphicsBenchPoliceSpawnProbe : public Component {
public:
    static void Install(float seconds);
    static void LogSummary();

    void Update();

private:
    static constexpr int Before = 60, After = 150;  // frames
    static constexpr double ProfLead = 0.3;         // s
    struct Sample {
        float dt = 0;  // ms
        int spawned = 0, placed = 0;
    };

    void Wait(double elapsed, float dt);
    void StartProfile(double elapsed);
    void StopProfile();
    void Trigger(double elapsed);
    void Fail(const std::string& why);
    void Report() const;

    [[clang::no_destroy]] static inline Ref<GraphicsBenchPoliceSpawnProbe> instance;

    float at = 0;  // s
    double t0 = Time::Now();
    int frame = -1;  // since the call
    std::array<float, Before> before{};
    int beforeCount = 0;
    List<Sample> samples;
    Ref<EmergencyLanePoliceController> controller;
    std::string status = "wait", profFile;
    bool profiling = false;
};

namespace {
void BeginPolice(const BenchConfig& config, GraphicsBenchAutoDrive*) {
    if (config.Elp > 0) GraphicsBenchPoliceSpawnProbe::Install(config.Elp);
}
void EndPolice(const std::string&) { GraphicsBenchPoliceSpawnProbe::LogSummary(); }
const GameplayProbe policeOfDrive(GameplayProbe::Police, {.begin = BeginPolice, .end = EndPolice});
}  // namespace

void GraphicsBenchPoliceSpawnProbe::Install(float seconds) {
    if (instance) return;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchPoliceSpawnProbe");
    Scenes::KeepAcrossScenes(*object);
    instance = object->Add<GraphicsBenchPoliceSpawnProbe>();
    instance->at = seconds;
    BenchLog(Culture::Device(), "ELP armed at={0:0.0}", seconds);
}

void GraphicsBenchPoliceSpawnProbe::LogSummary() {
    if (!instance) return;
    if (instance->status != "done") BenchLog("ELP end status={0}", instance->status);
    instance->StopProfile();
    DestroyNow(instance->object);
}

void GraphicsBenchPoliceSpawnProbe::Update() {
    if (status == "done" || status.starts_with("fail")) return;
    const float dt = Time::UnscaledDelta() * 1000;
    if (frame < 0) return Wait(Time::Now() - t0, dt);
    if (++frame == 1) return;
    samples.push_back({dt, controller ? controller->SpawnedPoliceCount() : -1, controller ? controller->PlacedPoliceCount() : 0});
    if (samples.Count() < After) return;
    StopProfile();
    Report();
    status = "done";
}

void GraphicsBenchPoliceSpawnProbe::Wait(double elapsed, float dt) {
    before[beforeCount++ % Before] = dt;
    if (kDebugBuild && !profiling && elapsed >= at - ProfLead) StartProfile(elapsed);
    if (elapsed >= at) Trigger(elapsed);
}

// Nothing here writes profiles; the lines tell so.
void GraphicsBenchPoliceSpawnProbe::StartProfile(double elapsed) {
    profiling = true;
    profFile = Files::PersistentFolder() + "/elp.raw";
    BenchLog(Culture::Device(), "ELP prof start frame={0} t={1:0.00} supported=False file={2}", Time::Frame(), elapsed, profFile);
}
void GraphicsBenchPoliceSpawnProbe::StopProfile() {
    if (std::exchange(profiling, false)) BenchLog("ELP prof stop frame={0} file={1}", Time::Frame(), profFile);
}

void GraphicsBenchPoliceSpawnProbe::Trigger(double elapsed) {
    controller = EmergencyLanePoliceController::Active();
    if (!controller || !controller->IsActiveAndEnabled()) return Fail("noController");
    if (controller->IsTriggered) return Fail("alreadyTriggered");
    BenchLog(Culture::Device(), "ELP trigger t={0:0.0} frame={1} heat={2:0.00} pre={3}/{4} prewarm={5}", elapsed, Time::Frame(),
             controller->Heat, controller->SpawnedPoliceCount(), controller->PlacedPoliceCount(),
             EmergencyLanePoliceController::PrewarmBehindLoading);
    controller->TriggerPolice();
    status = "running";
    frame = 0;
}

void GraphicsBenchPoliceSpawnProbe::Fail(const std::string& why) {
    status = "fail " + why;
    BenchLog("ELP end status={0}", status);
    StopProfile();
}

void GraphicsBenchPoliceSpawnProbe::Report() const {
    const Ranked usual(List<float>(before.begin(), before.begin() + std::min(beforeCount, Before)));
    const float median = usual.Median();
    const auto longest = std::ranges::max_element(samples, {}, &Sample::dt);
    const auto over = [&](float ms) { return std::ranges::count_if(samples, [&](const Sample& one) { return one.dt > ms; }); };
    const auto first = [&](int Sample::*count, int number) {
        const auto found = std::ranges::find_if(samples, [&](const Sample& one) { return one.*count >= number; });
        return found == samples.end() ? -1 : found - samples.begin();
    };
    float extra = 0;
    std::string all;
    for (const Sample& one : samples) {
        if (one.dt > 1.5f * median) extra += one.dt - median;
        all += (all.empty() ? "" : ",") + ToText(one.dt, "0.0");
    }
    BenchLog(
        Culture::Device(),
        "ELP end status=done baseMed={0:0.0} baseMax={1:0.0} max={2:0.0}@{3} over50={4} over33={5} extraMs={6:0} spawn={7}/{8} "
        "placed={9}/{10}",
        median, usual.Most(), longest->dt, longest - samples.begin(), over(50), over(33), extra, first(&Sample::spawned, 1),
        first(&Sample::spawned, 2), first(&Sample::placed, 1), first(&Sample::placed, 2));
    BenchLog("ELPF dt={0}", all);
}
