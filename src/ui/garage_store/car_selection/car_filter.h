// Narrows the choice of cars for a race down to some makers, or to the player's own.
#pragma once

#include "cars/catalogue/car_identity.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class GridLayoutGroup;
class Label;
class Picture;
class RaceSelectCarPopUp;
class SelectCarButton;
class Toggle;

struct CarFilter {
    bool ownedOnly = false;
    List<CarManufacturer> manufacturers;  // none: all
};

// Stands beside the list, and remembers the filter that was confirmed last.
class CarFilterController : public ElementBase {
public:
    Ref<SceneObject> noResultContainer;
    Ref<SceneObject> raceButton;  // is hidden while no car matches
    Ref<GridLayoutGroup> gridLayoutGroup;

    void Init(List<Ref<SelectCarButton>> buttons, const Ref<RaceSelectCarPopUp>& popUp);  // without a filter; the choice stays
    void ResetFilter() { ApplyFilter({}); }
    void OpenFilterPopUp();
    void ApplyFilter(CarFilter filter);

private:
    void ShowMatches();
    void SelectCar();

    List<Ref<SelectCarButton>> carButtons, activeCarButtons;
    CarFilter lastFilter;
    Ref<RaceSelectCarPopUp> selectCarPopUp;
};

// One maker.
class AllCarStoreManufacturerHighlightedSetterButton : public ElementBase {
public:
    Ref<Picture> brandIImage;
    Ref<Label> brandNameText;
    Ref<Toggle> toggle;
    CarManufacturer carManufacturer = CarManufacturer::GENERIC;
    Event<bool> OnValueChangedEvent;  // its listeners are dropped when it is disabled

    void Init(CarManufacturer maker);
    bool isToggleOn() const;
    void SetToggleExternally(bool on);
    void OnDisableInit() override;

private:
    void OnValueChanged(bool on) { OnValueChangedEvent(on); }
};

class CarFilterPopUpData : public Object {
public:
    CarFilter lastFilter;
    Handler<CarFilter> ApplyAction;
};

// Nothing is applied before Done.
class CarFilterPopup : public PopUpOf<CarFilterPopUpData> {
public:
    Ref<Transform> carManufacturerParent;
    Ref<Toggle> ownedToggle;
    Ref<AllCarStoreManufacturerHighlightedSetterButton> allCarStoreManufacturerSetterButtonPrefab;

    void OnDoneClicked();
    void ResetFilter() { LoadLastFilter({}); }
    void OnBrandToggleValueChanged(bool on);  // off: all makers go off
    List<CarManufacturer> GetSelectedBrandTogglesIntoCollection() const;
    int GetActiveToggleCount() const { return GetSelectedBrandTogglesIntoCollection().Count(); }
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void LoadLastFilter(const CarFilter& filter);

    List<Ref<AllCarStoreManufacturerHighlightedSetterButton>> brandToggles;
};
