// Speed, engine speed and gear of the player's car. A variable that the content leaves empty is that car's own.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/helpers/string_helper.h"
#include "ui/framework/core/element_base.h"

class FloatVariable;
class IDravikProxy;
class Label;
class SegmentedArc;

class KMHAndMPHUI : public ElementBaseUpdate {
public:
    Ref<FloatVariable> speedVariable;  // km/h
    Ref<Label> kmhValueText, kmhLabelText;
    float tabularDigitWidthEm = 0;  // 0: three digits with leading zeros

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    std::optional<TabularDigitStrings> tabularDigits;
    int oldSpeedValue = 0;
};

class RpmUI : public KMHAndMPHUI {
public:
    static constexpr float kScaleEnd = 8000;  // rpm

    Ref<Transform> RPMNeedle;  // as it stands it points to the left
    Ref<FloatVariable> fakeRPM;
    Ref<Label> gearLabel;
    Ref<SegmentedArc> rpmArc, nitroArc;

    static float NeedleAngle(float rpm) { return 30 - rpm * 0.029875f; }  // degrees, against the clock

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnPlayerCarSpawned(Ref<IDravikProxy> car);
    void OnRaceStarted();
    void OnGearChangedTo(Ref<IDravikProxy> car, int gear);
    void ShowGear(int fromOne);  // 0: neutral

    Ref<IDravikProxy> playerCarObj;
    bool isReversing = false;
    int shownGear = 0;
    Ref<FloatVariable> nitroFillAmount;
    Subscriptions subscriptions{this};
};

class GearUI : public ElementBase {
public:
    Ref<Label> gearText;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnGearChangedTo(Ref<IDravikProxy>, int) { Write(); }
    void Write();

    Subscriptions subscriptions{this};
};
