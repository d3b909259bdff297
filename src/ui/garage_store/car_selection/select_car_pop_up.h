// The windows in which the player chooses a car: his own first, the strongest first.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_base.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/garage_store/car_selection/select_car_pop_up_data.h"
#include "ui/garage_store/upgrade/car_info.h"

class CarFilterController;
class CarSpecStatsUI;
class DifficultyUI;
class LocalizedText;
class RaceButton;
class RecommendedVPUI;
class RectTransform;
class RequirementUI;
class ScrollView;
class SelectCarPopUp;
class ViewComponentDisabler;

// A click chooses the car, or tells where to get it.
class SelectCarButton : public Button_Base {
public:
    CarInfoBaseUI carInfoBaseUI;
    Ref<DifficultyUI> difficulty;  // may be empty
    Ref<Graphic> lockBgImage, lockIcon;
    Ref<SceneObject> discountAnimsParent;  // may be empty
    Ref<CarDatabase_SO> carDatabase;

    void SetData(const Ref<SelectCarPopUp>& popUp, const Ref<CarDatabase_SO>& car);
    void SetDifficultyUI(const Ref<Race_SO_Base>& race, const Ref<RaceCategoryListHolder_SO>& series, bool show);
    void SetDiscountAnimations(bool enable);
    void SetLockVisuals();
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;

private:
    Ref<SelectCarPopUp> selectCarPopUp;
};

class SelectCarPopUp : public PopUpOf<SelectCarPopUpData> {
public:
    Ref<SelectCarButton> selectCarButtonPrefab;
    Ref<RectTransform> spawnContent;
    Ref<ScrollView> scrollRect;
    Ref<Label> headerText;
    Ref<LocalizedText> noCarGO;  // has the place X
    Ref<RectTransform> selectedCarOutline;
    Ref<ViewComponentDisabler> viewComponentDisabler;  // may be empty
    float scrollToCarYOffset = 0;                      // units above the chosen car at which the list stops ...
    float previousRowPeek = 25;                        // ... and so many more where there is a row above it
    List<Ref<SelectCarButton>> selectCarButtons;
    Event<Ref<CarDatabase_SO>> OnSelectedCarDatabaseChanged;

    const Ref<CarDatabase_SO>& SelectedCarDatabase() const { return _selectedCarDatabase; }
    void SetSelectedCarDatabase(Ref<CarDatabase_SO> car);  // always tells
    virtual void OnActiveCarChanged(Ref<CarDatabase_SO> car);
    bool IsSelectableInList(const Ref<CarDatabase_SO>& car) const;  // it is listed, and the player's
    void SnapToSelectedCar();
    void SelectActiveCarByNeedUpgrade();  // the strongest that the race would take, were it not for its vehicle points

    void OnEnableInit() override;
    void OnEnableInitAfterShow() override;
    void OnDisableInit() override;

protected:
    virtual void UpdateOutline();
    virtual List<Ref<CarDatabase_SO>> GetPreferredCars() const;

private:
    void SetValues();
    void SpawnButtons(const List<Ref<CarDatabase_SO>>& cars);
    Ref<SelectCarButton> ButtonOf(const Ref<CarDatabase_SO>& car) const;
    Ref<CarDatabase_SO> InitialCar() const;
    void ScrollToSelectedCar();

    Ref<CarDatabase_SO> _selectedCarDatabase;
    Ref<SelectCarButton> selectedCarButton;
    Subscriptions subscriptions{this};
};

// Each choice is at once the car of the next race.
class RaceSelectCarPopUp : public SelectCarPopUp {
public:
    Ref<Button> startRaceButton;  // closes it
    // Each of these may be empty.
    Ref<RaceButton> raceButton;
    Ref<RequirementUI> requirementUI;  // is seen while no car of the player's qualifies
    Ref<SceneObject> needUpgradeButton;  // likewise, where the race asks for vehicle points
    Ref<CarInfoUI> carInfoUI;
    Ref<CarSpecStatsUI> carSpecStatsUI;
    Ref<CarFilterController> carFilterController;
    Ref<SceneObject> recomendedVPHolder;
    List<Ref<RecommendedVPUI>> recommendedVPUIs;  // D to S

    void OnActiveCarChanged(Ref<CarDatabase_SO> car) override;
    void SetRecommendedVPUIs();
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    List<Ref<CarDatabase_SO>> GetPreferredCars() const override;

private:
    List<Ref<ElementBase>> Parts() const;
    void SetCarInfo(const Ref<CarDatabase_SO>& car);
    void OnClickStartRaceButton();
};
