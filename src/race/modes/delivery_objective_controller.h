/*
 * Declares the controller that turns the race's events into damage, failure or success of a
 * delivery. Its two fields last for one enabled spell: disabling clears both.
 */
#pragma once

#include "race/modes/objective_controller_base.h"
#include "race/objectives/delivery_objective.h"

class RaceContinueManager;

// Feeds the player's crashes and scrapes to what he carries.
class DeliveryObjectiveController : public ObjectiveController<DeliveryObjective> {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    void UpdateOnRace(float deltaTime) override;
    void OnFinalizeObjectiveStates() override;

private:
    RaceContinueManager& Continues() const;
    bool IgnoresDamage() const;
    void OnPlayerCrash(CrashInfo crash);
    void OnPlayerScrape(float seconds, CrashInfo window);
    void OnConditionFailed();
    void ContinueAfterConditionFailed();
    void OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>);

    bool isDelivered = false;
    // Starts at 0, which lies in the past, so there is no grace until a race has been continued.
    double damageGraceUntil = 0;  // s of game time
};
