#include "presentation/snapshots/general_snapshot_manager.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "foundation/helpers/snapshot_helper.h"
#include "presentation/snapshots/car_card_capture.h"

DESCRIBE(GeneralShapshotManager) {}

void GeneralShapshotManager::Setup() {
    SetUpCamera();
    renderTexture = New<RenderTarget>(renderTextureWidth(), renderTextureHeight(),
                                      RenderTarget::Options{.samples = SnapshotHelper::MSAACount()});
}

void GeneralShapshotManager::SetUpCamera() {
    snapshotCamera = SceneObject::Make("Snapshot Camera")->Add<Camera>();
    snapshotCamera->cullingMask = LayerMask({"UI"});
    CarSnapshotHelper::SetSnapshotCameraProperties(*snapshotCamera);
}

void GeneralShapshotManager::CleanUp() {
    if (snapshotCamera) Destroy(std::exchange(snapshotCamera, {})->object);
    renderTexture = nullptr;
}
