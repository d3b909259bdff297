// A countdown in up to three fields of two digits, whose units grow smaller as it runs out.
#pragma once

#include "engine/text/date_time.h"
#include "foundation/types/app.h"
#include "ui/framework/core/element_base.h"

class Label;
class UnbiasedTimerObject;

// The first pair shows the largest unit.
struct TimerUIElements {
    Ref<Label> firstTimeText, firstTimeUnitText;
    Ref<Label> secondTimeText, secondTimeUnitText;
    Ref<Label> thirdTimeText, thirdTimeUnitText;

    void SetFirstTimeText(int value) const;
    void SetSecondTimeText(int value) const;
    void SetThirdTimeText(int value) const;
};

// One field. It is written only when its number can have changed.
struct CounterTimeUnit {
    Ref<Label> numberText, unitText;  // the second may be missing
    TimeUnit timeUnit = TimeUnit::Seconds;
    double timer = 0;     // s since it was written
    double updateIn = 0;  // s for which that holds

    void UpdateValueTexts(TimeSpan remaining);
    void UpdateUnitTexts() const;

    static double GetUnitValue(TimeSpan span, TimeUnit unit);  // the whole span in that unit
    static double GetUnitValueInSeconds(double value, TimeUnit unit);
};

class CounterTimeTextSetter : public ElementBaseUpdate {
public:
    TimerUIElements timerTextElements;
    bool hideMilliseconds = false;
    List<Ref<SceneObject>> hideWithMilliseconds;

    void Init(const Ref<UnbiasedTimerObject>& shown);  // may be empty
    bool Hastimer() const { return static_cast<bool>(_counterTimerObject); }
    TimeSpan RemainingTime() const;  // never below zero

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void InitUnits();
    void Listen(bool on);
    void OnRemainingTimeChanged(Ref<UnbiasedTimerObject>) { CheckBiggestUnit(); }
    void CheckBiggestUnit();
    void SetMillisecondsVisibility();

    Ref<UnbiasedTimerObject> _counterTimerObject;
    List<CounterTimeUnit> units;  // the smallest first
    bool isUnitsInited = false;
    int hiddenUnitIndex = -1;
    TimeUnit biggestUnit = TimeUnit::Days;
    double timer = 0;      // s since the units were chosen
    double _fraction = 0;  // s for which they hold
};
