#include "ui/race/hud/car_recovery.h"

#include "engine/tween/ease.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/hubs.h"
#include "foundation/save/variables.h"
#include "race/core/reference_manager_racing_system.h"
#include "ui/race/hud/played_race.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(CarResetUI) { FIELD(image); }
DESCRIBE(RecoverCarButtonUI) { FIELD(speedVariable).MayBeEmpty(); }

void CarResetUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(RaceHub::OnResetPlayerCar, Bind<&CarResetUI::EventManager_OnResetCar>(this));
}

void CarResetUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void CarResetUI::EventManager_OnResetCar(Ref<Transform> car) {
    if (!ActiveRace().IsPlayer(car)) return;
    KillTweens(image);
    TweenFade(image, 1, 0.5f)->Then(Bind<&CarResetUI::SetAlphaToZero>(this));
}

void CarResetUI::SetAlphaToZero() { TweenFade(image, 0, 1); }

void RecoverCarButtonUI::FirstInit() {
    Button_Base::FirstInit();
    if (!speedVariable) speedVariable = ReferenceManager_RacingSystem::Instance()->playerActiveCarDravikValuesHolder->speed;
    transform->SetLocalScale(Vector3::Zero());
    SetInteractable(false);
}

void RecoverCarButtonUI::OnEnableInit() {
    Button_Base::OnEnableInit();
    subscriptions.Add(InGameHub::OnPlayerCollisionImpact, Bind<&RecoverCarButtonUI::OnCarCollisionImpact>(this));
    subscriptions.Add(RaceHub::OnResetPlayerCar, Bind<&RecoverCarButtonUI::OnResetCar>(this));
}

void RecoverCarButtonUI::OnDisableInit() {
    Button_Base::OnDisableInit();
    subscriptions.Clear();
}

void RecoverCarButtonUI::OnCarCollisionImpact(float, float relativeSpeedKmh, float, bool) {
    if (relativeSpeedKmh > kCrashSpeed) hitTimer = kCrashSeconds;
}

void RecoverCarButtonUI::OnResetCar(Ref<Transform> car) {
    if (ActiveRace().IsPlayer(car)) DisableButton();
}

void RecoverCarButtonUI::UpdateInit(float deltaTime) {
    if (isButtonActive) {
        if (speedVariable->Value > kDrivingSpeed) DisableButton();
    } else if (hitTimer > 0) {
        hitTimer -= deltaTime;
        if (speedVariable->Value < kSlowSpeed) EnableButton();
    }
}

void RecoverCarButtonUI::OnClick() {
    Button_Base::OnClick();
    DisableButton();
    RaceHub::ResetPlayerCar(ActiveRace().PlayerTransform());
}

void RecoverCarButtonUI::EnableButton() {
    isButtonActive = true;
    hitTimer = 0;
    SetInteractable(true);
    KillTweens(transform);
    TweenScale(transform, 1, 0.75f)->SetEase(Ease::OutBack)->Then([this] {
        TweenScale(transform, 1.1f, 0.75f)->SetEase(Ease::InOutSine)->SetLoops(100, Tween::Loop::Yoyo);
    });
}

void RecoverCarButtonUI::DisableButton() {
    hitTimer = 0;
    if (!std::exchange(isButtonActive, false)) return;
    SetInteractable(false);
    KillTweens(transform);
    TweenScale(transform, 0, 0.5f)->SetEase(Ease::InBack);
}
