// The managers that change a car's shape: spoiler, plates, rims, camber.
#pragma once

#include "cars/looks/apply_manager.h"
#include "foundation/helpers/addressed_load.h"

class ChangeRimModelCustomizationItemProperties;
class CustomizationModel_SO;
class IDravikProxy;
class Material;
class MeshRenderer;

// The renderers of one part that can be swapped, one for each of its pieces or levels of detail.
struct LODMeshHolder {
    List<Ref<MeshRenderer>> meshRenderers;
};

// Loads the templates of an option, and is done when the last one has come. One that fails never comes.
class ModelLoadingApplyManager : public CustomizationApplyManager_Base {
public:
    void OnDisableInit() override;

protected:
    void ReleaseLoads();  // before each option
    void Load(const std::string& address, std::function<void(const Ref<SceneObject>&)> use);

private:
    List<AddressedLoadToMemoryHelper<SceneObject>> modelLoaderList;
    int loadedCount = 0;
};

// In every holder, each renderer gets the mesh of the model's entry of its number.
class ChangeModelCustomizationApplyManager : public ModelLoadingApplyManager {
public:
    List<LODMeshHolder> LODMeshHolders;
    bool replaceMaterials = false;

protected:
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;
};

// In every holder, each renderer gets a copy of the model's entry of its number as its child.
class InstantiateModelCustomizationApplyManager : public ModelLoadingApplyManager {
public:
    List<LODMeshHolder> LODMeshHolders;

    const List<Ref<SceneObject>>& GetInstantiatedObjects() const { return instantiatedObjects; }
    Transform* ReturnMainLODTransform() const override;
    void OnDisableInit() override;

protected:
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;

private:
    void DestroyCopies();
    List<Ref<SceneObject>> instantiatedObjects;
};

// Swaps meshes and materials of all four rims, and hands the materials to the manager of their colour.
class ChangeRimModelCustomizationApplyManager : public ModelLoadingApplyManager {
public:
    LODMeshHolder rearLeftLODMeshHolder, rearRightLODMeshHolder, frontLeftLODMeshHolder, frontRightLODMeshHolder;

    static int LevelCount(const CustomizationModel_SO& model, const LODMeshHolder& holder);
    void OnLoaded() override;

protected:
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;

private:
    void LoadWheel(const CustomizationModel_SO& model, const LODMeshHolder& holder);
    List<Ref<Material>> materials;
    bool keepMaterialFinish = false;
};

class SetCamberToCarCustomizationApplyManager : public CustomizationApplyManager_Base {
protected:
    void FindMaterialsAndSceneObjects() override;
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;

private:
    Ref<IDravikProxy> carDravikProxy;
};
