/*
 * Ranks the cars while they race and settles the final places when the objectives are judged. A
 * spawned car enters two lists: positions loses it when it finishes or retires, allPositions keeps
 * it for the final sort. Checkpoint events update an entry and re-sort positions, and the places
 * go into variables that belong to each car's own holder. At the end, missing finish times are
 * estimated before allPositions is sorted. FirstInit has to come before the subscriptions, since
 * it decides whether there are any.
 */
#include "race/core/car_race_position_calculator.h"

#include "career/active_race/active_race_variables_holder.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_controllers.h"
#include "race/modes/game_mode_manager.h"
#include "race/track/check_points.h"
#include "traffic/spawning/list_order.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/ai_proxy.h"

DESCRIBE(CarRacePositionCalculator) { FIELD(myPosition).MayBeEmpty(); }

void CarRacePositionCalculator::FirstInit() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    skipInit = scene.activeRaceVariablesHolder->OpponentCars.empty();
    isRaceEnded = scene.activeRaceVariablesHolder->isRaceEnded;
    // With the field left empty this is the same variable that the player's entry writes as its
    // MyPosition, so ranking the cars updates it without a copy.
    if (!myPosition) myPosition = scene.playerActiveCarDravikValuesHolder->position;
    myPosition->Value = 1;  // not the place of the race before
}

void CarRacePositionCalculator::OnEnableInit() {
    using Self = CarRacePositionCalculator;
    MonoInit_Base::OnEnableInit();
    // Without subscriptions both lists stay empty, and the player keeps the 1 set in FirstInit.
    if (skipInit) return;
    subscriptions.Add(CarHub::OnProxyCarSpawned, Bind<&Self::OnProxyCarSpawned>(this));
    subscriptions.Add(RaceHub::OnRaceIsOverForCar, Bind<&Self::OnRaceIsOverForCar>(this));
    subscriptions.Add(RaceHub::OnCheckPointPassed, Bind<&Self::OnCheckPointPassed>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&Self::CalculatePositions>(this));
    subscriptions.Add(RaceHub::OnCheckPointFoundByRaycast, Bind<&Self::OnCheckPointFoundByRaycast>(this));
    subscriptions.Add(InGameHub::OnFinalizeObjectiveStates, Bind<&Self::OnFinalizeObjectiveStates>(this));
}

void CarRacePositionCalculator::OnDisableInit() {
    MonoInit_Base::OnDisableInit();
    subscriptions.Clear();
}

int CarRacePositionCalculator::PlayerPosition() const { return myPosition->Value; }

void CarRacePositionCalculator::OnProxyCarSpawned(Ref<IDravikProxy> car) {
    const Ref<CarPosition> entry = New<CarPosition>();
    entry->carTransform = car->carTransform();
    entry->isAI = static_cast<bool>(car.As<AIDravikProxyController>());
    entry->activeCarVariables = car.As<DravikProxyControllerBase>()->activeCarDravikVariablesHolderSo;
    entry->finishTime = entry->activeCarVariables->raceFinishTime;
    entry->calculatedFinishTime = entry->activeCarVariables->calculatedRaceFinishTime;
    entry->isRaceOverForCar = entry->activeCarVariables->isRaceOverForThisCar;
    entry->MyPosition = entry->activeCarVariables->position;
    allPositions.push_back(entry);
    positions.push_back(entry);
    // Until the first sort the player is shown as last of the cars so far: after the third spawn
    // this reads 3.
    myPosition->Value = positions.Count();
    InGameHub::UpdatePositionTexts();
}

// Gives null for a car that has finished or retired, so later events can no longer change its
// entry.
Ref<CarRacePositionCalculator::CarPosition> CarRacePositionCalculator::FindRacing(const Ref<Transform>& car) const {
    const auto found = std::ranges::find_if(positions, [&](const Ref<CarPosition>& entry) { return entry->carTransform == car; });
    return found == positions.end() ? nullptr : *found;
}

void CarRacePositionCalculator::OnCheckPointPassed(Ref<Transform> car, int index) {
    if (isRaceEnded->Value) return;
    if (const Ref<CarPosition> entry = FindRacing(car)) {
        entry->carLastCheckPointIndex = index;
        // The growing number breaks ties: of two cars at the same checkpoint, the one that took 5
        // ranks before the one that took 7.
        entry->checkPointJoinIndex = counter++;
    }
    CalculatePositions();
}

