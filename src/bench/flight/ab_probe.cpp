#include "bench/flight/ab_probe.h"

#include "engine/render/quality.h"
#include "graphics/quality/camera_motion_blur_runtime.h"

DESCRIBE(CameraMotionBlurABProbe) {}

void CameraMotionBlurABProbe::SetRunning(bool run) {
    if (Running() == run) return;
    if (!run) return Destroy(std::exchange(instance, nullptr)->object);
    const Ref<SceneObject> object = SceneObject::Make("CameraMotionBlurABProbe");
    Scenes::KeepAcrossScenes(*object);
    instance = object->Add<CameraMotionBlurABProbe>();
}

void CameraMotionBlurABProbe::OnEnable() {
    CameraMotionBlurRuntime::Enabled = true;
    Reset();
    SetArm(false);
    LogInfo("MBAB start");
}

void CameraMotionBlurABProbe::OnDisable() {
    CameraMotionBlurRuntime::ProbeSuppressed = false;
    Report();
    LogInfo("MBAB stop");
}

void CameraMotionBlurABProbe::Reset() {
    stateVersion = CameraMotionBlurRuntime::StateVersion, qualityLevel = Quality::Level();
    window = total = {};
    windowsPositive = windows = 0;
    nextReport = Time::UnscaledNow() + ReportInterval;
}

void CameraMotionBlurABProbe::SetArm(bool on) {
    frameInBlock = 0;
    blurOn = on;
    CameraMotionBlurRuntime::ProbeSuppressed = !on;
}

void CameraMotionBlurABProbe::Update() {
    if (stateVersion != CameraMotionBlurRuntime::StateVersion || qualityLevel != Quality::Level()) {
        Report();
        Reset();
    }
    if (frameInBlock >= SettleFrames) window[blurOn].seconds += Time::UnscaledDelta(), ++window[blurOn].frames;
    if (++frameInBlock >= BlockFrames) SetArm(!blurOn);
    if (Time::UnscaledNow() >= nextReport) Report();
}

void CameraMotionBlurABProbe::Report() {
    nextReport = Time::UnscaledNow() + ReportInterval;
    const auto [off, on] = window;
    if (off.frames == 0 || on.frames == 0) return;
    ++windows;
    if (on.Ms() > off.Ms()) ++windowsPositive;
    for (size_t arm = 0; arm < 2; ++arm) total[arm].seconds += window[arm].seconds, total[arm].frames += window[arm].frames;
    window = {};
    LogInfo(Format("MBAB tier='{0}' {1} ", Quality::Levels().at(static_cast<size_t>(qualityLevel)).name,
                   CameraMotionBlurRuntime::Describe()) +
            Format(Culture::Device(), "win off={0:0.00} on={1:0.00} d={2:0.00} | total off={3:0.00} on={4:0.00} ", off.Ms(),
                   on.Ms(), on.Ms() - off.Ms(), total[0].Ms(), total[1].Ms()) +
            Format(Culture::Device(), "d={0:0.00} n={1}/{2} pos={3}/{4}", total[1].Ms() - total[0].Ms(), total[0].frames,
                   total[1].frames, windowsPositive, windows));
}
