#include "cars/paint/car_decal_manager.h"

#include "cars/looks/customization_options.h"
#include "cars/paint/car_paint_properties.h"
#include "cars/paint/decals.h"
#include "engine/render/drawing.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"

DESCRIBE(CarDecalManager) {}

namespace {

// From the frame of the car to the projector's picture, and which way it looks.
struct Projector {
    Matrix view, projection;
    Vector3 forward;
};

Projector ProjectorOf(DecalCameraData camera, bool mirrored) {
    if (mirrored) {
        camera.Position.x = -camera.Position.x;
        camera.decalRotation = -camera.decalRotation;
        camera.Rotation = Quaternion::Euler(camera.Rotation.EulerAngles() * Vector3{1, -1, 1});
    }
    const Quaternion turn = camera.Rotation * Quaternion::Euler(0, 0, camera.decalRotation);
    return {Matrix::Place(camera.Position, turn, Vector3::One()).Inverse(), Matrix::Perspective(camera.fov, 1, 0.3f, 1000),
            turn * Vector3::Forward()};
}

}  // namespace

void CarDecalManager::Init(const Ref<CarComponentController>&, bool isRaceScene) {
    renderMode = isRaceScene ? RenderMode::SingleRender : RenderMode::Fast;
}

void CarDecalManager::OnEnableInit() {
    if (GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings > QualitySettings::MEDIUM) size = 2048;
}

// All of it is made again when it is needed.
void CarDecalManager::OnDisableInit() {
    ReleaseImages();
    isReadyToRender = false;
    SetLiveryOn(false);
    for (const auto& material : materialsSetDecalTexture) material->SetTexture(CarPaintProperties::LiveryMap, nullptr);
    finalRT = previousRT = nextRT = nullptr;
    decalMaterial = copyToTextureMaterial = nullptr;
}

void CarDecalManager::SetMeshData(List<MaterialWithMeshData> meshes, List<Ref<Material>> materials) {
    MaterialsWithMeshData = std::move(meshes);
    materialsSetDecalTexture = std::move(materials);
}

void CarDecalManager::SetLiveryOn(bool on) {
    for (const auto& material : materialsSetDecalTexture) material->SetFloat(CarPaintProperties::LiveryOn, on);
}

void CarDecalManager::SetSlot(const Ref<DecalSlotCustomizationItemProperties>& slot) {
    currentSlotData = slot;
    renderState = DecalRenderState::FullDirty;
    LoadSlotDecals();
}

void CarDecalManager::EnableEditMode() {
    if (std::exchange(renderMode, RenderMode::Edit) == RenderMode::Edit || !currentSlotData) return;
    renderState = DecalRenderState::FullDirty;  // there are no layers yet
    LoadSlotDecals();
}

void CarDecalManager::LoadSlotDecals() {
    ReleaseImages();
    for (const auto& decal : currentSlotData->decalList) AddDecal(decal);
    ReportIfReady();
}

void CarDecalManager::AddDecal(const Ref<DecalData>& decal) {
    isReadyToRender = false;
    if (!awaited.Contains(decal)) awaited.push_back(decal);
    loaders[decal].ReleaseInstance();
    const auto onArrival = [this, decal](AssetLoad& load) {
        decal->RuntimeTexture = load.Result<Texture>();
        awaited.Remove(decal);
        ReportIfReady();
    };
    loaders[decal] = {decal->decalSo->decalTextureAssetRef, {this, onArrival}};
}

void CarDecalManager::RemoveDecal(const Ref<DecalData>& decal) {
    if (auto removed = loaders.extract(decal)) removed.mapped().ReleaseInstance();
    if (awaited.Remove(decal)) ReportIfReady();
}

void CarDecalManager::ReportIfReady() {
    isReadyToRender = awaited.empty();
    if (isReadyToRender) OnReady();
}

void CarDecalManager::ReleaseImages() {
    for (auto& [decal, loader] : loaders) loader.ReleaseInstance();
    loaders.clear();
    awaited.clear();
}

