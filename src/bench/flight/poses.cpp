// The camera stands still and looks into the sun: what the lens flare and the copy of the depth cost, and what they show.
#include "bench/flight/bench_flight.h"
#include "bench/flight/shots.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/pipeline.h"
#include "bench/undo.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/text/words.h"
#include "graphics/quality/camera_motion_blur_runtime.h"

namespace {

constexpr const char* PoseArmNames[] = {"A", "B", "C"};  // neither; the depth copy; the flare too

struct PoseArm {
    double Dt = 0;  // ms
    double Draws = 0, Verts = 0, SetPass = 0, CopyDepth = 0, Prepass = 0, DnPrepass = 0;
    int64_t RtBytes = 0, Memory = 0;  // bytes, at last
    int N = 0;                        // frames

    void SamplePoseArm() {
        const auto last = [](std::string_view counter) { return Counter::Read(counter).value_or(0); };
        const auto count = [](std::string_view marker) { return static_cast<double>(Readings::MarkerCount(marker)); };
        ++N;
        Dt += Time::UnscaledDelta() * 1000;
        Draws += static_cast<double>(last("Draw Calls Count"));
        Verts += static_cast<double>(last("Vertices Count"));
        SetPass += static_cast<double>(last("SetPass Calls Count"));
        CopyDepth += count("CopyDepth"), Prepass += count("Draw Depth Only"), DnPrepass += count("DrawDepthNormalPrepass");
        RtBytes = last("Render Textures Bytes"), Memory = last("Total Used Memory");
    }
    double Avg(double sum) const { return sum / std::max(1, N); }
    std::string PoseArmText(const char* name) const {
        return Format("{0}:n={1},dt={2:0.000},draws={3:0.0},verts={4:0},", name, N, Avg(Dt), Avg(Draws), Avg(Verts)) +
               Format("setpass={0:0.0},copyDepth={1:0.00},prepass={2:0.00},", Avg(SetPass), Avg(CopyDepth), Avg(Prepass)) +
               Format("dnPrepass={0:0.00},rt={1},mem={2}", Avg(DnPrepass), RtBytes, Memory);
    }
};

// From 0 to 1 over the picture, from the left and from below; z: metres ahead.
Vector3 ToViewport(const Camera& camera, Vector3 point) {
    const Vector3 at = camera.ToScreen(point);
    return {at.x / camera.TargetSize().x, at.y / camera.TargetSize().y, at.z};
}

// The rows in which distant things stand; the upper one no longer belongs to them.
std::pair<int, int> HorizonBand(const Camera& camera, int height) {
    constexpr float kFarAhead = 8000;  // m
    const Vector3 ahead = camera.transform->Forward().Flat();
    const float horizon = ahead.LengthSquared() > 1e-6f
                              ? ToViewport(camera, camera.transform->Position() + ahead.Normalized() * kFarAhead).y
                              : 0.5f;
    const auto row = [&](float at) { return Clamp(ToInt(at * static_cast<float>(height)), 0, height); };
    return {row(horizon - 0.2f), row(horizon + 0.1f)};
}

}  // namespace

Routine BenchFlight::RunPose(int s, const Segment& segment) {
    Bench::Log(Bench::VistaGroundText());
    if (config.PoseKnobs.empty()) {
        co_await RunPoseArms(s, segment, "");
        co_return;
    }
    const LowKnobs::Snapshot baseline = LowKnobs::Snapshot::Capture();
    const Undo after([&] { baseline.Restore(); });
    for (const std::string& knob : Split(config.PoseKnobs, "|")) {
        baseline.Restore();
        const std::string readBack = LowKnobs::Apply(knob);
        BenchLog("POSEKNOB seg={0} pose={1} tier={2} knob={3} {4}", s + 1, segment.Pose, segment.Tier, knob, readBack);
        co_await RunPoseArms(s, segment, knob);
    }
}

