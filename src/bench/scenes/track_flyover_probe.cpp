#include "bench/scenes/track_flyover_probe.h"

#include "bench/knobs/pipeline.h"
#include "engine/camera/camera_brain.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/frame_timings.h"
#include "engine/render/graphics_states.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"
#include "engine/text/words.h"
#include "graphics/post/scene_post_fx.h"

DESCRIBE(TrackFlyoverProbe) {}

namespace {

void SetSurfaceShare(float share) {
    const auto part = [share](int pixels) { return RoundToInt(static_cast<float>(pixels) * share); };
    if (share < 1) Screen::SetSurface(part(Window::Width()), part(Window::Height()));
    else Screen::SetSurface(0, 0);
}

}  // namespace

// --- before the flight ---

void TrackFlyoverProbe::Start() {
    LoadConfigOverrides();
    if (const std::string problem = Problem(); !problem.empty()) {
        LogWarning("FLYOVER stays off: " + problem);
        return SetEnabled(false);
    }
    camera = targetCamera ? targetCamera : Camera::Main();
    SetUpPicture();
    SetUpFog();
    ApplyGpuResidentDrawer();
    if (!BuildPath()) return SetEnabled(false);
    ApplyStaticBatching();
    ApplyForcedLod();
    stateCount = states->SetUpStates();
    figures.emplace(bins, stateCount, spikeThresholdMs);
    if (camera) SetUpCamera();

    const auto [width, height] = BenchPipeline::ScreenSize();
    LogProbe("FLYOVER start device={0} gpu={1} api={2} quality={3} screen={4}x{5} renderScale={6:F2}", Device::Get().Model(),
             Device::Get().GraphicsCard(), GraphicsStateCollection::kApi, Quality::Current().name, width, height,
             Quality::Current().renderScale);
    LogDeviceCapabilities();
    LogProbe(
        "FLYOVER lap={0:F0}m points={1} speed={2:F1}m/s eta={3:F0}s bins={4} binLen={5:F0}m height={6:F2} pitch={7:F1} "
        "fov={8:F0} states={9}",
        path.Length(), path.PointCount(), speed, path.Length() / std::max(speed, 1.f), bins,
        path.Length() / static_cast<float>(bins), heightAboveLane, pitchDown, fieldOfView, stateCount);
    warmup = warmupFrames;
    states->ApplyState(state);
    Place(0);
}

void TrackFlyoverProbe::SetUpPicture() {
    rendering.emplace();
    if (!forceQualityLevel.empty()) {
        KeptRendering::SetQualityLevel(forceQualityLevel);
        for (const Ref<SkarvoltScenePostFX>& effects : Scenes::FindAll<SkarvoltScenePostFX>()) effects->Apply();
    }
    KeptRendering::Uncap(uncapFrameRate);
    for (const Ref<SceneObject>& object : disableAtStart)
        if (object) object->SetActive(false);
    if (overrideRenderScale > 0) Quality::Current().renderScale = overrideRenderScale;
    SetUpSurface();

    states.emplace(*this, camera);
    const Light* light = states->MainLight();
    if (!softShadowStates.empty())
        LogProbe(
            "FLYOVER softShadow handle light='{0}' shadows={1} assetSupportsSoft={2} (assetSupportsSoft=False means the "
            "_SHADOWS_SOFT variants were stripped and this run measures NOTHING - rebuild with soft shadows on in the tier's "
            "asset)",
            light ? light->object->name : "<NONE FOUND>", light ? EnumName(light->shadows) : "-", Quality::Current().softShadows);
}

void TrackFlyoverProbe::SetUpSurface() {
    const auto before = BenchPipeline::ScreenSize();
    const float share = Screen::SurfaceShare();
    if (screenResolutionScale > 0 && screenResolutionScale < 1) {
        surfaceShare = share;
        Quality::Current().renderScale = 1;
        SetSurfaceShare(share * screenResolutionScale);
        const auto after = BenchPipeline::ScreenSize();
        LogProbe(
            "FLYOVER surfaceScale request {0}x{1} -> {2}x{3} scale={4:F2} renderScale forced to 1.00 "
            "(the resolution change lands a frame or more later; the applied line comes at warmup)",
            before.first, before.second, after.first, after.second, screenResolutionScale);
    }
    if (dpiFactor > 0) {
        surfaceShare = share;
        SetSurfaceShare(dpiFactor);
        LogProbe(
            "FLYOVER dpiFactor {0:F2} -> {1:F2} request (surface was {2}x{3}; Fixed DPI never upscales, so this can only grow to "
            "native. The applied surface is logged at warmup - if it did not move, the knob did nothing)",
            share, dpiFactor, before.first, before.second);
    }
}

void TrackFlyoverProbe::SetUpFog() const {
    Environment* scene = Environment::Holding();
    if (!scene) return;
    if (fogEndOverride > 0) {
        LogProbe("FLYOVER fog {0:F0}->{1:F0} -> {2:F0}->{3:F0} (tier preset; the scene carries the authored one)",
                 scene->fogStart, scene->fogEnd, fogStartOverride, fogEndOverride);
        scene->fogStart = fogStartOverride;
        scene->fogEnd = fogEndOverride;
    }
    if (fogDensityOverride > 0) {
        constexpr float kFullFog = 1.98f;  // density times distance
        LogProbe("FLYOVER fogDensity {0:F4} -> {1:F4} (mode={2}; full fog at ~{3:F0} m for Exp2)", scene->fogDensity,
                 fogDensityOverride, scene->fog, kFullFog / fogDensityOverride);
        scene->fogDensity = fogDensityOverride;
    }
}

