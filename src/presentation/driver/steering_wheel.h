// A steering wheel's angle is positive to the right: its object turns by minus that about its axis.
#pragma once

#include "engine/math/vector.h"
#include "foundation/init/hooks.h"
#include "vehicle_bridge/parts/car_component.h"

class FloatVariable;

// The next angle on the way to the wanted one; a `smoothSpeed` of 0 is there at once.
inline float FollowSteering(float angle, float wanted, float smoothSpeed, float deltaTime) {
    return smoothSpeed > 0 ? Lerp(angle, wanted, smoothSpeed * deltaTime) : wanted;
}

// Turns the wheel of a car in which no driver's arms do.
class SteeringWheelVisual : public RaceCarComponent, public IUpdateInit {
public:
    Vector3 rotationAxis{0, 0, 1};  // in the wheel's space
    float maxAngle = 450;           // degrees at full steering
    float smoothSpeed = 12;         // a second

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& holder) override;
    void UpdateInit(float deltaTime) override;

private:
    Ref<Transform> steeringWheel;
    Quaternion baseRotation;
    Ref<FloatVariable> steerInput;
    float currentAngle = 0;
};

// The rim of a wheel's model, as its finest and largest mesh tells it.
struct SteeringWheelRim {
    Vector3 center;    // m, along the wheel's own axes
    float radius = 0;  // m, outside

    static std::optional<SteeringWheelRim> TryGet(const Transform& wheel);
};
