/*
 * Runs one flight from Begin to Stop. Run takes off, flies the segments and finishes, while
 * LateUpdate moves the camera every frame on its own; the two meet in travelled, heldPose and the
 * static settings of the benchmark. What TakeOff changes is kept first and goes back in Restore,
 * which every way out passes through: the end of the run, an exception, a Stop from outside or the
 * destruction of the object.
 */
#include "bench/flight/bench_flight.h"

#include "bench/knobs/pipeline.h"
#include "bench/tiers/settings_snapshot.h"
#include "engine/camera/camera_brain.h"
#include "engine/platform/counter.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/services/device.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/game_settings_manager_global.h"

using Blur = CameraMotionBlurRuntime;

DESCRIBE(BenchFlight) { Order(32050); }  // when the race has moved its camera

// --- the benchmark's public face ---

void CameraMotionBlurBench::Begin(const Config& config, std::function<void(const std::string&)> setTier,
                                  std::function<void(bool)> setTraffic, std::function<void(Transform*)> setTrafficAnchor,
                                  std::function<void()> onDone) {
    // A second Begin during a flight is dropped whole, its onDone included.
    if (Running()) return;
    const Ref<SceneObject> object = SceneObject::Make("CameraMotionBlurBench");
    Scenes::KeepAcrossScenes(*object);
    BenchFlight::Instance = object->Add<BenchFlight>();
    BenchFlight::Instance->config = config;
    if (!setTier) setTier = [benchRate = config.FpsBench0](const std::string& tier) { ApplyTier(tier, benchRate); };
    BenchFlight::Instance->callbacks = {setTier, setTraffic, setTrafficAnchor, onDone};
}
void CameraMotionBlurBench::Stop() {
    // Instance is emptied before End destroys the object, so OnDestroy no longer finds itself
    // there and does not call Stop again.
    if (const Ref<BenchFlight> flight = std::exchange(BenchFlight::Instance, nullptr)) flight->End();
}
bool CameraMotionBlurBench::Running() { return static_cast<bool>(BenchFlight::Instance); }
float CameraMotionBlurBench::CurrentDistance() { return Running() ? BenchFlight::Instance->Travelled() : -1; }

// --- from the first frame to the last ---

Routine BenchFlight::Run() {
    try {
        if (TakeOff()) co_await FlySegments();
    } catch (const std::exception& error) {
        BenchLog("abort {0}", error.what());
    }
    // Reached after a full flight, a failed takeoff and an exception alike, so onDone is called in
    // each case. A Stop from outside ends this routine instead, and then onDone is not called.
    Finish();
}

bool BenchFlight::TakeOff() {
    camera = Camera::Main();
    const WaypointPath found = camera ? BuildLanePath(camera->transform->Position(), Bench::LaneIndex) : WaypointPath();
    if (camera) Bench::Log(found.message);
    if (!found.IsLongEnough()) {
        BenchLog("abort no camera or lane path");
        return false;
    }
    path = found.path;
    if ((brain = camera->Get<CameraBrain>())) brain->SetEnabled(false);
    // AddFrame takes an unreadable counter as 0; this line lets a reader of the log tell that from
    // a true zero.
    const auto valid = [](std::string_view counter) { return Counter::Read(counter).has_value(); };
    BenchLog("recorders draws={0} verts={1} setpass={2} rt={3} mem={4} copyDepth={5} prepass={6} dnPrepass={7}",
             valid("Draw Calls Count"), valid("Vertices Count"), valid("SetPass Calls Count"), valid("Render Textures Bytes"),
             valid("Total Used Memory"), valid("CopyDepth"), valid("Draw Depth Only"), valid("DrawDepthNormalPrepass"));

    PlayersSettings::Keep();
    // Must come before the changes below. It is also the mark by which Restore knows that there
    // are player's settings to give back.
    saved = {Blur::Enabled, Blur::Level};
    Window::SetWaitsForScreen(false);  // the frame rate is the file's
    SetTraffic(false);
    startTemperature = Readings::ReadBatteryTemperature();
    Blur::BackbufferProbe = true;

    const auto [width, height] = BenchPipeline::ScreenSize();
    Bench::Log(Format("start tag={0} segments={1} speed={2:0.0} path={3}pts/", config.Tag, config.Segments.size(), Bench::Speed,
                      path.Points().size()) +
               Format("{0:0.0}m lapSec={1:0.0} temp={2:0.0} freq={3} ", path.Length(), path.Length() / Bench::Speed,
                      startTemperature, Readings::ReadBigCoreFreq()) +
               Format("native={0} screen={1}x{2} ", GameSettingsManager_Global::NativeScreenWidth(), width, height) +
               Format("{0} thermal={1} ", Bench::PlatformText(), Bench::ThermalState()) +
               Format("version={0} saved={1}", Device::Get().ApplicationVersion(), BenchSettingsSnapshot::Capture().ToText()));
    StartRoutine(LogVista());
    return true;
}