void CarDecalManager::Update() {
    if (!isReadyToRender || renderState == DecalRenderState::NotDirty) return;
    const bool isAllDirty = std::exchange(renderState, DecalRenderState::NotDirty) == DecalRenderState::FullDirty;
    const bool hasDecals = !currentSlotData->decalList.empty();
    SetLiveryOn(hasDecals);
    if (!hasDecals && !finalRT) return;

    if (!decalMaterial) decalMaterial = New<Material>("Quenbrel/NewDecalShader");
    if (!copyToTextureMaterial) copyToTextureMaterial = New<Material>("Unlit/CopyTextureShader");
    if (renderMode == RenderMode::Edit) {
        if (isAllDirty || !previousRT) BakeLayers();
        Compose();
    } else {
        PaintAll();
        ReleaseImages();
    }
    finalRT->Resolve();
    for (const auto& material : materialsSetDecalTexture) material->SetTexture(CarPaintProperties::LiveryMap, finalRT);
    if (renderMode == RenderMode::SingleRender) decalMaterial = copyToTextureMaterial = nullptr;
}

RenderTarget& CarDecalManager::Cleared(Ref<RenderTarget>& layer, const char* name) {
    if (!layer) {
        layer = New<RenderTarget>(size, size, RenderTarget::Options{.depth = false, .mips = &layer == &finalRT});
        layer->name = name;
    }
    const Ref<RenderTarget> before = RenderTarget::Current();
    layer->Begin();
    layer->Clear(Color::Clear());
    if (before) before->Begin();
    return *layer;
}

void CarDecalManager::PaintAll() {
    RenderTarget& livery = Cleared(finalRT, "finalRT");
    for (const auto& decal : currentSlotData->decalList) Draw(*decal, livery);
}

void CarDecalManager::BakeLayers() {
    RenderTarget* layer = &Cleared(previousRT, "previousRT");
    RenderTarget& above = Cleared(nextRT, "nextRT");
    for (const auto& decal : currentSlotData->decalList) {
        if (decal == SelectedDecalData) layer = &above;
        else Draw(*decal, *layer);
    }
}

void CarDecalManager::Compose() {
    RenderTarget& livery = Cleared(finalRT, "finalRT");
    DrawOver(*previousRT, true, livery);
    if (SelectedDecalData) Draw(*SelectedDecalData, livery);
    DrawOver(*nextRT, true, livery);
}

void CarDecalManager::Draw(const DecalData& decal, RenderTarget& into) {
    if (!decal.RuntimeTexture) return;
    if (decal.decalSo->fullProjection) return DrawOver(*decal.RuntimeTexture, false, into);
    Project(decal, false, into);
    if (decal.isXSyncActive) Project(decal, true, into);
}

// In the frame of the car, so that it is as exact far from the origin as in the garage.
void CarDecalManager::Project(const DecalData& decal, bool mirrored, RenderTarget& into) {
    const Texture& image = *decal.RuntimeTexture;
    const Projector projector = ProjectorOf(decal.decalCameraData, mirrored);
    const Vector2 scale = decal.decalCameraData.Scale;
    decalMaterial->SetTexture("_DecalTexture0", decal.RuntimeTexture);
    decalMaterial->SetFloat("_DecalAspectRatio", static_cast<float>(image.Height() > 0 ? image.Width() / image.Height() : 0));
    decalMaterial->SetColor("_DecalColor", decal.hsvColorData.GetRGBColor());
    decalMaterial->SetVector("_DecalScale", {scale.x, scale.y, 0, 0});
    decalMaterial->SetVector("_CamForward", {projector.forward.x, projector.forward.y, projector.forward.z, 0});
    decalMaterial->SetFloat("_FlipTexture", decal.isFlippedOnXAxis == mirrored ? 1 : -1);
    for (const auto& [mesh, part, place] : MaterialsWithMeshData)
        Drawing::Draw(into, *mesh, part, *decalMaterial, 0, place, projector.view, projector.projection);
}

void CarDecalManager::DrawOver(Texture& image, bool isLayer, RenderTarget& into) {
    copyToTextureMaterial->SetFloat("_IsPremultiplied", isLayer);
    Drawing::Blit(image, into, *copyToTextureMaterial);
}
