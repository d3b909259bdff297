#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/framework/core/view_manager_base.h"

class CarCustomizationManager;
class CarDatabase_SO;
class CustomizationApplyManager_Base;
class CustomizationGroup;
class CustomizationItem;

// A page of the customization screen, for one type. From its first showing until the whole screen closes it hears what the
// cart buys and drops, also while another page is shown.
class CustomizationSubViewManager : public ViewManagerIuPdate {
public:
    CustomizationType customizationType = CustomizationType::BodyColor;
    CustomizationCamState camState = CustomizationCamState::BodyColor;

    virtual void OnCustomizationPanelClosed();
    virtual void SetCustomizationItemToSavedItemByCustomizationType(CustomizationType type);
    virtual void SetCustomizationItemToSavedItemFromPurchase(Ref<CustomizationItem> item);

    void OnEnableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    virtual void OnActiveCarChanged() {}  // also when the car comes to its pad only after the page was shown
    virtual void OnItemPurchased(const Ref<CustomizationItem>& item);
    virtual void OnItemApplied(const Ref<CustomizationItem>& item);

    void Apply(const Ref<CustomizationItem>& item);  // unless the car wears it

    Ref<CarDatabase_SO> activeCar;
    Ref<CarCustomizationManager> carCustomizationManager;
    Ref<CustomizationApplyManager_Base> customizationApplyManager;  // these two are empty for a type that the car lacks
    Ref<CustomizationGroup> customizationGroup;
    Subscriptions untilPanelCloses{this};

private:
    void FollowActiveCar();
    void GetManagers();
};

class EmptyCustomizationSubViewManager : public CustomizationSubViewManager {};