Routine BenchFlight::RunPoseArms(int s, const Segment& segment, std::string knob) {
    constexpr double kSettleSeconds = 2;
    constexpr float kToSun = 1000;  // m
    const PoseDef pose = config.Poses.at(segment.Pose);
    const std::string where = Format("seg={0} pose={1} tier={2} knob={3}", s + 1, pose.Name, segment.Tier, OrDash(knob));
    const std::string place = Bench::SafeName(config.Tag) + "_" + segment.Tier + "_" + Bench::SafeName(pose.Name);
    const std::string file = place + (knob.empty() ? "" : "_" + Bench::SafeName(knob));
    const Ref<LensFlare> flare = FindSunFlare();
    if (!flare) {
        BenchLog("FLARE {0} abort=no_flare", where);
        co_return;
    }
    const auto show = [this, flare](bool withFlare, DepthTextureOption depth) {
        if (flare) flare->SetEnabled(withFlare);
        if (camera) camera->depthTexture = depth;
    };
    const auto asBefore = [show, withFlare = flare->IsEnabled(), depth = camera->depthTexture] { show(withFlare, depth); };
    const Undo after([&] {
        asBefore();
        heldPose.reset();
    });
    const Vector3 toSun = -flare->transform->Forward();
    CameraMotionBlurRuntime::Enabled = false;
    const Quaternion intoTheSun = Quaternion::LookRotation(toSun) * Quaternion::Euler(config.PosePitch, config.PoseYaw, 0);
    heldPose = {pose.Position, pose.HasDir ? Quaternion::Euler(pose.Pitch, pose.Yaw, 0) : intoTheSun};
    co_await RealSeconds(kSettleSeconds);

    std::array<PoseArm, 3> costs;
    std::array<Image, 3> shots;
    Image secondA;
    for (int cycle = 0; cycle < config.PoseCycles; ++cycle)
        for (size_t arm = 0; arm < costs.size(); ++arm) {
            show(arm == 2, arm == 0 ? DepthTextureOption::Off : DepthTextureOption::On);
            for (int frame = 0; frame < config.PoseFrames; ++frame) {
                co_await NextFrame();
                if (frame >= config.PoseSettle) costs[arm].SamplePoseArm();
            }
            if (cycle > 1 || (cycle == 1 && arm > 0)) continue;
            co_await EndOfFrame();
            const bool isKept = cycle == 0 && arm != 1;
            (cycle == 0 ? shots[arm] : secondA) = Shots::Capture(isKept ? file + "_" + PoseArmNames[arm] + ".png" : "");
        }

    const auto& [a, b, c] = costs;
    const Vector3 sun = ToViewport(*camera, camera->transform->Position() + toSun * kToSun);
    const Vector2 size{static_cast<float>(shots[0].width), static_cast<float>(shots[0].height)};
    const auto [width, height] = BenchPipeline::ScreenSize();
    const Ref<Light> light = flare->Get<Light>();
    const Vector3 at = pose.Position;
    Bench::Log(Format("FLARE {0} lvl={1} pipe={1} rs={2:0.00} far={3:0} fog={4:0.0000} ", where, BenchPipeline::Name(),
                      Quality::Current().renderScale, camera->far, BenchPipeline::FogDensity()) +
               Format("occOff={0:0.0} occRad={1:0.0} samples={2} data={3} ", flare->occlusionOffset, flare->occlusionRadius,
                      flare->occlusionSamples, flare->SharedMaterial() ? flare->SharedMaterial()->name : "null") +
               Format("light={0} pos={1:0.0},{2:0.0},{3:0.0} ", light ? ToText(light->type) : "none", at.x, at.y, at.z) +
               Format("sunVp={0:0.000},{1:0.000},{2:0} screen={3}x{4} ", sun.x, sun.y, sun.z, width, height) +
               Format("flarePx={0} flareBox={1} nullDepthPx={2} nullTimePx={3} ", Shots::Diff(shots[1], shots[2]),
                      Shots::Diff(shots[1], shots[2], Vector2{sun.x, sun.y} * size, 0.15f * size.y),
                      Shots::Diff(shots[0], shots[1]), Shots::Diff(shots[0], secondA)) +
               Format("{0} {1} {2} ", a.PoseArmText("A"), b.PoseArmText("B"), c.PoseArmText("C")) +
               Format("dDepth={0:0.0}/{1:0} dFlare={2:0.0}/{3:0} ", b.Avg(b.Draws) - a.Avg(a.Draws),
                      b.Avg(b.Verts) - a.Avg(a.Verts), c.Avg(c.Draws) - b.Avg(b.Draws), c.Avg(c.Verts) - b.Avg(b.Verts)) +
               Format("temp={0:0.0} freq={1}", Readings::ReadBatteryTemperature(), Readings::ReadBigCoreFreq()));

    if (config.PoseBurst > 0) {
        asBefore();
        co_await ZBurst(where, pose.Position, file);
        heldPose->position = pose.Position;
    }
    if (config.PoseTraffic) {
        show(true, DepthTextureOption::On);
        co_await RunPoseTraffic(Format("seg={0} pose={1} tier={2}", s + 1, pose.Name, segment.Tier), place);
    }
}

