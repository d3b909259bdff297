// What the cone probe reads in each frame, just before it is drawn.
#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/probes/cones/graphics_bench_cone_probe.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/storage/files.h"
#include "foundation/graphics/graphics_log.h"
#include "presentation/race_cameras/feel/camera_dynamics.h"
#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"

void GraphicsBenchConeProbe::Sample() {
    const int steps = std::exchange(pending.steps, 0);
    if (!rowsReady || !IsMeasuring()) {
        lastKmh = {};
        trackedTrail = {};
        return;
    }
    Pending now = std::exchange(pending, {});
    now.steps = steps;
    const float kmh = Dot(body->Velocity(), car->Forward()) * 3.6f;
    const std::optional<float> before = std::exchange(lastKmh, kmh);
    const ConeRow* const row = InWindow();
    if (!row) {
        tracked = nullptr;
        trackedTrail = {};
        carTrail = {};
        return;
    }
    SampleFrame(*row, now, kmh, before ? std::optional(kmh - *before) : std::nullopt);
}

void GraphicsBenchConeProbe::SampleFrame(const ConeRow& row, const Pending& now, float kmh, std::optional<float> gained) {
    constexpr float kShotsBefore = 10;  // m
    if (figures.KmhIn < 0) figures.KmhIn = kmh;
    const double ms = Time::UnscaledDelta() * 1000;
    ++figures.Frames;
    figures.DtSum += ms;
    figures.DtMax = std::max(figures.DtMax, ms);
    figures.N40 += ms > 40;
    ++figures.Steps[static_cast<size_t>(std::min(now.steps, 4))];
    figures.KmhMin = std::min(figures.KmhMin, kmh);
    if (now.contacts > 0) {
        figures.Contacts += now.contacts;
        ++figures.ContactFrames;
        figures.PenaltySum += now.penalty;
        figures.SawSum -= gained.value_or(0);
        lastContactFrame = Time::Frame();
    }
    figures.DvAbsSum += std::abs(gained.value_or(0));
    figures.Drops2 += gained.value_or(0) < -2;
    SampleCarPose();
    if (arm.Shots && !shotTaken && RouteDistance() >= row.Start - kShotsBefore) {
        shotTaken = true;
        StartRoutine(Shots(row.Name));
    }
    TrackTraffic();
    if (trace.is_open()) WriteTrace(now, kmh);
}

bool GraphicsBenchConeProbe::NearContact() const { return Time::Frame() - lastContactFrame <= NearContactFrames; }

void GraphicsBenchConeProbe::SampleCarPose() {
    const float seconds = Time::Delta();
    if (seconds <= 0) return;
    const Vector3 position = car->Position();
    const Vector3 velocity = carTrail.length > 0 ? (position - carTrail.last) / seconds : Vector3();
    if (carTrail.length >= 2) figures.CarAcceleration.Add(NearContact(), (velocity - carTrail.before).Length() / seconds);
    carTrail = {position, velocity, carTrail.length + 1};
}

void GraphicsBenchConeProbe::TrackTraffic() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || !traffic) {
        trackedTrail = {};
        return;
    }
    float distance = 0;
    if (tracked && !Visible(*camera, tracked, distance)) tracked = nullptr;
    if (!tracked) {
        trackedTrail = {};
        float nearest = FLT_MAX;
        for (const Ref<TrafficCar>& one : traffic->ActiveTrafficCars())
            if (Visible(*camera, one, distance) && distance < nearest) nearest = distance, tracked = one;
        if (!tracked) return;
        ++figures.Cars;
    }
    const Vector3 point = camera->ToScreen(tracked->transform->Position());
    const Vector2 screen{point.x, point.y};
    ++figures.Tracked;
    if (trackedTrail.length >= 2 && figures.Idx.Count() < ConeFigures::MaxSamples) {
        const float jerk = (screen - trackedTrail.last * 2 + trackedTrail.before).Length();
        figures.Idx.push_back(jerk);
        figures.Jerks.Add(NearContact(), jerk);
    }
    trackedTrail = {screen, trackedTrail.last, trackedTrail.length + 1};
}

