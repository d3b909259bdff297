// Opens the choice of cars: those that the selected race allows, or all.
#pragma once

#include "ui/framework/buttons/button_base.h"

class CarDatabase_SO;
class PopUpReference;
class Race_SO_Base;

class SelectCarButtonFromCategoryView : public Button_Base {
public:
    bool openMultiplayerSelectionPopup = false;
    bool listAllAvailableCars = false;
    bool hideLockedCars = false;
    bool hidePopupOnDisable = false;  // the window closes with the screen

    static List<Ref<CarDatabase_SO>> GetAvailableCars(const Race_SO_Base& race);
    void OnEnableInit() override;
    void OnClick() override;
    void OnDisableInit() override;

private:
    const char* PopUpName() const;

    Ref<PopUpReference> popupReference;
};

class FilterCarButton : public Button_Base {};