Routine BenchFlight::RunPoseTraffic(std::string where, std::string place) {
    SetTraffic(true);
    const Undo afterTraffic([this] { SetTraffic(false); });
    PoseArm traffic;
    for (int shot = 0; shot < 3; ++shot) {
        for (const double end = Time::UnscaledNow() + 2; Time::UnscaledNow() < end;) {
            co_await NextFrame();
            traffic.SamplePoseArm();
        }
        co_await EndOfFrame();
        Shots::Capture(Format("{0}_traffic{1}.png", place, shot));
    }
    BenchLog("FLARETRAFFIC {0} {1}", where, traffic.PoseArmText("T"));
}

Routine BenchFlight::ZBurst(std::string where, Vector3 from, std::string file) {
    const Vector3 ahead = heldPose->rotation * Vector3::Forward();
    FlickerMap flicker;
    for (int frame = 0; frame < config.PoseBurst; ++frame) {
        heldPose->position = from + ahead * (config.PoseDolly * static_cast<float>(frame));
        co_await EndOfFrame();
        const Image shot = Shots::Capture();
        flicker.Add(shot);
        if (frame == 0) Shots::Save(shot, file + "_z0.png", "zburst shot");
        else if (frame == config.PoseBurst - 1) Shots::Save(shot, file + "_zlast.jpg", "zburst shot");
    }
    Shots::Save(flicker.Picture(), file + "_zflip.png", "zburst map");

    const auto [low, high] = HorizonBand(*camera, flicker.Height());
    const FlickerMap::Counts all = flicker.In(0, flicker.Height()), band = flicker.In(low, high);
    const auto percent = [&](int count, int rows) { return count * 100. / std::max(1, flicker.Width() * rows); };
    Bench::Log(Format("ZBURST {0} frames={1} dolly={2:0.00} ", where, flicker.Frames(), config.PoseDolly) +
               Format("screen={0}x{1} near={2:0.00} far={3:0} fog={4:0.00000} ", flicker.Width(), flicker.Height(), camera->near,
                      camera->far, BenchPipeline::FogDensity()) +
               Format("flipPx={0:0.0000} chgPx={1:0.000} flipBand={2:0.0000} chgBand={3:0.000} ",
                      percent(all.flipping, flicker.Height()), percent(all.changed, flicker.Height()),
                      percent(band.flipping, high - low), percent(band.changed, high - low)) +
               Format("flipN={0} band={1}-{2} thr={3} temp={4:0.0} thermal={5}", all.flipping, low, high, FlickerMap::Threshold,
                      Readings::ReadBatteryTemperature(), Bench::ThermalState()));
}
