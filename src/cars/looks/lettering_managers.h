// The managers of what is drawn and written on a car: its livery, and the text of its plates.
#pragma once

#include "cars/looks/apply_manager.h"
#include "engine/core/list.h"

class CarDecalManager;
class MeshRenderer;
class SceneObject;
class WorldText;

// Hands the body to the car's CarDecalManager, and is done when that has the images of the livery.
class SetDecalToMaterialCustomizationApplyManager : public CustomizationApplyManager_Base {
public:
    Ref<SceneObject> decalEditorMoveMeshColliderHolder;  // what the editor drags decals over
    List<Ref<MeshRenderer>> meshRenderers;               // that show the livery: of all levels of detail
    List<Ref<MeshRenderer>> lod0MeshRenderers;           // that it is projected onto
    std::string materialName;

    void OnDisableInit() override;

protected:
    void FindMaterialsAndSceneObjects() override;
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;

private:
    Ref<CarDecalManager> carDecalManager;
};

// Its dependency must be the manager that places the plates.
class PlateApplyManager : public CustomizationApplyManager_Base {
public:
    virtual void SetText(const CustomizationItem& item) = 0;  // an option of another kind changes nothing

protected:
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;
    List<Ref<WorldText>> PlateTexts() const;
};

class SetPlateTextCustomizationApplyManager : public PlateApplyManager {
public:
    void ApplyPreview(const std::string& text);  // while the player types; ApplyLastSavedCustomization ends it
    void SetText(const CustomizationItem& item) override;
};

class SetPlateTextColorCustomizationApplyManager : public PlateApplyManager {
public:
    void SetText(const CustomizationItem& item) override;
};
