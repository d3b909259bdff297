#include "bench/scenes/blob_shadow_stress_rig.h"

#include "engine/physics/rigid_body.h"
#include "engine/render/frame_timings.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "graphics/shadows/blob_shadow_ground_fit.h"

DESCRIBE(BlobShadowStressRig) {
    FIELD(trafficPrefab).MayBeEmpty();
    FIELD(playerPrefab).MayBeEmpty();
    FIELD(countLevels);
    FIELD(hideCarBodies);
    FIELD(disableDistanceFade);
    FIELD(carsPerRow);
    FIELD(lateralSpacing);
    FIELD(rowSpacing);
    FIELD(firstRowDistance);
    FIELD(framesPerCell);
    FIELD(warmupFrames);
    FIELD(passes);
    FIELD(runTag);
    FIELD(runDeviceProbe);
    FIELD(probeSettleFrames);
    FIELD(qualityLevelName);
}

const std::array<BlobShadowStressRig::Case, 4> BlobShadowStressRig::Modes = {{{"off", Off, Instanced},
                                                                              {"legacy", Legacy, Instanced},
                                                                              {"gf_inst", GroundFit, Instanced},
                                                                              {"gf_noinst", GroundFit, NonInstanced}}};

void BlobShadowStressRig::Start() {
    if (countLevels.empty() || carsPerRow < 1) {
        LogWarning("BLOBSTRESS stays off: it needs a count of cars, and a car in each row");
        return SetEnabled(false);
    }
    rendering.emplace();
    shadows.emplace();
    ApplyQualityLevel();
    BlobShadowSettings::DisableDistanceFade = disableDistanceFade;
    KeptRendering::Uncap(-1);
    HideSurvivingUI();
    SpawnCars();
    SpawnPlayer();
    if (runDeviceProbe) StartRoutine(ProbeThenSweep());
    else ApplyCell();
}

void BlobShadowStressRig::OnDisable() {
    StopAllRoutines();
    done = true;
    shadows.reset();
    rendering.reset();
    for (const Ref<Canvas>& canvas : std::exchange(hiddenScreens, {}))
        if (canvas) canvas->SetEnabled(true);
}

void BlobShadowStressRig::ApplyQualityLevel() const {
    if (qualityLevelName.empty()) return;
    if (KeptRendering::SetQualityLevel(qualityLevelName))
        LogProbe("BLOBSTRESS quality pinned to '{0}' ({1})", qualityLevelName, Quality::Level());
    else LogWarning("BLOBSTRESS quality level '" + qualityLevelName + "' not found; left at '" + Quality::Current().name + "'");
}

void BlobShadowStressRig::HideSurvivingUI() {
    for (const Ref<Canvas>& canvas : Scenes::FindAll<Canvas>()) {
        if (!canvas->IsEnabled() || canvas->transform->IsChildOf(transform)) continue;
        canvas->SetEnabled(false);
        hiddenScreens.push_back(canvas);
    }
}

// Odd rows stand between the columns of the others.
Vector3 BlobShadowStressRig::PlaceOf(int car) const {
    const int row = car / carsPerRow, column = car % carsPerRow;
    const float x = static_cast<float>(column) - static_cast<float>(carsPerRow - 1) / 2 + static_cast<float>(row % 2) * 0.5f;
    return {lateralSpacing * x, 0.05f, firstRowDistance + rowSpacing * static_cast<float>(row)};
}

Ref<SceneObject> BlobShadowStressRig::Park(const Ref<SceneObject>& original, std::string name, Vector3 place) const {
    const Ref<SceneObject> car = CloneInactive(original, transform);
    car->name = std::move(name);
    car->transform->SetPose(place, {});
    if (hideCarBodies) HideBody(*car);
    return car;
}

void BlobShadowStressRig::SpawnCars() {
    if (!trafficPrefab) return;
    const int count = std::ranges::max(countLevels);
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject>& car = cars.emplace_back(Park(trafficPrefab, Format("StressCar_{0}", i), PlaceOf(i)));
        if (const auto body = car->Get<RigidBody>()) body->SetKinematic(true);
        car->SetActive(true);
    }
}

void BlobShadowStressRig::SpawnPlayer() {
    if (playerPrefab) Park(playerPrefab, "StressPlayer", {0, 0.4f, 6})->SetActive(true);
}

void BlobShadowStressRig::HideBody(const SceneObject& car) {
    for (const Ref<Renderer>& renderer : car.GetAllInChildren<Renderer>(true))
        if (!renderer->Get<BlobShadowGroundFit>()) renderer->SetEnabled(false);
}

Routine BlobShadowStressRig::ProbeThenSweep() {
    probing = true;
    levelIndex = countLevels.Count() - 1;
    ApplyCell();
    const auto probe = object->Add<BlobShadowDevicePixelProbe>();
    co_await StartRoutine(probe->Run(probeSettleFrames));
    Destroy(probe);
    pass = levelIndex = modeIndex = 0;
    probing = false;
    ApplyCell();
}

void BlobShadowStressRig::ApplyCell() {
    for (int i = 0; i < cars.Count(); ++i) cars[i]->SetActive(i < countLevels[levelIndex]);
    const Case& mode = Modes[static_cast<size_t>(modeIndex)];
    BlobShadowSettings::SetMode(mode.Mode);
    BlobShadowInstancedRenderer::DrawPath = mode.Path;
    cellFrame = samples = 0;
    blobs = 0;
    cost = {};
}

void BlobShadowStressRig::Update() {
    if (done) return;
    KeptRendering::Uncap(-1);  // also when somebody else has set a rate
    if (probing) return;
    FrameTimings::Capture();
    ++cellFrame;
    const int drawn = std::exchange(BlobShadowSettings::VisibleThisFrame, 0);
    if (const auto latest = FrameCost::Latest(); latest && cellFrame > warmupFrames) {
        cost += *latest;
        blobs += drawn;
        ++samples;
    }
    if (cellFrame < framesPerCell) return;
    LogCell();
    Advance();
}

void BlobShadowStressRig::LogCell() const {
    if (samples == 0) return;
    const FrameCost mean = cost / samples;
    LogProbe(
        "BLOBSTRESS tag='{0}' pass={1} cars={2} mode={3} blobs={4:F1} samples={5} "
        "gpu={6:F3} frame={7:F3} main={8:F3} rend={9:F3} cap={10} vsync={11}",
        runTag, pass, countLevels[levelIndex], Modes[static_cast<size_t>(modeIndex)].Label, blobs / samples, samples, mean.gpu,
        mean.frame, mean.main, mean.render, Time::TargetFrameRate(), 0);
}

void BlobShadowStressRig::Advance() {
    if (++modeIndex == static_cast<int>(Modes.size())) modeIndex = 0, ++levelIndex;
    if (levelIndex == countLevels.Count()) levelIndex = 0, ++pass;
    if (pass < passes) return ApplyCell();
    done = true;
    LogProbe("BLOBSTRESS tag='{0}' DONE passes={1}", runTag, passes);
}
