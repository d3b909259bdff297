// The judges of places, times, scores and speeds.
#pragma once

#include "race/modes/objective_controller_base.h"
#include "race/objectives/objectives.h"

// While the race runs the state follows the places, but the verdict compares finish times.
class BeatOpponentObjectiveController : public PredictedObjectiveController<BeatOpponentObjective> {
public:
    void FirstInit() override;

protected:
    void UpdateOnRace(float) override;
    bool PredictSuccess() const override;

private:
    // Also breaks the tie when both finish times are equal.
    bool IsAhead() const;

    // Empty until FirstInit, so neither the update nor the prediction may run before it.
    Ref<ActiveCarDravikVariablesHolder_SO> opponent;
};

// The same test on the place serves the live state and the verdict.
class FinishFirstObjectiveController : public PredictedObjectiveController<FinishFirstObjective> {
protected:
    void UpdateOnRace(float) override;
    bool PredictSuccess() const override;
};

// Leaves the state alone during the race, as there is no finish time to judge yet.
class TimeTrialObjectiveController : public PredictedObjectiveController<TimeTrialObjective> {
protected:
    bool PredictSuccess() const override;
};

class RiskScoreObjectiveController : public PredictedObjectiveController<RiskScoreObjective> {
protected:
    void OnOnRaceStarted() override;
    void UpdateOnRace(float) override;
    bool PredictSuccess() const override;
    // Stores the last score before the verdict is taken.
    void OnFinalizeObjectiveStates() override;

private:
    float CurrentScore() const;
};

class SpeedTrapObjectiveController : public PredictedObjectiveController<SpeedTrapObjective> {
protected:
    bool PredictSuccess() const override;
};
