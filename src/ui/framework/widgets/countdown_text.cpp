/*
 * Shows the remaining time of a timer in neighbouring units and rewrites a label only when its
 * number is due to change. Setting a timer or enabling the element subscribes to it, collects the
 * fields once and chooses the units; a change reported by the timer chooses them again. Between
 * those, UpdateInit counts frame time against two limits: _fraction, after which all units are
 * chosen anew, and each field's updateIn, after which that field alone is written.
 */
#include "ui/framework/widgets/countdown_text.h"

#include "engine/ui/label.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/time/unbiased_timer.h"

DESCRIBE(TimerUIElements) {
    FIELD(firstTimeText);
    FIELD(firstTimeUnitText).MayBeEmpty();
    FIELD(secondTimeText).MayBeEmpty();
    FIELD(secondTimeUnitText).MayBeEmpty();
    FIELD(thirdTimeText).MayBeEmpty();
    FIELD(thirdTimeUnitText).MayBeEmpty();
}
DESCRIBE(CounterTimeTextSetter) {
    FIELD(timerTextElements);
    FIELD(hideMilliseconds);
    FIELD(hideWithMilliseconds);
}

namespace {

// Here shown gives the part of a span that belongs to this unit, not the whole span: 90 seconds
// show as 1 in minutes and 30 in seconds. Milliseconds are divided by 10 to fit two digits, so 987
// becomes 98.
struct CountdownUnit {
    double seconds;
    const char* key;
    int (*shown)(TimeSpan);
};
// By TimeUnit.
constexpr CountdownUnit kCountdownUnits[] = {
    {0.001, "ABBREVIATIONS/MILLISECOND_SHORT", [](TimeSpan span) { return span.Milliseconds() / 10; }},
    {1, "ABBREVIATIONS/SECOND_SHORT", [](TimeSpan span) { return span.Seconds(); }},
    {60, "ABBREVIATIONS/MINUTE_SHORT", [](TimeSpan span) { return span.Minutes(); }},
    {3600, "ABBREVIATIONS/HOUR_SHORT", [](TimeSpan span) { return span.Hours(); }},
    {86400, "ABBREVIATIONS/DAY_SHORT", [](TimeSpan span) { return span.Days(); }},
};
// The enum value is the index, so the table must keep the enum's order, from smallest to largest.
const CountdownUnit& CountdownUnitOf(TimeUnit unit) { return kCountdownUnits[static_cast<int>(unit)]; }

}  // namespace

void TimerUIElements::SetFirstTimeText(int value) const { firstTimeText->SetText(StringHelper::NumberDoubleDigit(value)); }
void TimerUIElements::SetSecondTimeText(int value) const { secondTimeText->SetText(StringHelper::NumberDoubleDigit(value)); }
void TimerUIElements::SetThirdTimeText(int value) const { thirdTimeText->SetText(StringHelper::NumberDoubleDigit(value)); }

double CounterTimeUnit::GetUnitValue(TimeSpan span, TimeUnit unit) { return span.TotalSeconds() / CountdownUnitOf(unit).seconds; }
double CounterTimeUnit::GetUnitValueInSeconds(double value, TimeUnit unit) { return value * CountdownUnitOf(unit).seconds; }

void CounterTimeUnit::UpdateValueTexts(TimeSpan remaining) {
    const CountdownUnit& unit = CountdownUnitOf(timeUnit);
    timer = 0;
    // For 125 s shown in minutes the field reads 2 and holds for 125 mod 60 = 5 s. Milliseconds
    // get 0 and are thus written on each update.
    updateIn = timeUnit == TimeUnit::Milliseconds ? 0 : std::fmod(remaining.TotalSeconds(), unit.seconds);
    numberText->SetText(StringHelper::NumberDoubleDigit(unit.shown(remaining)));
}

void CounterTimeUnit::UpdateUnitTexts() const {
    if (unitText) unitText->SetText(LocalizationHelper::GetTranslation(CountdownUnitOf(timeUnit).key));
}

