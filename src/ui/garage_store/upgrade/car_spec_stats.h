// A car's measured figures as rows of text and bars, and what the next upgrade makes of them.
#pragma once

#include "cars/performance/upgrade_levels.h"
#include "ui/garage_store/upgrade/car_info.h"

class LocalizedText;
class RectTransform;
class Tween;

// How the figures are written. Halves round to even.
class SpecText {
public:
    static float ToTenth(float value);
    static std::string Whole(std::string_view form, float value);   // "{0} KM/H"
    static std::string Tenths(std::string_view unit, float value);  // "35.2" and the unit
    static std::string WholeChange(float from, float to);           // "+3"; empty for none
    static std::string TenthsChange(float from, float to);          // "-0.3"; empty for none
};

class CarSpecStatRow : public ElementBase {
public:
    Ref<LocalizedText> nameText;  // may be empty
    Ref<Label> valueText;
    Ref<Label> effectText;                 // may be empty; stands just before the value
    Ref<Picture> actualValueSlider;        // a filled one
    Ref<Picture> upgradeValueSlider;       // may be empty
    Ref<RectTransform> maxValueIndicator;  // may be empty
    float effectSpacing = 3;               // units
    float tweenDuration = 0;               // s
    float minFill = 0.1f;                  // that nothing still shows

    void Set(std::string value, std::string change, float actual, float upgraded, float maximum);  // each 0 to 1
    void OnDisableInit() override;

private:
    void PlaceEffectText();
    void Move(Ref<Tween>& tween, float from, float to, std::function<void(const float&)> show);
    void MoveBar(Ref<Tween>& tween, const Ref<Picture>& bar, float fill);
    float MarkerFill() const;
    void PlaceMarker(float fill);

    Ref<Tween> actualTween, upgradeTween, maxTween;
};

class CarSpecStatsUI : public CarUI_ElementBase {
public:
    Ref<CarSpecStatRow> topSpeedRow, torqueRow, handlingRow, brakeRow, zeroTo100Row;
    DrivetrainUI drivetrain;
    bool showUpgradeEffect = true;  // then it shows nothing until a line is chosen
    bool followActiveCar = true;

    void SetActiveUpgradeType(CarUpgradeType type);
    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetActiveCarValues() override;

private:
    std::array<Ref<CarSpecStatRow>, 5> Rows() const { return {topSpeedRow, torqueRow, handlingRow, brakeRow, zeroTo100Row}; }
    CarUpgradeLevels PreviewedLevels() const;

    std::optional<CarUpgradeType> activeUpgradeType;  // until it is disabled
};
