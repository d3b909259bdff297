// The active car, as the screens that restyle it reach it.
#pragma once

#include "foundation/events/hubs.h"
#include "foundation/types/cars.h"
#include "ui/framework/core/ui_events.h"

class CarCustomizationManager;
class CarDatabase_SO;
class CustomizationApplyManager_Base;
class CustomizationItem;
class Transform;

namespace UiHub = Quenbrel::UI::EventManager;

class EditedCar {
public:
    static Ref<CarDatabase_SO> Data();

    // These are empty until it stands on its pad.
    static Ref<Transform> Place();
    static Ref<CarCustomizationManager> Looks();
    static Ref<CustomizationApplyManager_Base> ManagerOf(CustomizationType type);  // also for a type that it does not offer

    static void Preview(CustomizationApplyManager_Base& manager, const Ref<CustomizationItem>& item);  // and tells the hub
    static bool ShowSaved(const Ref<CustomizationApplyManager_Base>& manager);  // tells nobody; false: nothing had to change
    static void Save();
};
