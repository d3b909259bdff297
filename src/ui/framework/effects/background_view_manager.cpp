#include "ui/framework/effects/background_view_manager.h"

#include "engine/assets/content.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/drawing.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/ui/picture.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "ui/framework/core/ui_events.h"

DESCRIBE(BackgroundViewManagerBase) { FIELD(uiImage); }
DESCRIBE(StaticBackgroundViewManager) {}
DESCRIBE(BlurryBackgroundViewManager) {
    FIELD(blurMaterial);
    FIELD(downSample);
    FIELD(blurPasses);
}

void BackgroundViewManagerBase::BlurrViewEnabled(bool isEnabled) {
    pendingRequestCount += isEnabled ? 1 : -1;
    if (!std::exchange(updateScheduled, true)) ::StartRoutine(DelayedUpdate());
}

Routine BackgroundViewManagerBase::DelayedUpdate() {
    co_await LateUpdates();
    updateScheduled = false;
    const bool wasWanted = std::exchange(backgroundRequestCount, pendingRequestCount) > 0;
    if (wasWanted != (backgroundRequestCount > 0)) OnBlurrViewEnabled(!wasWanted);
}

void BackgroundViewManagerBase::FirstInit() {
    ViewManagerBase::FirstInit();
    uiImage->SetEnabled(false);
}

void BackgroundViewManagerBase::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    EnableImage(backgroundRequestCount > 0);
    subscriptions.Add(OnBlurrViewEnabled, Bind<&BackgroundViewManagerBase::EnableImage>(this));
}

void BackgroundViewManagerBase::OnDisableInit() {
    ViewManagerBase::OnDisableInit();
    EnableImage(false);
    subscriptions.Clear();
}

void BackgroundViewManagerBase::EnableImage(bool isEnabled) { uiImage->SetEnabled(isEnabled); }

void BlurryBackgroundViewManager::OnEnableInit() {
    BackgroundViewManagerBase::OnEnableInit();
    subscriptions.Add(Quenbrel::Common::EventManager::OnSceneReadyToPlay,
                      Bind<&BlurryBackgroundViewManager::OnSceneReadyToPlayEarly>(this), kWhenReady);
    subscriptions.Add(Quenbrel::UI::EventManager::OnRefreshBlur, Bind<&BlurryBackgroundViewManager::OnRefreshBlur>(this));
}

void BlurryBackgroundViewManager::EnableImage(bool isEnabled) {
    snapShotCoroutine.Stop();
    takeSnapshotOnReady = isEnabled;
    if (isEnabled) {
        if (onSceneReadyToPlay) StartSnapshot();
        return;
    }
    uiImage->SetEnabled(false);
    uiImage->SetSprite(nullptr);
    if (mainCamera) mainCamera->isCovered = false;
}

void BlurryBackgroundViewManager::OnSceneReadyToPlayEarly() {
    onSceneReadyToPlay = true;
    mainCamera = Camera::Main();  // a window that is minimised pauses the race and switches it off
    if (takeSnapshotOnReady) StartSnapshot();
}

void BlurryBackgroundViewManager::OnRefreshBlur(float fov, Vector3 position, Quaternion rotation, int layerMask) {
    if (backgroundRequestCount <= 0) return;
    snapShotCoroutine.Stop();
    snapShotCoroutine = StartRoutine(TakeSnapshotDelayed(CameraPose{fov, position, rotation}, static_cast<uint32_t>(layerMask)));
}

void BlurryBackgroundViewManager::StartSnapshot() {
    const uint32_t snapshotExcludedLayers = LayerMask({"GarageReflectionOnly", "UI", "CarReflectionOnly"});
    snapShotCoroutine = StartRoutine(TakeSnapshotDelayed(std::nullopt, ~snapshotExcludedLayers));
}

Routine BlurryBackgroundViewManager::TakeSnapshotDelayed(std::optional<CameraPose> pose, uint32_t layerMask) {
    co_await EndOfFrame();
    if (!mainCamera) mainCamera = Camera::Main();
    if (!mainCamera) co_return;
    if (pose) {
        mainCamera->fieldOfView = pose->fov;
        mainCamera->transform->SetPose(pose->position, pose->rotation);
    }
    uiImage->SetTexture(TakeSnapshot(*mainCamera, layerMask));
    uiImage->SetEnabled(true);
    co_await Until([this] { return UIView()->GetVisibility() == Visibility::Visible; });  // until then it fades in over the race
    if (mainCamera) mainCamera->isCovered = true;
}

Ref<RenderTarget> BlurryBackgroundViewManager::TakeSnapshot(Camera& camera, uint32_t layerMask) const {
    const int divisor = std::max(downSample, 1);
    const int width = std::max(1, Window::Width() / divisor), height = std::max(1, Window::Height() / divisor);
    const Ref<RenderTarget> picture = New<RenderTarget>(width * divisor, height * divisor);
    const uint32_t cameraOriginalLayerMask = std::exchange(camera.cullingMask, layerMask);
    const ClearMode cameraOriginalClearFlags = std::exchange(camera.clear, ClearMode::Sky);
    camera.Render(*picture);
    camera.cullingMask = cameraOriginalLayerMask;
    camera.clear = cameraOriginalClearFlags;
    return ApplyBlur(picture, width, height);
}

List<float> BlurryBackgroundViewManager::BlurOffsets(int passes) {
    List<float> offsets{1.5f};
    for (int i = 1; i <= passes - 2; ++i) offsets.push_back(static_cast<float>(i) + 0.5f);
    offsets.push_back(static_cast<float>(passes) - 0.5f);
    return offsets;
}

Ref<RenderTarget> BlurryBackgroundViewManager::ApplyBlur(Ref<RenderTarget> picture, int width, int height) const {
    const RenderTarget::Options flat{.depth = false};
    Ref<RenderTarget> into = New<RenderTarget>(width, height, flat), spare = New<RenderTarget>(width, height, flat);
    for (float offset : BlurOffsets(blurPasses)) {
        ShaderGlobals::Values().SetFloat("_offset", offset);
        picture->SetWrap(Wrap::Clamp);
        Drawing::Blit(*picture, *into, *blurMaterial);
        picture = into;
        std::swap(into, spare);
    }
    picture->SetWrap(Wrap::Clamp);
    return picture;
}
