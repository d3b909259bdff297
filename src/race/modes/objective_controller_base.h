#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class ActiveCarDravikVariablesHolder_SO;
class ObjectiveBase;
class ReferenceManager_RacingSystem;

// Judges one objective of the race: while it is driven, and for good at its end.
class ObjectiveController_Base : public MonoInit_Update_Base {
public:
    virtual bool Judges(const ObjectiveBase& objective) const = 0;
    virtual void SetObjective(const Ref<ObjectiveBase>& objective) = 0;  // throws std::bad_cast for one that it does not judge
    bool WouldSucceed() const;                                           // if the race ended now

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    void Init(const Ref<ObjectiveBase>& objective);
    virtual bool PredictSuccess() const;
    virtual void OnOnRaceStarted() { isRaceStarted = true; }
    virtual void OnFinalizeObjectiveStates() { isRaceEnd = true; }
    virtual void UpdateOnRace(float) {}  // from the start until the player's race is over

    Ref<ReferenceManager_RacingSystem> registry;
    Ref<ActiveCarDravikVariablesHolder_SO> player;
    bool isRaceStarted = false, isRaceEnd = false;
    Subscriptions subscriptions{this};

private:
    void OnObjectiveTerminallyFailed(Ref<ObjectiveBase> objective);

    Ref<ObjectiveBase> judged;
};

template <class Objective>
class ObjectiveController : public ObjectiveController_Base {
public:
    bool Judges(const ObjectiveBase& candidate) const override { return dynamic_cast<const Objective*>(&candidate); }
    void SetObjective(const Ref<ObjectiveBase>& candidate) override {
        objective = &dynamic_cast<Objective&>(*candidate);
        Init(candidate);
    }

protected:
    Ref<Objective> objective;
};

// For objectives whose verdict is the prediction at the end.
template <class Objective>
class PredictedObjectiveController : public ObjectiveController<Objective> {
protected:
    void OnFinalizeObjectiveStates() override {
        ObjectiveController_Base::OnFinalizeObjectiveStates();
        this->objective->SetState(this->PredictSuccess());
    }
};
