/*
 * Keeps the points of one bonus and the life of its notification. AddPoints starts or prolongs a
 * notification, and UpdateInit ends it when no award has come for kNotificationSeconds. Setup has
 * to come before the rest, since the settings are kept as a pointer.
 */
#include "race/scoring/in_race_bonus_controller_base.h"

#include "career/constants/race_rules.h"
#include "foundation/events/hubs.h"

void InRaceBonusController_Base::Setup(const Ref<ActiveCarDravikVariablesHolder_SO>& player, const InRaceBonusSettings& tuning) {
    playerVariables = player;
    settings = &tuning;
    // Last, because overrides read the settings.
    Init();
}

void InRaceBonusController_Base::OnDisableInit() {
    ElementClassBase::OnDisableInit();
    subscriptions.Clear();
}

int InRaceBonusController_Base::Priority() const { return settings->GetPriority(BonusType()); }
float InRaceBonusController_Base::GetCashValue() const { return settings->cashPerPoint * static_cast<float>(TotalPoints); }

void InRaceBonusController_Base::AddPoints(int points) {
    if (points <= 0) return;
    notificationTimer = 0;
    TotalPoints += points;
    currentValue += static_cast<float>(points);
    // After the sums, so that currentValue already holds these points when the start is announced.
    SetNotifying(true);
    InGameHub::InRaceBonusAwarded(this, points);
}

void InRaceBonusController_Base::UpdateInit(float deltaTime) {
    if (!isNotifying) return;
    notificationTimer += deltaTime;
    if (notificationTimer > kNotificationSeconds) SetNotifying(false);
}

void InRaceBonusController_Base::SetNotifying(bool on) {
    if (std::exchange(isNotifying, on) == on) return;
    if (on) NotifyStartFrame = Time::Frame();
    if (!FeedsRiskScore) InGameHub::InRaceBonusActivationStateChanged(this, on);
    // Cleared only after the hub call, during which the sum is still there.
    if (!on) currentValue = 0;
}

void InRaceBonusController_Base::EndNotificationNow() {
    // Raised just around the call, so that listeners can tell this end from a timeout.
    EndedImmediately = true;
    SetNotifying(false);
    EndedImmediately = false;
}
