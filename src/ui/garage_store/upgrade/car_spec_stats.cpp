#include "ui/garage_store/upgrade/car_spec_stats.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/car_stat_table.h"
#include "cars/performance/performance_profile.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/utf8.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/picture.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/unit_helper.h"
#include "ui/framework/texts/percent_text.h"

DESCRIBE(CarSpecStatRow) {
    FIELD(nameText).MayBeEmpty();
    FIELD(valueText);
    FIELD(effectText).MayBeEmpty();
    FIELD(actualValueSlider);
    FIELD(upgradeValueSlider).MayBeEmpty();
    FIELD(maxValueIndicator).MayBeEmpty();
    FIELD(effectSpacing);
    FIELD(tweenDuration);
    FIELD(minFill);
}
DESCRIBE(CarSpecStatsUI) {
    FIELD(topSpeedRow);
    FIELD(torqueRow);
    FIELD(handlingRow);
    FIELD(brakeRow);
    FIELD(zeroTo100Row);
    FIELD(drivetrain);
    FIELD(showUpgradeEffect);
    FIELD(followActiveCar);
}

namespace {

// From the figure that leaves a bar empty to the one that fills it.
struct BarScale {
    float empty = 0, full = 0;

    float FractionOf(float value) const { return empty == full ? 0 : Clamp01((value - empty) / (full - empty)); }
};

BarScale MeasureTorques() {
    BarScale scale{INFINITY, -INFINITY};
    for (const CarStatTable_SO::Entry& entry : CarStatTable_SO::Instance()->entries)
        if (entry.profile)
            scale = {std::min(scale.empty, entry.profile->torqueNm), std::max(scale.full, entry.profile->torqueNm)};
    return scale;
}

// Logarithmic, so that a tenth counts for more in a fast car.
BarScale MeasureSprints() {
    float slowest = 0, fastest = INFINITY;
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->items)
        for (const CarStatTable_SO::Entry& entry : CarStatTable_SO::Instance()->entries) {
            if (entry.profile != car->carModelSO->performanceProfile) continue;
            slowest = std::max(slowest, entry.ZeroTo100Seconds(CarUpgradeLevels::Stock()));
            fastest = std::min(fastest, entry.ZeroTo100Seconds(CarUpgradeLevels::Max()));
        }
    return {std::log(slowest), std::log(fastest)};
}

}  // namespace

float SpecText::ToTenth(float value) { return static_cast<float>(RoundToInt(value * 10)) / 10; }
std::string SpecText::Whole(std::string_view form, float value) { return Format(form, RoundToInt(value)); }
std::string SpecText::Tenths(std::string_view unit, float value) { return Format("{0:0.0} {1}", ToTenth(value), unit); }

std::string SpecText::WholeChange(float from, float to) {
    const int change = RoundToInt(to) - RoundToInt(from);
    return change == 0 ? "" : Format(change > 0 ? "+{0}" : "{0}", change);
}

std::string SpecText::TenthsChange(float from, float to) {
    const float change = ToTenth(to) - ToTenth(from);
    return std::abs(change) < 0.05f ? "" : Format(change > 0 ? "+{0:0.0}" : "{0:0.0}", change);
}

// --- a row ---

void CarSpecStatRow::Set(std::string value, std::string change, float actual, float upgraded, float maximum) {
    valueText->SetText(std::move(value));
    if (effectText) {
        effectText->SetText(std::move(change));
        if (!effectText->Text().empty()) PlaceEffectText();
    }
    const auto fillOf = [this](float fraction) { return minFill + (1 - minFill) * Clamp01(fraction); };
    MoveBar(actualTween, actualValueSlider, fillOf(actual));
    if (upgradeValueSlider) MoveBar(upgradeTween, upgradeValueSlider, fillOf(upgraded));
    if (maxValueIndicator) Move(maxTween, MarkerFill(), fillOf(maximum), [this](float fill) { PlaceMarker(fill); });
}

void CarSpecStatRow::PlaceEffectText() {
    const Rect room = valueText->GetRect();
    const float start = room.Right() - valueText->PreferredSize().x - effectSpacing;
    Vector3 place = effectText->transform->Position();
    place.x = valueText->transform->ToWorld({start, room.Center().y, 0}).x;
    effectText->transform->SetPosition(place);
}

void CarSpecStatRow::Move(Ref<Tween>& tween, float from, float to, std::function<void(const float&)> show) {
    if (tween) tween->Kill();
    if (tweenDuration <= 0 || !Enabled) return show(to);
    tween = TweenValue(from, to, tweenDuration, std::move(show));
    tween->SetEase(Ease::OutCubic)->BindTo(this);
}

void CarSpecStatRow::MoveBar(Ref<Tween>& tween, const Ref<Picture>& bar, float fill) {
    Move(tween, bar->FillAmount(), fill, [bar](float now) { bar->SetFillAmount(now); });
}

float CarSpecStatRow::MarkerFill() const {
    const Rect bar = actualValueSlider->GetRect();
    return bar.width > 0 ? (actualValueSlider->transform->ToLocal(maxValueIndicator->Position()).x - bar.x) / bar.width : 0;
}

void CarSpecStatRow::PlaceMarker(float fill) {
    const Rect bar = actualValueSlider->GetRect();
    const Vector3 onBar = actualValueSlider->transform->ToWorld({bar.x + bar.width * fill, 0, 0});
    Vector3 place = maxValueIndicator->LocalPosition();
    place.x = maxValueIndicator->Parent()->ToLocal(onBar).x;
    maxValueIndicator->SetLocalPosition(place);
}

