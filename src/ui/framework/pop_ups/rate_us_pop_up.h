// Asks whether the player likes the game, and then whether he tells a friend, or what is wrong.
#pragma once

#include "ui/framework/core/view_manager_base.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class Label;

// One question with two answers.
class RateUs_BaseView : public ViewManagerBase {
public:
    void Show(std::function<void()> onPositive, std::function<void()> onNegative);
    virtual void OnPositiveButtonClick();
    virtual void OnNegativeButtonClick();

private:
    void Answer(const std::function<void()>& action);

    std::function<void()> _onPositiveAction, _onNegativeAction;
};

class RateUs_EnjoyingView : public RateUs_BaseView {};

class RateUs_RateUsView : public RateUs_BaseView {
public:
    Ref<Label> text;

    void OnEnableInit() override;
    void OnPositiveButtonClick() override;
};

class RateUs_TellUsView : public RateUs_BaseView {
public:
    void OnPositiveButtonClick() override;
};

class RateUsPopup : public PopUpBase {
public:
    Ref<RateUs_EnjoyingView> enjoyingView;
    Ref<RateUs_RateUsView> rateUsView;
    Ref<RateUs_TellUsView> tellUsView;

    static bool LeadsSomewhere();  // else nobody need be asked
    void OnEnableInit() override;
};