void CarRacePositionCalculator::OnCheckPointFoundByRaycast(Ref<Transform> car, int index) {
    if (FindRacing(car)) OnCheckPointPassed(car, index);
}

void CarRacePositionCalculator::OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>) {
    if (const Ref<CarPosition> entry = FindRacing(car)) {
        // Finishers get 1, 2, 3 in the order they arrive, and CalculatePositions numbers the
        // remaining cars after them.
        entry->MyPosition->Value = ++raceFinishedCount;
        positions.Remove(entry);
    }
    CalculatePositions();
}

void CarRacePositionCalculator::Retire(const Ref<Transform>& car) {
    const Ref<CarPosition> entry = FindRacing(car);
    if (!entry) return;
    entry->hasRetired = true;
    // Counted before the removal, so the car itself is included: with one finisher and three still
    // racing it gets 4, and the two left get 2 and 3.
    entry->MyPosition->Value = raceFinishedCount + positions.Count();
    positions.Remove(entry);
    CalculatePositions();
}

void CarRacePositionCalculator::CalculatePositions() {
    // Negating the index sorts the furthest checkpoint first, while the smaller join number still
    // wins within it: index 3 gives -3, ahead of the -2 of index 2.
    const auto rank = [](const Ref<CarPosition>& car) { return std::pair(-car->carLastCheckPointIndex, car->checkPointJoinIndex); };
    SortInPlace(positions, rank);
    for (int i = 0; i < positions.Count(); ++i) positions[i]->MyPosition->Value = raceFinishedCount + i + 1;
    InGameHub::UpdatePositionTexts();
}

// Scales the time by the share of checkpoints reached, with the index counting from zero. For 60
// s, index 4 and 10 checkpoints, 5 are passed and the result is 60 / 5 * 10 = 120 s. At index 9 it
// would be 60 s again, so the least gap lifts it to 60.1 s.
float CarRacePositionCalculator::CalculateFinishTime(float finishedTime, int checkPointIndex, int checkPointCount) {
    constexpr float kLeastGap = 0.1f;  // s
    // With no checkpoints the clamp would have its bounds reversed and there would be nothing to
    // scale by.
    if (checkPointCount < 1) return finishedTime + kLeastGap;
    const auto passed = static_cast<float>(Clamp(checkPointIndex + 1, 1, checkPointCount));
    return std::max(finishedTime / passed * static_cast<float>(checkPointCount), finishedTime + kLeastGap);
}

void CarRacePositionCalculator::EstimateFinishTimes() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    const float playerTime = scene.playerActiveCarDravikValuesHolder->raceFinishTime->Value;
    const int checkPointCount = scene.standardCheckPointColliders->CheckPointColliders.colliderList.Count();
    for (const Ref<CarPosition>& car : positions) {
        const bool hasTime = car->finishTime->Value > 0;
        car->calculatedFinishTime->Value =
            hasTime ? car->finishTime->Value : CalculateFinishTime(playerTime, car->carLastCheckPointIndex, checkPointCount);
        // An AI car without a time is declared finished with its estimate. The player or a ghost
        // gets only the calculated value, and its finish time stays untouched.
        if (hasTime || !car->isAI) continue;
        car->finishTime->Value = car->calculatedFinishTime->Value;
        car->isRaceOverForCar->Value = true;
    }
}

void CarRacePositionCalculator::OnFinalizeObjectiveStates() {
    EstimateFinishTimes();
    const GameModeController_Base& mode = *ReferenceManager_RacingSystem::Instance()->gameModeManager->activeGameModeController;
    // Cars that cross the line in the same frame have the same time, and keep the order in which they did.
    std::ranges::stable_sort(allPositions, [&](const Ref<CarPosition>& x, const Ref<CarPosition>& y) {
        // Retired cars go behind the others whatever the mode says; among themselves they are
        // compared like the rest.
        if (x->hasRetired != y->hasRetired) return y->hasRetired;
        const int order = mode.CompareFinalPositions(*x, *y);
        // A negative order puts x ahead, and zero falls back to the places held so far.
        return order != 0 ? order < 0 : x->MyPosition->Value < y->MyPosition->Value;
    });
    // The places are overwritten only after the sort, because the comparison reads the old ones.
    for (int i = 0; i < allPositions.Count(); ++i) allPositions[i]->MyPosition->Value = i + 1;
}