bool TrackFlyoverProbe::BuildPath() {
    if (!lanePath || lanePath->ChildCount() < 3) return LogError("FLYOVER lanePath is unset or has too few waypoints"), false;
    std::vector<Vector3> waypoints;
    for (const Transform* waypoint : lanePath->Children()) waypoints.push_back(waypoint->Position());
    return path.BuildPath(waypoints);
}

// This renderer has no static batches: it draws alike things together by itself.
void TrackFlyoverProbe::ApplyStaticBatching() const {
    if (staticBatchRoots.empty()) return LogInfo("FLYOVER staticBatch none");
    for (const std::string& piece : Split(staticBatchRoots, ","))
        if (const std::string name(Trim(piece)); !name.empty())
            if (const Ref<SceneObject> root = states->FindRoot(name))
                LogProbe("FLYOVER staticBatch '{0}' renderers={1} took={2:F0}ms", name,
                         root->GetAllInChildren<Renderer>(true).Count(), 0.0);
}

void TrackFlyoverProbe::ApplyForcedLod() const {
    if (forceLod < 0) return LogInfo("FLYOVER forceLod off");
    int groups = 0;
    for (const Ref<SceneObject>& target : toggleTargets)
        for (const Ref<LodGroup>& group : target ? target->GetAllInChildren<LodGroup>(true) : List<Ref<LodGroup>>()) {
            group->ForceLevel(forceLod);
            ++groups;
        }
    LogProbe("FLYOVER forceLod={0} applied to {1} LODGroups", forceLod, groups);
}

void TrackFlyoverProbe::SetUpCamera() const {
    camera->fieldOfView = fieldOfView;
    if (farClipOverride > 0) camera->far = std::max(farClipOverride, camera->near + 1);
    LogProbe("FLYOVER camera farClip={0:F0} fov={1:F0}", camera->far, camera->fieldOfView);
    if (const auto brain = camera->Get<CameraBrain>()) brain->SetEnabled(false);
}

void TrackFlyoverProbe::OnDisable() {
    states.reset();
    figures.reset();
    rendering.reset();
    if (surfaceShare) SetSurfaceShare(*std::exchange(surfaceShare, std::nullopt));
}

// --- the flight ---

void TrackFlyoverProbe::Place(float metres) const {
    if (!camera) return;
    const Vector3 at = path.PointAt(metres);
    Vector3 ahead = path.PointAt(metres + tangentLookahead) - at;
    if (ahead.Length() < 0.01f) ahead = camera->transform->Forward();
    ahead = ahead.Normalized().Flat();
    if (ahead.Length() < 0.01f) ahead = Vector3::Forward();
    camera->transform->SetPose(at + Vector3::Up() * heightAboveLane,
                               Quaternion::LookRotation(ahead.Normalized()) * Quaternion::Euler({pitchDown, 0, 0}));
}

void TrackFlyoverProbe::Update() {
    if (done || !figures) return;
    FrameTimings::Capture();
    states->LogResolvedBloom();
    if (warmup > 0) {
        if (--warmup == 0) EndWarmup();
    } else {
        Fly();
    }
}

void TrackFlyoverProbe::Fly() {
    travelled += speed * Time::UnscaledDelta();
    Place(travelled);
    const float share = travelled / path.Length();
    if (++frameInBlock > abSettleFrames) figures->Add(state, share, FrameCost::Latest(), Time::UnscaledDelta() * 1000);
    if (!oneStatePerLap && stateCount > 1 && frameInBlock >= abBlockFrames) {
        frameInBlock = 0;
        state = (state + 1) % stateCount;
        states->ApplyState(state);
    }
    if (const int percent = ToInt(share * 100); percent != lastReportedPercent && percent % 10 == 0) {
        lastReportedPercent = percent;
        LogProbe("FLYOVER progress {0}% dist={1:F0}m fps={2:F0}", percent, travelled,
                 1 / std::max(Time::UnscaledDelta(), 0.00001f));
    }
    if (travelled >= path.Length()) EndLap();
}

void TrackFlyoverProbe::EndLap() {
    if (!oneStatePerLap || state == stateCount - 1) {
        Report();
        done = true;
        return;
    }
    states->ApplyState(++state);
    travelled = 0;
    frameInBlock = 0;
    lastReportedPercent = -1;
    warmup = lapChangeSettleFrames;
    LogInfo("FLYOVER ---- lap done, next state: " + states->StateLabel(state) + " ----");
}

void TrackFlyoverProbe::Report() const {
    LogProbe("FLYOVER ======== LAP COMPLETE ======== runTag='{0}' renderScale={1:F2} rejectedTimings={2}", runTag,
             Quality::Current().renderScale, figures->Rejected());
    figures->Report(path.Length(), [this](int of) { return states->StateLabel(of); });
}
