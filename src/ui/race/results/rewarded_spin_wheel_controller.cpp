#include "ui/race/results/rewarded_spin_wheel_controller.h"

#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "foundation/currency/game_over_rewarded.h"
#include "foundation/helpers/string_helper.h"

DESCRIBE(RewardedSpinWheelController::NeedleClass) {
    FIELD(angle);
    FIELD(multiplier);
    FIELD(multiplierText);
}
DESCRIBE(RewardedSpinWheelController) {
    FIELD(needle);
    FIELD(cashRewardText);
    FIELD(angleAt9);
    FIELD(angleAt3);
    FIELD(secondsFrom9To3);
    FIELD(ease);
    FIELD(needleClasses);
    Operation("Stop", &Self::Stop);
}

void RewardedSpinWheelController::Init(int baseCash, const Ref<GameOverRewardedRemoteData>& data) {
    baseCashReward = baseCash;
    if (!data || data->SpinData.empty()) return;
    for (; needleClasses.size() > data->SpinData.size(); needleClasses.pop_back())
        needleClasses.back().multiplierText->SetEnabled(false);
    for (int i = 0; i < needleClasses.Count(); ++i) {
        needleClasses[i].angle = static_cast<float>(data->SpinData[i].angle);
        needleClasses[i].multiplier = data->SpinData[i].multiplier;
    }
}

void RewardedSpinWheelController::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    float upper = angleAt9;
    for (const NeedleClass& segment : needleClasses) {
        const float middle = (std::exchange(upper, segment.angle) + segment.angle) / 2 * kToRadians;
        RectTransform& place = segment.multiplierText->Place();
        place.SetAnchoredPosition(Vector2{std::cos(middle), std::sin(middle)} * place.AnchoredPosition().Length());
        segment.multiplierText->SetText(Format("x{0}", segment.multiplier));
    }
    currentMultiplierIndex = 0;
    SetCashRewardText();
    StartLoop();
}

void RewardedSpinWheelController::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    Stop();
    for (const NeedleClass& segment : needleClasses) KillTweens(segment.multiplierText->transform, true);
}

void RewardedSpinWheelController::StartLoop() {
    Stop();
    SetNeedleLocalZ(angleAt9);
    tween = TweenValue(angleAt9, angleAt3, secondsFrom9To3, [this](float angle) { SetNeedleLocalZ(angle); });
    tween->SetEase(ease)->SetLoops(Tween::kEndless, Tween::Loop::Yoyo)->BindTo(this);
}

void RewardedSpinWheelController::Stop() {
    if (!tween) return;
    std::exchange(tween, nullptr)->Kill();
    UpdateInit(0);  // what is paid is what the needle rests on
}

void RewardedSpinWheelController::SetNeedleLocalZ(float angle) { needle->SetLocalAngles({0, 0, needleAngle = angle}); }

int RewardedSpinWheelController::SegmentAt(float angle) const {
    int index = 0;
    while (index < needleClasses.Count() - 1 && angle <= needleClasses[index].angle) ++index;
    return index;
}

void RewardedSpinWheelController::UpdateInit(float) {
    const int index = SegmentAt(needleAngle);
    if (std::exchange(currentMultiplierIndex, index) == index) return;
    SetCashRewardText();
    Transform* text = needleClasses[index].multiplierText->transform;
    KillTweens(text, true);
    TweenScale(text, 1.8f, 0.3f)->SetEase(Ease::OutSine)->SetLoops(2, Tween::Loop::Yoyo);
}

void RewardedSpinWheelController::SetCashRewardText() {
    cashRewardText->SetText("<sprite=0> " + StringHelper::Score(baseCashReward + ExtraCash(baseCashReward, Multiplier())));
}