void CarSpecStatRow::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const Ref<Tween>& tween : {actualTween, upgradeTween, maxTween})
        if (tween) tween->Kill(true);
}

// --- the panel ---

// The rows are enabled after the first drawing, which therefore does not glide.
void CarSpecStatsUI::OnEnableInit() {
    namespace Cars = Quenbrel::CarSystem::EventManager;
    if (followActiveCar) activeCar = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    CarUI_ElementBase::OnEnableInit();
    for (const auto& row : Rows()) row->OnEnableInit();
    RedrawOn(Cars::OnCarUpgraded, Cars::OnCarUpgradeTimerStarted, Cars::OnCarStarEarned, Cars::OnPerformancePartInstalled,
             Cars::OnPerformancePartRemoved);
    if (followActiveCar) subscriptions.Add(Cars::OnActiveCarChanged, [this](auto&& car) { SetActiveCar(car, true); });
}

void CarSpecStatsUI::OnDisableInit() {
    CarUI_ElementBase::OnDisableInit();
    for (const auto& row : Rows()) row->OnDisableInit();
    activeUpgradeType.reset();
}

void CarSpecStatsUI::SetActiveUpgradeType(CarUpgradeType type) {
    activeUpgradeType = type;
    if (activeCar) SetActiveCarValues();
}

CarUpgradeLevels CarSpecStatsUI::PreviewedLevels() const {
    const CarUpgradeVariablesHolder& upgrades = *activeCar->carUpgradeVariablesHolder;
    CarUpgradeLevels levels = upgrades.FinalUpgradeLevels();
    if (!showUpgradeEffect) return levels;
    const CarUpgradeState state = upgrades.GetUpgradeVariableByType(*activeUpgradeType)->GetCarUpgradeState();
    if (state == CarUpgradeState::Available || state == CarUpgradeState::InProgress)
        levels[*activeUpgradeType] = std::min(levels[*activeUpgradeType] + 1, CarUpgradeLevels::MaxLevel);
    return levels;
}

void CarSpecStatsUI::SetActiveCarValues() {
    if (showUpgradeEffect && !activeUpgradeType) return;
    static const BarScale torqueRange = MeasureTorques(), zeroTo100LogRange = MeasureSprints();
    const CarStatTable_SO& table = *CarStatTable_SO::Instance();
    const Ref<CarPerformanceProfile_SO>& profile = activeCar->carModelSO->performanceProfile;
    const CarStatTable_SO::Entry& entry = table.GetEntry(profile);
    const CarUpgradeLevels now = activeCar->carUpgradeVariablesHolder->FinalUpgradeLevels();
    const CarUpgradeLevels next = PreviewedLevels(), best = CarUpgradeLevels::Max();

    const auto score = [&](CarStatType stat, CarUpgradeLevels levels) {
        const CarStatTable_SO::Range range = table.GetScoreRange(stat);
        return BarScale{range.min, range.max}.FractionOf(table.GetStatScore(profile, levels, stat));
    };
    const auto setScored = [&](CarSpecStatRow& row, CarStatType stat, std::string value, std::string change) {
        row.Set(std::move(value), std::move(change), score(stat, now), score(stat, next), score(stat, best));
    };
    const auto sprint = [&](CarUpgradeLevels levels) {
        return zeroTo100LogRange.FractionOf(std::log(entry.ZeroTo100Seconds(levels)));
    };

    const auto topSpeed = [&](CarUpgradeLevels levels) { return UnitHelper::InSpeedUnit(entry.TopSpeedKmh(levels)); };
    const auto braking = [&](CarUpgradeLevels levels) { return UnitHelper::InLengthUnit(entry.BrakeMeters(levels)); };

    const std::string speedUnit = ToUpper(UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings());
    const std::string lengthUnit = ToUpper(UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings());
    const float seconds = entry.ZeroTo100Seconds(now);
    const float grip = score(CarStatType::Handling, now) * 100, torque = torqueRange.FractionOf(profile->torqueNm);
    setScored(*topSpeedRow, CarStatType::TopSpeed, SpecText::Whole("{0} " + speedUnit, topSpeed(now)),
              SpecText::WholeChange(topSpeed(now), topSpeed(next)));
    torqueRow->Set(SpecText::Whole("{0} NM", profile->torqueNm), "", torque, torque, torque);
    setScored(*handlingRow, CarStatType::Handling, PercentText(RoundToInt(grip)),
              SpecText::WholeChange(grip, score(CarStatType::Handling, next) * 100));
    setScored(*brakeRow, CarStatType::Brakes, SpecText::Tenths(lengthUnit, braking(now)),
              SpecText::TenthsChange(braking(now), braking(next)));
    if (const Ref<LocalizedText>& name = zeroTo100Row->nameText)
        name->SetTerm(UnitHelper::isKMH() ? "SPECS/ZERO_TO_100" : "SPECS/ZERO_TO_62");
    zeroTo100Row->Set(SpecText::Tenths(LocalizationHelper::GetTranslation("SPECS/SECONDS"), seconds),
                      SpecText::TenthsChange(seconds, entry.ZeroTo100Seconds(next)), sprint(now), sprint(next), sprint(best));
    drivetrain.Init(*activeCar);
}
