// Pages that list the options of a type.
#pragma once

#include "ui/garage_store/customization/sub_view.h"

class CustomizationToggle;
class ParticleSystem;
class ToggleGroup;

// A click tries an option on. One that the player owns stays on the car; any other goes into the cart.
class CustomizationSubViewWithToggleManager : public CustomizationSubViewManager {
public:
    Ref<CustomizationToggle> customizationToggle;  // template
    Ref<Transform> toggleParentTransform;
    Ref<ToggleGroup> toggleGroup;
    CustomizationItemShowFilter itemShowFilter = CustomizationItemShowFilter::All;

    List<Ref<CustomizationToggle>> CustomizationToggleList;

    void OnCustomizationPanelClosed() override;
    void OnEnableInit() override;

protected:
    virtual Transform* GetParent(const CustomizationItem&) const { return toggleParentTransform.Get(); }

    void OnActiveCarChanged() override;
    void OnItemPurchased(const Ref<CustomizationItem>& item) override;
    void OnItemApplied(const Ref<CustomizationItem>& item) override;

private:
    bool IsListed(const Ref<CustomizationItem>& item) const;
    Ref<CustomizationToggle> ToggleOf(const Ref<CustomizationItem>& item) const;
    void CreateToggleButtons();  // those that are missing
    void DestroyToggleButtons();
    void OnApplyCustomizationItem(Ref<CustomizationItem> item);
    void OnCustomizationApplied(Ref<CarDatabase_SO>, Ref<CustomizationItem> item, CustomizationType);
    void SelectApplied();
    void RevealApplied() const;
};

// The options stand in groups, with a line between them.
class CustomizationGroupedSubViewManager : public CustomizationSubViewWithToggleManager {
public:
    List<Ref<Transform>> holders;       // one for each group
    List<Ref<SceneObject>> delimiters;  // one less

protected:
    virtual int GetGroupEnum(const CustomizationItem& item) const = 0;

    Transform* GetParent(const CustomizationItem& item) const override { return holders[GetGroupEnum(item)].Get(); }
    void OnActiveCarChanged() override;

private:
    void ShowHideSceneObjects();
};

// Its groups are those of ColorMaterialType.
class BodyColorCustomizationSubViewManager : public CustomizationGroupedSubViewManager {
    int GetGroupEnum(const CustomizationItem& item) const override;
};

// While it is shown, the rear wheels spin and smoke.
class SmokeColorCustomizationSubViewManager : public CustomizationSubViewWithToggleManager {
public:
    float xAngle = 1200, yAngle = 0, zAngle = 0;  // degrees per second

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnActiveCarChanged() override;
    void StartSmoke();
    void EnableSmokeParticles(bool on);
    static void SetMaxParticle(const List<Ref<ParticleSystem>>& systems, int count);

    List<Ref<ParticleSystem>> wheelSmokeTireParticlesInGarageForSmokeColor, wheelSmokeMainParticlesInGarageForSmokeColor;
    List<Ref<Transform>> rearWheelModels;
};