void CounterTimeTextSetter::InitUnits() {
    // Runs once, because a field is taken only if its label is active. Collecting again later
    // would lose the smallest field while it is hidden for milliseconds.
    if (std::exchange(isUnitsInited, true)) return;
    const TimerUIElements& texts = timerTextElements;
    // Smallest first, so that the index in units can be added to the lowest unit in
    // CheckBiggestUnit.
    for (const CounterTimeUnit& field : {CounterTimeUnit{texts.thirdTimeText, texts.thirdTimeUnitText},
                                         CounterTimeUnit{texts.secondTimeText, texts.secondTimeUnitText},
                                         CounterTimeUnit{texts.firstTimeText, texts.firstTimeUnitText}})
        if (field.numberText && field.numberText->object->IsActiveSelf()) units.push_back(field);
}

void CounterTimeTextSetter::Listen(bool on) {
    if (!Hastimer()) return;
    // Removing before adding keeps a single subscription when both Init and enabling ask for one.
    _counterTimerObject->OnRemainingTimeChanged -= Bind<&CounterTimeTextSetter::OnRemainingTimeChanged>(this);
    if (!on) return;
    _counterTimerObject->OnRemainingTimeChanged += Bind<&CounterTimeTextSetter::OnRemainingTimeChanged>(this);
    InitUnits();
    CheckBiggestUnit();
}

void CounterTimeTextSetter::Init(const Ref<UnbiasedTimerObject>& shown) {
    // Must come before the assignment, as Listen works on the timer currently held.
    Listen(false);
    _counterTimerObject = shown;
    Listen(true);
}

void CounterTimeTextSetter::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    Listen(true);
}

void CounterTimeTextSetter::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    Listen(false);
}

TimeSpan CounterTimeTextSetter::RemainingTime() const { return std::max(_counterTimerObject->RemainingTimeSpan(), TimeSpan()); }

void CounterTimeTextSetter::CheckBiggestUnit() {
    timer = 0;
    if (units.empty()) return;
    const TimeSpan remaining = RemainingTime();
    const int lowest = units.Count() - 1;
    // Steps down while the span is at most one of the unit, but leaves room for the smaller
    // fields. With three fields, 5400 s is 0.0625 days and 1.5 hours, so hours lead and the fields
    // are seconds, minutes and hours.
    int biggest = static_cast<int>(TimeUnit::Days);
    while (biggest > lowest && CounterTimeUnit::GetUnitValue(remaining, static_cast<TimeUnit>(biggest)) <= 1) --biggest;
    biggestUnit = static_cast<TimeUnit>(biggest);

    for (int i = 0; i < units.Count(); ++i) {
        units[i].timeUnit = static_cast<TimeUnit>(biggest - lowest + i);
        units[i].UpdateValueTexts(remaining);
        units[i].UpdateUnitTexts();
    }
    SetMillisecondsVisibility();
    const double beyondOne = CounterTimeUnit::GetUnitValue(remaining, biggestUnit) - 1;
    // The choice holds until exactly one of the biggest unit is left: at 1.5 hours that is 0.5 *
    // 3600 = 1800 s. When no smaller unit is possible it holds without end.
    _fraction = biggest == lowest ? INFINITY : CounterTimeUnit::GetUnitValueInSeconds(beyondOne, biggestUnit);
}

void CounterTimeTextSetter::SetMillisecondsVisibility() {
    if (!hideMilliseconds) return;
    const bool seen = units[0].timeUnit != TimeUnit::Milliseconds;
    // Only the smallest field can show milliseconds. Its index makes UpdateInit skip it while
    // hidden, where it would otherwise be written every frame.
    hiddenUnitIndex = seen ? -1 : 0;
    units[0].numberText->object->SetActive(seen);
    if (units[0].unitText) units[0].unitText->object->SetActive(seen);
    for (const Ref<SceneObject>& companion : hideWithMilliseconds) companion->SetActive(seen);
}

void CounterTimeTextSetter::UpdateInit(float deltaTime) {
    if (!Hastimer()) return;
    timer += deltaTime;
    if (timer >= _fraction) CheckBiggestUnit();
    for (int i = 0; i < units.Count(); ++i) {
        if (i == hiddenUnitIndex) continue;
        units[i].timer += deltaTime;
        // The counters only decide when to write; the number is read from the timer, so errors in
        // frame time do not add up.
        if (units[i].timer >= units[i].updateIn) units[i].UpdateValueTexts(RemainingTime());
    }
}
