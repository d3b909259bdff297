#pragma once

#include "engine/events/event.h"
#include "foundation/init/hooks.h"
#include "foundation/types/cars.h"

class CarCustomizationManager;
class CustomizationGroup;
class CustomizationItem;
class Transform;

// Shows the options of one type on a car object. A change may take frames; it ends in OnLoaded.
class CustomizationApplyManager_Base : public Object, public IMonoInit {
public:
    // It waits for the manager of another type, and applies its option anew after each change of that one.
    bool hasDependency = false;
    CustomizationType dependencyCustomizationType = CustomizationType::BodyColor;

    CustomizationType customizationType = CustomizationType::BodyColor;  // these two are set by the owner
    Ref<CarCustomizationManager> carCustomizationManager;

    bool isInited = false;
    Ref<Transform> carTransform;
    Ref<CustomizationGroup> customizationGroup;
    Ref<CustomizationApplyManager_Base> dependencyManagerBeforeLoad;
    Ref<CustomizationItem> LastAppliedItem;  // or previewed
    bool IsApplyOnProgress = false;
    Event<> CustomizationLoaded;  // after each change

    void DealWithFirstInit(Transform* car, const Ref<CustomizationGroup>& group);
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void ApplySelectedCustomization(const Ref<CustomizationItem>& item);  // with its companions; nothing is saved
    void ApplyLastSavedCustomization();                                   // the last applied one again
    void ResetToSavedCustomization();
    virtual void OnLoaded();
    virtual Transform* ReturnMainLODTransform() const { return nullptr; }  // for the garage's camera to aim at

protected:
    virtual void FindMaterialsAndSceneObjects() {}
    virtual void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) = 0;

private:
    void ListenToDependency();
    void OnDependencyLoaded();
    void ApplyUnlessWaiting();
};
