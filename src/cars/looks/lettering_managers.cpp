#include "cars/looks/lettering_managers.h"

#include "cars/looks/customization_options.h"
#include "cars/looks/model_managers.h"
#include "cars/paint/car_decal_manager.h"
#include "cars/paint/car_material_name.h"
#include "engine/render/mesh_filter.h"
#include "engine/ui/world_text.h"

using LiveryApplier = SetDecalToMaterialCustomizationApplyManager;

DESCRIBE(SetDecalToMaterialCustomizationApplyManager) {
    FIELD(decalEditorMoveMeshColliderHolder);
    FIELD(meshRenderers);
    FIELD(lod0MeshRenderers);
    FIELD(materialName);
}
DESCRIBE(SetPlateTextCustomizationApplyManager) {}
DESCRIBE(SetPlateTextColorCustomizationApplyManager) {}

void LiveryApplier::FindMaterialsAndSceneObjects() {
    const auto isBody = [&](const Ref<Material>& material) { return CarMaterialName::Matches(material->name, materialName); };
    List<MaterialWithMeshData> meshes;
    for (const auto& renderer : lod0MeshRenderers)
        for (int part = 0; part < renderer->SharedMaterials().Count(); ++part)
            if (isBody(renderer->SharedMaterial(part)))
                meshes.push_back({renderer->Get<MeshFilter>()->SharedMesh(), part,
                                  carTransform->World().Inverse() * renderer->transform->World()});
    List<Ref<Material>> materials;
    for (const auto& renderer : meshRenderers)
        std::ranges::copy_if(renderer->SharedMaterials(), std::back_inserter(materials), isBody);
    carDecalManager = carTransform->Get<CarComponentController>()->GetCarComponent<CarDecalManager>();
    carDecalManager->SetMeshData(std::move(meshes), std::move(materials));
}

void LiveryApplier::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    carDecalManager->OnReady -= Bind<&LiveryApplier::OnLoaded>(this);
    carDecalManager->OnReady += Bind<&LiveryApplier::OnLoaded>(this);
    carDecalManager->SetSlot(item->PropertiesAs<DecalSlotCustomizationItemProperties>());
}

void LiveryApplier::OnDisableInit() {
    CustomizationApplyManager_Base::OnDisableInit();
    if (carDecalManager) carDecalManager->OnReady -= Bind<&LiveryApplier::OnLoaded>(this);
}

void PlateApplyManager::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    SetText(*item);
    OnLoaded();
}

List<Ref<WorldText>> PlateApplyManager::PlateTexts() const {
    List<Ref<WorldText>> texts;
    if (const auto plates = dependencyManagerBeforeLoad.As<InstantiateModelCustomizationApplyManager>())
        for (const auto& plate : plates->GetInstantiatedObjects())
            if (const auto text = plate->GetInChildren<WorldText>(true)) texts.push_back(text);
    return texts;
}

void SetPlateTextCustomizationApplyManager::ApplyPreview(const std::string& text) {
    for (const auto& written : PlateTexts()) written->SetText(text);
}

void SetPlateTextCustomizationApplyManager::SetText(const CustomizationItem& item) {
    if (const auto option = item.PropertiesAs<ChangeTextCustomizationItemProperties>()) ApplyPreview(option->plateText);
}

// Letters that would vanish on their sheet take the colour of the band beside them.
static Color Readable(Color letters, const Transform& plate) {
    const auto colorOf = [&](const char* part) {
        return plate.Find(part)->object->Get<Renderer>()->OwnColor().value_or(Color::White());
    };
    const Color sheet = colorOf("Sheet");
    const float apart = std::abs(sheet.r - letters.r) + std::abs(sheet.g - letters.g) + std::abs(sheet.b - letters.b);
    return apart < 0.2f ? colorOf("Band") : letters;
}

void SetPlateTextColorCustomizationApplyManager::SetText(const CustomizationItem& item) {
    if (const auto option = item.PropertiesAs<ColorCustomizationItemProperties>())
        for (const auto& written : PlateTexts()) written->SetColor(Readable(option->GetColor(), *written->transform->Parent()));
}
