/*
 * Turns a car's steering wheel by the smoothed steering input, and finds the size and centre of a
 * wheel's rim from the bounds of its meshes.
 */
#include "presentation/driver/steering_wheel.h"

#include "engine/render/mesh_filter.h"
#include "presentation/car_references.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(SteeringWheelVisual) {
    FIELD(rotationAxis);
    FIELD(maxAngle);
    FIELD(smoothSpeed);
}

void SteeringWheelVisual::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    steeringWheel = controller->Get<CarReferenceHolderOnCarPrefab>()->steeringWheel;
    // This rotation counts as straight ahead and each later turn is put on top of it, so the wheel
    // must be unturned here.
    baseRotation = steeringWheel->LocalRotation();
}

void SteeringWheelVisual::SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& holder) {
    RaceCarComponent::SetActiveCarDravikVariables(holder);
    steerInput = holder->steerInput;
}

void SteeringWheelVisual::UpdateInit(float deltaTime) {
    if (!steerInput) return;
    currentAngle = FollowSteering(currentAngle, steerInput->Value * maxAngle, smoothSpeed, deltaTime);
    steeringWheel->SetLocalRotation(baseRotation * Quaternion::AngleAxis(-currentAngle, rotationAxis));
}

std::optional<SteeringWheelRim> SteeringWheelRim::TryGet(const Transform& wheel) {
    constexpr float kSmallestRim = 0.05f;  // m
    Ref<MeshFilter> chosen;
    std::pair<bool, float> best;  // whether it is of the finest level, and its radius
    for (const Ref<MeshFilter>& filter : wheel.GetAllInChildren<MeshFilter>(true)) {
        if (!filter->SharedMesh()) continue;
        const std::string& name = filter->object->name;
        const Vector3 half = filter->SharedMesh()->GetBounds().extents * filter->transform->Scale();
        // Pairs compare by their first part: a LOD0 mesh of radius 0.18 beats another of 0.25, and
        // size decides only between equals. On a tie the first one found stays.
        const std::pair rank{name.find("LOD0") != name.npos || name.find("LOD 0") != name.npos, std::max(half.x, half.y)};
        if (chosen && rank <= best) continue;
        chosen = filter;
        best = rank;
    }
    // With no mesh, or one too small for a rim, the answer is empty, and WheelShape::Of goes by
    // the grips.
    if (!chosen || best.second < kSmallestRim) return std::nullopt;
    const Vector3 center = chosen->transform->ToWorld(chosen->SharedMesh()->GetBounds().center);
    return SteeringWheelRim{wheel.DirectionToLocal(center - wheel.Position()), best.second};
}
