#pragma once

#include "engine/tween/ease.h"
#include "ui/framework/core/element_base.h"

class GameOverRewardedRemoteData;
class Label;
class Tween;

// A needle that swings over multipliers of the race's cash. Angles are degrees against the clock, from pointing right.
class RewardedSpinWheelController : public ElementBaseUpdate {
public:
    // It reaches from above its angle up to that of the one before it.
    struct NeedleClass {
        float angle = 0;
        float multiplier = 1;
        Ref<Label> multiplierText;  // hangs on the needle's pivot; it is turned to the middle of its segment
    };

    Ref<Transform> needle;
    Ref<Label> cashRewardText;
    float angleAt9 = 180, angleAt3 = 0;
    float secondsFrom9To3 = 2;
    Ease ease = Ease::Linear;
    List<NeedleClass> needleClasses;  // by falling angles

    // It takes as many segments from the data as it has room for.
    void Init(int baseCash, const Ref<GameOverRewardedRemoteData>& data);
    float Multiplier() const { return needleClasses[currentMultiplierIndex].multiplier; }
    int SegmentAt(float angle) const;
    static int ExtraCash(int baseCash, float multiplier) { return RoundToInt((multiplier - 1) * static_cast<float>(baseCash)); }
    void StartLoop();
    void Stop();

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void SetNeedleLocalZ(float angle);
    void SetCashRewardText();

    Ref<Tween> tween;
    float needleAngle = 180;
    int currentMultiplierIndex = 0;
    int baseCashReward = 0;
};
