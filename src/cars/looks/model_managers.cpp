#include "cars/looks/model_managers.h"

#include "cars/looks/car_customization_manager.h"
#include "cars/looks/color_managers.h"
#include "cars/looks/customization_options.h"
#include "cars/spawning/car_component_controller.h"
#include "cars/spawning/dravik_proxy.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "foundation/events/car_system.h"

using ModelPlacer = InstantiateModelCustomizationApplyManager;
using RimChanger = ChangeRimModelCustomizationApplyManager;

DESCRIBE(LODMeshHolder) { FIELD(meshRenderers); }
DESCRIBE(ChangeModelCustomizationApplyManager) {
    FIELD(LODMeshHolders);
    FIELD(replaceMaterials);
}
DESCRIBE(InstantiateModelCustomizationApplyManager) { FIELD(LODMeshHolders); }
DESCRIBE(ChangeRimModelCustomizationApplyManager) {
    FIELD(rearLeftLODMeshHolder);
    FIELD(rearRightLODMeshHolder);
    FIELD(frontLeftLODMeshHolder);
    FIELD(frontRightLODMeshHolder);
}
DESCRIBE(SetCamberToCarCustomizationApplyManager) {}

namespace {

const List<std::string>& AddressesOf(const CustomizationItem& item) {
    return item.PropertiesAs<ChangeModelCustomizationItemProperties>()->modelSO->modelReferenceList;
}

void ShowModel(MeshRenderer& renderer, const SceneObject& model, bool withMaterials) {
    renderer.Get<MeshFilter>()->SetSharedMesh(model.Get<MeshFilter>()->SharedMesh());
    if (withMaterials) renderer.SetSharedMaterials(model.Get<MeshRenderer>()->SharedMaterials());
}

}  // namespace

void ModelLoadingApplyManager::OnDisableInit() {
    CustomizationApplyManager_Base::OnDisableInit();
    ReleaseLoads();
}

void ModelLoadingApplyManager::ReleaseLoads() {
    for (auto& load : modelLoaderList) load.ReleaseInstance();
    modelLoaderList.clear();
    loadedCount = 0;
}

void ModelLoadingApplyManager::Load(const std::string& address, std::function<void(const Ref<SceneObject>&)> use) {
    const auto onArrival = [this, use = std::move(use)](AssetLoad& load) {
        use(load.Result<SceneObject>());
        if (++loadedCount == modelLoaderList.Count()) OnLoaded();
    };
    modelLoaderList.emplace_back(address, Handler<AssetLoad&>(carCustomizationManager, onArrival));
}

void ChangeModelCustomizationApplyManager::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    ReleaseLoads();
    const List<std::string>& addresses = AddressesOf(*item);
    for (size_t entry = 0; entry < addresses.size(); ++entry)
        Load(addresses[entry], [this, entry](const Ref<SceneObject>& model) {
            for (const LODMeshHolder& holder : LODMeshHolders) ShowModel(*holder.meshRenderers[entry], *model, replaceMaterials);
        });
}

void ModelPlacer::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    DestroyCopies();
    for (const LODMeshHolder& holder : LODMeshHolders)
        for (const auto& place : holder.meshRenderers)
            if (place->transform->ChildCount() > 0) Destroy(place->transform->Child(0)->object);  // what the template has there
    ReleaseLoads();
    const List<std::string>& addresses = AddressesOf(*item);
    for (size_t entry = 0; entry < addresses.size(); ++entry)
        Load(addresses[entry], [this, entry](const Ref<SceneObject>& model) {
            for (const LODMeshHolder& holder : LODMeshHolders) {
                const MeshRenderer& place = *holder.meshRenderers[entry];
                instantiatedObjects.push_back(Clone(model, place.transform));
                // Cameras that picture only the car choose by layer.
                for (const auto& part : instantiatedObjects.back()->GetAllInChildren<Transform>(true))
                    part->object->layer = place.object->layer;
            }
        });
}

void ModelPlacer::DestroyCopies() {
    for (const auto& copy : std::exchange(instantiatedObjects, {})) Destroy(copy);
}

void ModelPlacer::OnDisableInit() {
    ModelLoadingApplyManager::OnDisableInit();
    DestroyCopies();
}

Transform* ModelPlacer::ReturnMainLODTransform() const {
    const bool hasOne = !LODMeshHolders.empty() && !LODMeshHolders[0].meshRenderers.empty();
    return hasOne ? LODMeshHolders[0].meshRenderers[0]->transform : nullptr;
}

int RimChanger::LevelCount(const CustomizationModel_SO& model, const LODMeshHolder& holder) {
    return std::min(model.modelReferenceList.Count(), holder.meshRenderers.Count());
}

void RimChanger::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    const auto& rims = *item->PropertiesAs<ChangeRimModelCustomizationItemProperties>();
    ReleaseLoads();
    materials.clear();
    keepMaterialFinish = rims.keepMaterialFinish;
    LoadWheel(*rims.rearLeftModelSO, rearLeftLODMeshHolder);
    LoadWheel(*rims.rearRightModelSO, rearRightLODMeshHolder);
    LoadWheel(*rims.frontLeftModelSO, frontLeftLODMeshHolder);
    LoadWheel(*rims.frontRightModelSO, frontRightLODMeshHolder);
}

// The model's last level also stands for those that it lacks.
void RimChanger::LoadWheel(const CustomizationModel_SO& model, const LODMeshHolder& holder) {
    const auto levels = static_cast<size_t>(LevelCount(model, holder));
    for (size_t level = 0; level < levels; ++level) {
        const size_t end = level + 1 == levels ? holder.meshRenderers.size() : level + 1;
        Load(model.modelReferenceList[level], [this, &holder, level, end](const Ref<SceneObject>& rim) {
            for (size_t i = level; i < end; ++i) {
                ShowModel(*holder.meshRenderers[i], *rim, true);
                for (const auto& own : holder.meshRenderers[i]->OwnMaterials()) materials.push_back(own);
            }
        });
    }
}

void RimChanger::OnLoaded() {
    const auto colors = carCustomizationManager->rimColor.As<SetColorToMaterialWithLODCustomizationApplyManager>();
    if (colors) colors->SetMaterials(materials, keepMaterialFinish);
    ModelLoadingApplyManager::OnLoaded();
}

void SetCamberToCarCustomizationApplyManager::FindMaterialsAndSceneObjects() {
    carDravikProxy = carTransform->Get<CarComponentController>()->GetCarComponent<IDravikProxy>();
}

void SetCamberToCarCustomizationApplyManager::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    if (carDravikProxy) {
        const auto& camber = *item->PropertiesAs<CamberCustomizationItemProperties>();
        carDravikProxy->SetDravik_CamberAngleFrontAxis(camber.frontCamber);
        carDravikProxy->SetDravik_CamberAngleRearAxis(camber.rearCamber);
        Quenbrel::CarSystem::EventManager::EnableAndDisableDravikCarControllerFor1Frame();
    }
    OnLoaded();
}
