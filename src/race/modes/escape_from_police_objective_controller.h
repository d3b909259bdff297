#pragma once

#include "race/modes/objective_controller_base.h"
#include "race/objectives/objectives.h"

class IDravikProxy;
class PoliceChase;

// Makes police of the race's opponents. The player has escaped when he reaches the finish in time.
class EscapeFromPoliceObjectiveController : public ObjectiveController<EscapeFromPoliceObjective> {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    void UpdateOnRace(float deltaTime) override;
    bool PredictSuccess() const override;
    void OnFinalizeObjectiveStates() override;

private:
    void OnAICarSpawned(Ref<IDravikProxy> car);
    void OnPlayerBustedByPolice();

    Ref<PoliceChase> chase;
    int policeCarIndex = 0;
};
