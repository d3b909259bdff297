#include "ui/garage_store/upgrade/car_stat_sliders.h"

#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/events/car_system.h"
#include "ui/framework/widgets/text_number_animator.h"
#include "ui/framework/widgets/value_helper.h"

DESCRIBE(CarStatSlider_Base) {
    FIELD(actualValueSlider);
    FIELD(valueWithUpgradeSlider);
    FIELD(maxValueSlider);
    FIELD(valueText);
    FIELD(statEffectValueText);
}
DESCRIBE(CarStatSlider) { FIELD(carStatType); }
DESCRIBE(CarStatSlidersUI) {
    FIELD(topSpeedSlider);
    FIELD(accelerationSlider);
    FIELD(handlingSlider);
    FIELD(brakesSlider);
}

namespace CarHub = Quenbrel::CarSystem::EventManager;

void CarStatSlider_Base::FirstInit() {
    CarUI_ElementBase::FirstInit();
    textNumberAnimator = valueText->Get<TextNumberAnimator>();
}

void CarStatSlider_Base::OnEnableInit() {
    CarUI_ElementBase::OnEnableInit();
    RedrawOn(CarHub::OnCarUpgraded);
    const auto partChanged = [this](const Ref<CarDatabase_SO>& car, auto&&...) {
        if (car == activeCar) DrawBar();
    };
    subscriptions.Add(CarHub::OnPerformancePartInstalled, {this, partChanged});
    subscriptions.Add(CarHub::OnPerformancePartRemoved, {this, partChanged});
}

void CarStatSlider_Base::SetActiveUpgradeType(CarUpgradeType type) {
    activeUpgradeType = type;
    SetActiveCarValues();
}

void CarStatSlider_Base::SetActiveCarValues() {
    DrawBar();
    DrawEffect();
}

void CarStatSlider_Base::DrawBar() {
    const auto [least, most] = GetSliderMinMaxValues();
    const float start = GetSliderValue(least), end = GetSliderValue(most);
    const CarUpgradeValueHelper::SliderValues values = GetSliderValues();
    actualValueSlider->SetFillAmount(InverseLerp(start, end, GetSliderValue(values.current)));
    maxValueSlider->SetFillAmount(InverseLerp(start, end, GetSliderValue(values.maximum)));
    valueWithUpgradeSlider->SetFillAmount(InverseLerp(start, end, GetSliderValue(values.next)));
    textNumberAnimator->Play(ToInt(values.current));
}

void CarStatSlider_Base::DrawEffect() {
    const UpgradeVariable& line = *activeCar->carUpgradeVariablesHolder->GetUpgradeVariableByType(activeUpgradeType);
    if (line.GetCarUpgradeState() == CarUpgradeState::MaxOut || !HasEffect()) return statEffectValueText->SetText("");
    const CarUpgradeValueHelper::SliderValues values = GetSliderValues();
    const int gain = ValueHelper::GetEffectValueWithDifferenceFloatCalculations(values.current, values.next);
    statEffectValueText->SetText(Format(gain < 0 ? "{0}" : "+{0}", gain));
}

CarStatRange CarStatSlider::GetSliderMinMaxValues() const {
    return CarUpgradeValueHelper::GetSliderMinMaxValues(RaceType::STREET, carStatType);
}

CarUpgradeValueHelper::SliderValues CarStatSlider::GetSliderValues() const {
    return CarUpgradeValueHelper::GetSliderValues(*activeCar->carUpgradeVariablesHolder, carStatType, activeUpgradeType);
}

float CarStatSlider::GetEffectValueByActiveUpgradeType() const {
    return CarUpgradeValueHelper::GetEffectValueOnStat(*activeCar->carUpgradeVariablesHolder, carStatType, activeUpgradeType);
}

void CarStatSlidersUI::OnEnableInit() {
    CarUI_ElementBase::OnEnableInit();
    for (const auto& slider : Sliders()) slider->OnEnableInit();
    const auto show = [this](const Ref<CarDatabase_SO>& car) {
        for (const auto& slider : Sliders()) slider->SetActiveCar(car, true);
    };
    subscriptions.Add(CarHub::OnCarStarEarned, {this, show});
}

void CarStatSlidersUI::OnDisableInit() {
    CarUI_ElementBase::OnDisableInit();
    for (const auto& slider : Sliders()) slider->OnDisableInit();
}

void CarStatSlidersUI::SetActiveCar(Ref<CarDatabase_SO> car, bool updateView) {
    CarUI_ElementBase::SetActiveCar(car, updateView);
    for (const auto& slider : Sliders()) slider->SetActiveCar(car, updateView);
}

void CarStatSlidersUI::SetActiveUpgradeType(CarUpgradeType type) {
    for (const auto& slider : Sliders()) slider->SetActiveUpgradeType(type);
}
