#pragma once

#include "cars/spawning/car_component_controller.h"
#include "foundation/helpers/addressed_load.h"

class DecalData;
class DecalSlotCustomizationItemProperties;
class Material;
class Mesh;
class RenderTarget;
class Texture;

// A part of a body that decals are projected onto.
struct MaterialWithMeshData {
    Ref<::Mesh> Mesh;
    int MeshIndex = 0;
    Matrix TransformationMatrix;  // into the frame of the car
};

// Paints the decals of a livery into the one texture that the body's materials show, whenever it is out of date and all
// images are there. The texture's colours are multiplied by their alpha.
class CarDecalManager : public Component, public ICarComponent {
public:
    enum class RenderMode {
        Edit,         // what lies below and above the selected decal is kept, so that dragging it costs little
        Fast,         // in menus
        SingleRender  // in races: only the texture is kept
    };
    enum class DecalRenderState { NotDirty = 1, SelectedDirty, FullDirty };

    Ref<DecalData> SelectedDecalData;  // in the editor
    Event<> OnReady;                   // all images that were asked for are there
    bool isReadyToRender = false;

    void SetMeshData(List<MaterialWithMeshData> meshes, List<Ref<Material>> materials);
    void SetSlot(const Ref<DecalSlotCustomizationItemProperties>& slot);
    const Ref<DecalSlotCustomizationItemProperties>& SlotData() const { return currentSlotData; }
    const Ref<RenderTarget>& Livery() const { return finalRT; }  // none until there was something to paint
    void SetLiveryOn(bool on);

    // For the editor, which changes the slot's list itself and then tells what is out of date.
    void EnableEditMode();
    void LoadSlotDecals();
    void AddDecal(const Ref<DecalData>& decal);
    void RemoveDecal(const Ref<DecalData>& decal);
    void SetRenderState(DecalRenderState state) { renderState = std::max(renderState, state); }
    DecalRenderState RenderState() const { return renderState; }

    bool IsRaceSceneOnly() const override { return false; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void Update();

private:
    void ReleaseImages();
    void ReportIfReady();
    RenderTarget& Cleared(Ref<RenderTarget>& layer, const char* name);  // made if it is not there
    void PaintAll();
    void BakeLayers();
    void Compose();
    void Draw(const DecalData& decal, RenderTarget& into);
    void Project(const DecalData& decal, bool mirrored, RenderTarget& into);
    void DrawOver(Texture& image, bool isLayer, RenderTarget& into);

    RenderMode renderMode = RenderMode::Fast;
    DecalRenderState renderState = DecalRenderState::NotDirty;
    int size = 1024;  // of the textures, in pixels
    Ref<DecalSlotCustomizationItemProperties> currentSlotData;
    List<MaterialWithMeshData> MaterialsWithMeshData;
    List<Ref<Material>> materialsSetDecalTexture;
    std::map<Ref<DecalData>, AddressedLoadToMemoryHelper<Texture>> loaders;
    List<Ref<DecalData>> awaited;
    Ref<RenderTarget> finalRT, previousRT, nextRT;
    Ref<Material> decalMaterial, copyToTextureMaterial;
};
