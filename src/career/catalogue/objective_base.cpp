/*
 * Keeps an objective's state through one race. SetState reports changes, and a terminal failure
 * blocks success until InitBeforeRace or ForceAchieved lifts it.
 */
#include "career/catalogue/objective_base.h"

DESCRIBE(ObjectiveBase) {}

std::string ObjectiveBase::ColorizeValue(std::string_view value, std::string_view colorHex) {
    return colorHex.empty() ? std::string(value) : Format("<color=#{0}>{1}</color>", colorHex, value);
}

bool ObjectiveBase::AllowsPlayerCar(const Ref<CarDatabase_SO>& car) const {
    return !RestrictsPlayerCarSelection() || (car && PlayerCarOptions().Contains(car));
}

void ObjectiveBase::InitBeforeRace(const Ref<RaceCategoryListHolder_SO>&, const Ref<Race_SO_Base>&,
                                   const Ref<CarDatabase_SO>& car, const Ref<Track_SO>&) {
    playerCar = car;
    IsAchieved = false;
    IsTerminallyFailed = false;
}

void ObjectiveBase::SetState(bool achieved, bool silent) {
    // After a terminal failure a request for success is stored as false, so it changes nothing and
    // raises no event.
    const bool before = std::exchange(IsAchieved, achieved && !IsTerminallyFailed);
    if (IsAchieved != before && !silent) OnObjectiveStateChanged(IsAchieved);
}

void ObjectiveBase::FailTerminally() {
    // A second call ends here, so listeners hear of the failure once. The flag is set before
    // SetState runs, so they already see it.
    if (std::exchange(IsTerminallyFailed, true)) return;
    SetState(false);
    OnObjectiveTerminallyFailed(this);
}

void ObjectiveBase::ForceAchieved() {
    IsTerminallyFailed = false;
    IsAchieved = true;
}
