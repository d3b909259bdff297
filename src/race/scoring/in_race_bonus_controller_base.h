#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/races.h"

class ActiveCarDravikVariablesHolder_SO;
struct InRaceBonusSettings;

// The points of one kind of good driving in one race. Awards that follow each other closely make one notification.
class InRaceBonusController_Base : public ElementClassBase {
public:
    static constexpr float kNotificationSeconds = 3;  // after the last award

    int TotalPoints = 0;
    float currentValue = 0;         // points since the notification began
    bool FeedsRiskScore = false;    // then it has no notifications of its own
    int NotifyStartFrame = -1;      // in which the notification began
    bool EndedImmediately = false;  // true while the hub hears of an end that did not wait for its time

    virtual InGameBonusType BonusType() const = 0;
    int Priority() const;  // the smaller comes first
    float GetCashValue() const;

    void Setup(const Ref<ActiveCarDravikVariablesHolder_SO>& player, const InRaceBonusSettings& tuning);
    virtual void UpdateInit(float deltaTime);
    void OnDisableInit() override;

    void AddPoints(int points);
    void SetTotalPoints(int points) { TotalPoints = points; }
    void SetNotifying(bool on);
    void EndNotificationNow();

protected:
    virtual void Init() {}

    const InRaceBonusSettings* settings = nullptr;  // of the race constants
    Ref<ActiveCarDravikVariablesHolder_SO> playerVariables;
    Subscriptions subscriptions{this};

private:
    float notificationTimer = 0;  // s since the last award
    bool isNotifying = false;
};
