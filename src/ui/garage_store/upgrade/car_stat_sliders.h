// A car's four scores as bars: what it has, what the next upgrade adds, and the most that it can reach.
#pragma once

#include "cars/upgrades/upgrade_value_helper.h"
#include "ui/garage_store/upgrade/car_info.h"

class CarStatSlider_Base : public CarUI_ElementBase {
public:
    Ref<Picture> actualValueSlider, valueWithUpgradeSlider, maxValueSlider;  // filled ones, on top of each other
    Ref<Label> valueText;                                                    // with a TextNumberAnimator
    Ref<Label> statEffectValueText;

    void SetActiveUpgradeType(CarUpgradeType type);
    void FirstInit() override;
    void OnEnableInit() override;
    void SetActiveCarValues() override;

protected:
    virtual float GetSliderValue(float value) const { return value; }  // where on the bar a score lies
    virtual CarStatRange GetSliderMinMaxValues() const = 0;
    virtual CarUpgradeValueHelper::SliderValues GetSliderValues() const = 0;
    virtual float GetEffectValueByActiveUpgradeType() const = 0;
    virtual bool HasEffect() const = 0;

    CarUpgradeType activeUpgradeType{};

private:
    void DrawBar();
    void DrawEffect();

    Ref<TextNumberAnimator> textNumberAnimator;
};

class CarStatSlider : public CarStatSlider_Base {
public:
    CarStatType carStatType{};

protected:
    CarStatRange GetSliderMinMaxValues() const override;
    CarUpgradeValueHelper::SliderValues GetSliderValues() const override;
    float GetEffectValueByActiveUpgradeType() const override;
    bool HasEffect() const override { return std::abs(GetEffectValueByActiveUpgradeType()) >= 1; }
};

// Drives its four bars itself.
class CarStatSlidersUI : public CarUI_ElementBase {
public:
    Ref<CarStatSlider> topSpeedSlider, accelerationSlider, handlingSlider, brakesSlider;

    void SetActiveUpgradeType(CarUpgradeType type);
    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetActiveCar(Ref<CarDatabase_SO> car, bool updateView) override;
    void SetActiveCarValues() override {}

private:
    std::array<Ref<CarStatSlider>, 4> Sliders() const {
        return {topSpeedSlider, accelerationSlider, handlingSlider, brakesSlider};
    }
};
