/*
 * Turns a car's place on the track into a ratio of the way to the finish, which the subclasses
 * show as a bar or a percentage. Init has to come first: it takes the car and builds a table of
 * distances from each checkpoint to the finish. UpdateInit then compares the distance left with
 * the total and passes the ratio to SetValue. The isReady flag holds this back until Init
 * succeeds, and again after the finish or the race end.
 */
#include "ui/race/hud/positions/checkpoint_progress.h"

#include "career/track.h"
#include "cars/spawning/dravik_proxy.h"
#include "engine/physics/collider.h"
#include "engine/ui/label.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/string_helper.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/car_check_point_controller.h"
#include "race/track/check_points.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(CheckpointProgressUI_Base) {}
DESCRIBE(SliderProgressUI) { FIELD(Slider).MayBeEmpty(); }
DESCRIBE(PercentProgressUI) { FIELD(progressText); }

List<float> CheckpointProgressUI_Base::DistancesToFinish(const List<Vector3>& checkpoints) {
    List<float> distances(checkpoints.size());
    // Summed from the back, with the last entry left at 0: legs of 100 and 50 m give 150, 50, 0.
    // Fewer than two checkpoints skip the loop.
    for (int i = checkpoints.Count() - 2; i >= 0; --i)
        distances[i] = distances[i + 1] + Distance(checkpoints[i], checkpoints[i + 1]);
    return distances;
}

void CheckpointProgressUI_Base::Init(const Ref<Transform>& car) {
    const Track_SO& track = *ActiveRace().trackSo;
    carTransform = car;
    carCheckPointController = car->GetInChildren<CarCheckPointController>(true);
    checkPoints = ReferenceManager_RacingSystem::Instance()->standardCheckPointColliders;
    isReady = carCheckPointController && checkPoints;
    if (!isReady) return;

    endCP = track.FinishCPIndex;
    List<Vector3> places;
    // Starts at checkpoint 0 and includes the finish, so a checkpoint's index is also its index in
    // distanceArray.
    for (int i = 0; i <= endCP; ++i)
        places.push_back(checkPoints->CheckPointColliders.GetCheckPointTransformByIndexWithLoop(i)->Position());
    distanceArray = DistancesToFinish(places);
    // A first total from the start checkpoint, which OnRaceStarted replaces with the distance from
    // where the car then stands.
    totalDistance = DistanceVia(track.StartCPIndex);
}

float CheckpointProgressUI_Base::DistanceVia(int checkpoint) const {
    // The next checkpoint can lie beyond the finish, where the table has no entry.
    const int index = Clamp(checkpoint, 0, endCP);
    const Vector3 car = carTransform->Position();
    const Collider& gate = *checkPoints->CheckPointColliders.GetCheckPointColliderByIndexWithLoop(index);
    // Straight to the nearest point of the gate, then along the checkpoints: 40 m before a gate
    // with 150 m behind it gives 190.
    return Distance(car, gate.ClosestPoint(car)) + distanceArray[index];
}

float CheckpointProgressUI_Base::GetLeftDistance() const { return DistanceVia(carCheckPointController->nextCheckPointIndex); }

void CheckpointProgressUI_Base::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&CheckpointProgressUI_Base::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&CheckpointProgressUI_Base::OnRaceEnd>(this));
}

void CheckpointProgressUI_Base::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    subscriptions.Clear();
}

void CheckpointProgressUI_Base::OnRaceStarted() {
    if (isReady && carCheckPointController) totalDistance = GetLeftDistance();
}

void CheckpointProgressUI_Base::UpdateInit(float) {
    if (!isReady || !carCheckPointController) return;
    // Once the finish is passed, this frame still sends a full 1 and later frames send nothing.
    // Before that, 250 m left of 1000 gives 0.75, and a total of 0 also counts as done.
    isReady = carCheckPointController->nextCheckPointIndex <= endCP;
    SetValue(isReady && totalDistance > 0 ? 1 - GetLeftDistance() / totalDistance : 1);
}

Slider& SliderProgressUI::Bar() {
    // The field hides the type of the same name, hence the leading colons.
    if (!Slider) Slider = Get<::Slider>();
    return *Slider;
}

void SliderProgressUI::Prepare(const Ref<Transform>& car) {
    // Emptied first, because a failed Init leaves nothing that would overwrite an old value.
    Bar().Set(Bar().Least());
    Init(car);
}

void SliderProgressUI::ToggleSliderHandleRect(bool toggleValue) { Bar().handle->object->SetActive(toggleValue); }

// In steps finer than a pixel: between them the canvas need not be built anew.
void SliderProgressUI::SetValue(float ratio) { Bar().Set(ratio - std::fmod(ratio, 1 / 1024.f)); }

void PercentProgressUI::OnEnableInit() {
    CheckpointProgressUI_Base::OnEnableInit();
    // Goes into the base's subscriptions, so the base's OnDisableInit removes it too.
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&PercentProgressUI::OnPlayerCarSpawned>(this));
}

void PercentProgressUI::OnPlayerCarSpawned(Ref<IDravikProxy> car) { Init(car->carTransform()); }
void PercentProgressUI::SetValue(float ratio) { progressText->SetText(StringHelper::NumberDoubleDigit(ToInt(ratio * 100))); }
