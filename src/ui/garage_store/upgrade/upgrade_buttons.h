// The buttons of the upgrade screen: one that buys the next level, and one for each line.
#pragma once

#include "ui/garage_store/upgrade/car_info.h"

class Button;
class ButtonWithPrice;
class CanvasGroup;
class CounterTimeTextSetter;
class LocalizedText;
class RectTransform;
class Sequence;
class SkipCooldownButton;
class UnbiasedTimerNewUI;
class UpgradeTypeButtonPerformancePartNotificationUI;
class UpgradeVariable;

// While the line's timer runs it makes room for the countdown and the button that skips it.
class UpgradeCarButton : public CarUI_ElementBase {
public:
    Ref<ButtonWithPrice> buttonWithPrice;
    Ref<UnbiasedTimerNewUI> unbiasedTimerProxyWithUpgradeVariable;
    Ref<SkipCooldownButton> skipCooldownButton;
    Ref<CounterTimeTextSetter> counterTimer;  // its parent is hidden with it

    void SetActiveUpgradeType(CarUpgradeType type);
    void FirstInit() override;
    void OnEnableInit() override;
    void SetActiveCarValues() override;

private:
    UpgradeVariable& Line() const;
    void OnClick();
    void Buy();

    CarUpgradeType activeUpgradeType{};
    Ref<Button> button;
};

// Shows how far its line is. The flow hears its click, and changes the view.
class UpgradeTypeButton : public CarUI_ElementBase {
public:
    CarUpgradeType upgradeType{};
    Ref<Button> button;
    Ref<Label> localizedName, levelText;
    Ref<LocalizedText> levelTextParams;  // may be empty; has the place X
    List<Ref<Picture>> levelDots;
    Ref<Sprite> levelDotFilledSprite, levelDotEmptySprite;

    // The badges; each may be empty.
    Ref<Picture> notificationIcon;
    Ref<Sprite> notificationSprite, fullSprite;
    Color colorForUnfinishedStages, colorForFinishedStages;
    Ref<UpgradeTypeButtonPerformancePartNotificationUI> ppNotificationUI;  // a spare part would fit

    // What draws the eye; each may be empty.
    Ref<RectTransform> availableArrow;  // on the cheapest line, if he can pay for it
    Ref<CanvasGroup> nextLevelGlow;
    float nextLevelGlowDuration = 0.8f;   // s, there and back
    float availableArrowBobDistance = 3;  // units

    // The chosen line has a frame; without one, other colours.
    Ref<SceneObject> selectedFrame;
    Ref<Graphic> backgroundImage;
    Ref<Picture> iconImage;
    Color selectedBackgroundColor, unselectedBackgroundColor;
    Ref<Sprite> selectedIconSprite, unselectedIconSprite;
    Color selectedTextColor, unselectedTextColor, selectedLevelTextColor, unselectedLevelTextColor;

    static std::optional<CarUpgradeType> CheapestAffordableLine(const CarDatabase_SO& car);  // of equal ones the first
    void SetColors(bool selected);
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetActiveCarValues() override;

private:
    void OnClick();
    void ShowPartBadge();
    void SetNextLevelGlow(int dot);  // -1: none

    Ref<Sequence> nextLevelGlowTween;
    Vector2 availableArrowStartPosition;
};
