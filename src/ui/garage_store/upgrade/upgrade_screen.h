// Where the active car's four lines are raised: one main view, and a view for each line that says which one is meant.
// It only asks for upgrades, and redraws when the hub tells of them.
#pragma once

#include "ui/framework/buttons/button_base.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/garage_store/upgrade/car_info.h"

class CarSpecStatsUI;
class CarStatSlidersUI;
class PerformancePartsManagerUI;
class UpgradeCarButton;
class UpgradeTypeButton;

class UpgradeViewManager : public ViewManagerIuPdate {
public:
    List<Ref<CarUI_ElementBase>> carUIs;  // are given the active car
    Ref<SceneObject> upgradeButton;       // all that goes when the line is full
    // Each of these may be empty.
    Ref<Label> nextVPText, nextLevelText;
    Ref<SceneObject> upgradeAvailableText, maxedButton;
    Ref<CarSpecStatsUI> carSpecStatsUI;
    std::string upgradeToTerm = "UPGRADE/UPGRADE_TO_X", upgradingToTerm = "UPGRADE/UPGRADING_TO_X";

    void SetActiveUpgradeType(CarUpgradeType type);
    void BackFromUpgrade();
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void DrawButtonArea();
    void DrawGain();

    CarUpgradeType _activeCarUpgradeType{};
    Subscriptions subscriptions{this};
};

class UpgradeSubUIViewManager : public ViewManagerBase {
public:
    CarUpgradeType carUpgradeType{};
    Ref<UpgradeCarButton> upgradeCarButton;
    Ref<CarStatSlidersUI> carStatSlidersUI;  // may be empty
    Ref<UpgradeTypeButton> upgradeTypeButton;
    Ref<PerformancePartsManagerUI> performancePartsManagerUI;
    Ref<UpgradeViewManager> upgradeViewManager;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void ShowAnew() override;

private:
    void ShowLine();
};

// Leads from a race to the upgrades: of the car that was chosen for it, if that is the player's own.
class UpgradeRaceCarButton : public Button_Base {
public:
    void OnEnableInit() override;
    void OnClick() override;
};

// The game recommends no vehicle points on this screen: the box hides itself.
class RecommendedVpBox : public CarUI_ElementBase {
public:
    void OnEnableInit() override;
    void SetActiveCarValues() override {}
};

// The screen stays on its line after an upgrade, so there is nothing for it to do.
class EnableLowestUpgradeTypeOnUpgrade : public ElementBase {};