bool GraphicsBenchConeProbe::Visible(const Camera& camera, const Ref<TrafficCar>& one, float& distanceSquared) const {
    distanceSquared = FLT_MAX;
    if (!one || !one->IsActiveAndEnabled()) return false;
    const Vector3 position = one->transform->Position();
    if (std::abs(car->ToLocal(position).x) < SameLaneHalfWidth) return false;
    distanceSquared = (position - camera.transform->Position()).LengthSquared();
    if (distanceSquared > config.ConeRadius * config.ConeRadius) return false;
    const Vector3 point = camera.ToScreen(position);
    const Vector2 size = camera.TargetSize();
    return point.z > 0 && point.x >= 0 && point.x <= size.x && point.y >= 0 && point.y <= size.y;
}

// --- the trace ---

void GraphicsBenchConeProbe::OpenTrace() {
    const std::string path =
        Format("{0}/devedu_cone_{1}.csv", Files::PersistentFolder(), CameraMotionBlurBench::SafeName(config.Tag));
    trace.open(path, std::ios::binary | std::ios::trunc);
    if (!trace) return BenchLog("CONE trace cannot be written: {0}", path);
    trace << "pass,arm,frame,t,dt,steps,contacts,pen,d,kmh,cx,cy,cz,cqx,cqy,cqz,cqw,rbx,rby,rbz,kx,ky,kz,kqx,kqy,kqz,kqw,fov,"
             "tid,tx,ty,tz,trx,try,trz,px,py,gf,kick,ishake,sw,sh\n";
    BenchLog("CONE trace file={0}", path);
}

void GraphicsBenchConeProbe::WriteTrace(const Pending& now, float kmh) {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const auto place = [](Vector3 at) { return Format("{0:0.0000},{1:0.0000},{2:0.0000},", at.x, at.y, at.z); };
    const auto turn = [](Quaternion by) {
        return Format("{0:0.000000},{1:0.000000},{2:0.000000},{3:0.000000},", by.x, by.y, by.z, by.w);
    };
    std::string row;
    row.reserve(512);
    row += Format("{0},{1},{2},{3:0.0000},{4:0.000},{5},{6},{7:0.00},{8:0.000},{9:0.000},", pass, arm.Name, Time::Frame(),
                  Time::Real(), Time::UnscaledDelta() * 1000, now.steps, now.contacts, now.penalty, drive->Distance, kmh);
    row += place(car->Position()) + turn(car->Rotation()) + place(body->Position());
    row +=
        place(camera->transform->Position()) + turn(camera->transform->Rotation()) + Format("{0:0.0000},", camera->fieldOfView);
    if (tracked) {
        const Vector2 screen = trackedTrail.last;
        row += Format("{0},", tracked->Id()) + place(tracked->AudioAnchor()->Position()) + place(tracked->transform->Position());
        row += Format("{0:0.000},{1:0.000},", screen.x, screen.y);
    } else row += ",,,,,,,,,";
    if (dynamics) {
        const JoltFeel& jolts = dynamics->jolts;
        row += Format("{0:0.00000},{1:0.00000},{2:0.00000},", jolts.gForceOffset, jolts.kickOffset, jolts.impactShakeAmplitude);
    } else row += ",,,";
    trace << row << Format("{0},{1}\n", Window::Width(), Window::Height());
}

// --- pictures ---

Routine GraphicsBenchConeProbe::Shots(std::string rowName) {
    constexpr int kFine = 75, kCoarse = 50;  // qualities
    constexpr size_t kLarge = 307200;        // bytes
    size_t total = 0;
    for (int i = 0; i < config.ConeShots; ++i) {
        co_await EndOfFrame();
        GraphicsBenchHitchProbe::MarkProbe("coneShot");
        const Image image = Screen::Read();
        std::vector<uint8_t> bytes = image.ToJpeg(kFine);
        if (bytes.size() > kLarge) bytes = image.ToJpeg(kCoarse);
        const std::string file = Format("cone_p{0}_{1}_f{2:00}.jpg", pass, arm.Name, i);
        files.Write(file, bytes);
        total += bytes.size();
        BenchLog(Culture::Device(), "CONESHOT pass={0} arm={1} f={2} d={3:0.0} kb={4} tracked={5} hist={6} file={7}", pass,
                 arm.Name, i, drive ? drive->Distance : -1, bytes.size() / 1024, tracked ? AsOneWord(tracked->object->name) : "-",
                 trackedTrail.length, file);
    }
    BenchLog("CONESHOT done pass={0} frames={1} totalKB={2} dir={3} row={4}", pass, config.ConeShots, total / 1024,
             files.Folder(), rowName);
}
