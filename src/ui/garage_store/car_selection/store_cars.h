// The garage's list of all cars. Choosing one of the player's makes it the active one; any other stands on the pad to be bought.
#pragma once

#include "foundation/types/cars.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/garage_store/upgrade/car_info.h"

class CarBuyButton;
class CarWhereToGetButton;
class MainMenuVariables_SO;
class ScrollView;
class Toggle;
class ToggleGroup;

enum class ClassToggleEnum { ClassToggle, AllToggle, OwnedToggle, LockedToggle };

class MyCarsCarClassSelectToggle : public ElementBase {
public:
    using Selected = Handler<CarClass, ClassToggleEnum>;

    ClassToggleEnum classToggleEnum = ClassToggleEnum::ClassToggle;
    Ref<Toggle> toggle;
    Ref<Label> classText;     // these two only for a class
    Ref<Graphic> classImage;
    Ref<Label> captionText;   // may be empty; is seen while it is chosen
    std::string captionTerm;  // for a class with the place X

    void Init(const Ref<ToggleGroup>& group, Selected selected, CarClass ofClass);
    void SetSelected(bool on);  // tells nobody

private:
    void SetCaptionVisible(bool visible);
    void OnToggleClicked(bool on);

    CarClass carClass = CarClass::D;
    Selected OnCarClassSelected;
};

class MyCarsCarSelectToggle : public ElementBase {
public:
    using Selected = std::function<void(Ref<CarDatabase_SO>)>;  // none: the car becomes the active one

    Ref<Toggle> toggle;
    CarInfoBaseUI carInfoBaseUI;
    Ref<SceneObject> lockIcon;  // may be empty
    Ref<CarDatabase_SO> carDatabaseSo;

    void Init(const Ref<CarDatabase_SO>& car, const Ref<ToggleGroup>& group, Selected selected);
    void SetLockIcon();
    void SetSelected(bool on);  // tells nobody
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnToggleClicked(bool on);

    Selected OnCarSelected;
};

class StoreCarsViewManager : public ViewManagerBase {
public:
    Ref<MainMenuVariables_SO> mainMenuVariables_SO;
    Ref<MyCarsCarSelectToggle> myCarsCarSelectToggle;  // a template
    Ref<Transform> toggleParentTransform;
    Ref<ToggleGroup> toggleGroup, carClassToggleGroup;
    List<Ref<MyCarsCarClassSelectToggle>> myCarsCarClassSelectToggles;  // all, owned, locked, then D to S
    Ref<CarUI_ElementBase> carInfoUI, carSpecStatsUI;
    Ref<CarBuyButton> carBuyButton;
    Ref<CarWhereToGetButton> carWhereToGetButton;
    Ref<SceneObject> noResultContainer;  // may be empty; is shown while no car passes the filter
    Ref<SceneObject> storeBackground;    // may be empty; is hidden meanwhile

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCarClassSelected(CarClass carClass, ClassToggleEnum kind);
    bool IsInActiveFilter(const Ref<CarDatabase_SO>& car) const;
    bool RebuildCarList();  // true: it has chosen another car
    void OnCarSelected(Ref<CarDatabase_SO> car);
    void RefreshSelectedToggle();
    void RefreshSelectedCarViews();
    void OnCarBought();

    List<Ref<MyCarsCarSelectToggle>> spawnedToggles;
    Ref<CarDatabase_SO> selectedCar;
    bool isRebuildingList = false;
    CarClass activeCarClass = CarClass::D;
    ClassToggleEnum activeFilter = ClassToggleEnum::AllToggle;
};