void BenchFlight::Finish() {
    Restore();
    BenchLog("DONE");
    // Copied out, because Stop gives up this object and its callbacks. It is called last, when
    // Instance is empty, so a callback may begin the next flight.
    const std::function<void()> onDone = callbacks.onDone;
    Bench::Stop();
    if (onDone) onDone();
}

void BenchFlight::End() {
    StopAllRoutines();  // they take back what they have changed
    Restore();
    Bench::LastStatus = "idle";
    Destroy(object);
}

void BenchFlight::OnDestroy() {
    if (Instance == this) Bench::Stop();  // the game ends
}

void BenchFlight::Restore() {
    // Finish comes here first and then again by way of Stop and End; the second call does nothing.
    // The flag also keeps LateUpdate from moving the camera or setting the frame rate afterwards.
    if (std::exchange(restored, true)) return;
    Bench::CurrentArm.clear();
    Blur::ProbeSuppressed = Blur::BackbufferProbe = false;
    Blur::ClearOverrides();
    // The arms lie within a segment's state, so they are taken back first.
    arms.RestoreArms();
    states.RestoreState();
    states.RestoreRenderScales();
    DropTrafficAnchor();
    heldPose.reset();
    GameSettingsManager_Global::SurfaceOverride = {0, 0};
    if (brain) brain->SetEnabled(true);
    if (!saved) return;  // it gave up before it had changed anything
    Blur::Level = saved->blurLevel;
    Blur::Enabled = saved->blurEnabled;
    PlayersSettings::GiveBack();
    Window::SetWaitsForScreen(true);
    const auto [width, height] = BenchPipeline::ScreenSize();
    BenchLog("restore settings={0} screen={1}x{2}", BenchSettingsSnapshot::Capture().ToText(), width, height);
    SetTraffic(true);
}

// --- the camera ---

void BenchFlight::HoldCamera(bool hold) {
    if (!camera) return;
    heldPose.reset();
    // Held where it is now. LateUpdate then returns before it adds to travelled, so after release
    // the flight goes on from the same place on the path.
    if (hold) heldPose = {camera->transform->Position(), camera->transform->Rotation()};
}

void BenchFlight::LateUpdate() {
    constexpr int kCoolingRate = 20;
    if (restored) return;
    // Set anew every frame, so the start and end of a cooldown take effect without further calls.
    Time::SetTargetFrameRate(Bench::CoolingDown() ? kCoolingRate : Bench::TargetFrameRate);
    if (!camera) return;
    if (heldPose) return camera->transform->SetPose(heldPose->position, heldPose->rotation);
    // Real time, so a slowed or paused game does not change the speed. At 30 m/s a frame of 20 ms
    // adds 0.6 m.
    travelled = path.Wrap(travelled + Bench::Speed * Time::UnscaledDelta());
    PlaceCamera();
    UpdateTrafficAnchor();
}

Vector3 BenchFlight::Ahead() const {
    constexpr float kTangentLookahead = 25;  // m
    // On a path of 1000 m, from 975 m on the view is towards the last point instead of a sample
    // beyond the end. Close to the end the result therefore shrinks towards zero, and callers
    // compare it with kLeastAhead before they take a direction from it.
    const bool isNearEnd = travelled + kTangentLookahead >= path.Length();
    const Vector3 to = isNearEnd ? path.Points().back() : path.SamplePath(travelled + kTangentLookahead);
    return (to - path.SamplePath(travelled)).Flat();
}

void BenchFlight::PlaceCamera() {
    const Vector3 ahead = Ahead(), direction = ahead.LengthSquared() < kLeastAhead ? camera->transform->Forward() : ahead;
    camera->transform->SetPose(path.SamplePath(travelled) + Vector3::Up() * Bench::HeightAboveLane,
                               Quaternion::LookRotation(direction.Normalized()) * Quaternion::Euler(Bench::PitchDown, 0, 0));
}
