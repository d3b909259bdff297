#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"

class Button;
struct ButtonMessage;
class MultiTweenAnimationController;
class View;
class WinLoseUI_Base;

// The results of a race. Everything that they show has been paid before.
class GameOverUIView : public ViewManagerIuPdate {
public:
    Ref<MultiTweenAnimationController> multiTweenAnimationController;  // how it comes in
    Ref<WinLoseUI_Base> winLoseUIBase;
    Ref<Button> homeButton;  // Back presses it
    List<Ref<Button>> mainButtons;  // keys and pads begin at the first of these that can be used

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    static void LogEconomy();
    static bool DealWithRateUsPopup();  // whether it was queued
    void DealWithInterstitial(bool isWin);
    Routine ShowInterstitialDelayed();
    void ChooseFirstFocus();
    bool HasComeIn() const;
    void BackControl(const ButtonMessage& message);

    Ref<View> uiView;
    bool isWorldCoveredSent = false;
    Subscriptions subscriptions{this};
};
