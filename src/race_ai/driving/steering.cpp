#include "race_ai/driving/steering.h"

#include "race_ai/core/rival_driver.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/driving/input.h"

namespace RaceAI {

float PursuitAngleDeg(Vector3 localAim, float wheelbase) {
    const float distanceSqr = FlatLengthSqr(localAim);
    return distanceSqr > 0.01f ? std::atan(2 * localAim.x / distanceSqr * wheelbase) * kToDegrees : 0;
}

float UndoSteerProcessing(float steer, float deadzone, float curveFactor) {
    if (std::abs(steer) < 0.0001f) return steer;
    return Sign(steer) * std::min(1.f, deadzone + (1 - deadzone) * std::abs(steer) / std::max(0.01f, curveFactor));
}

// A rival asks for no more travel sideways than it can make by the time that it gets there.
float Steering::AimLateral(float lookAhead) const {
    const float wanted = driver.gap.lateral;
    const auto& beside = driver.lanes.Beside();
    if (driver.IsPolice() || !beside) return wanted;
    const Vector3 velocity = driver.car.Velocity();
    const float arrival = lookAhead / std::max(5.f, Dot(velocity, beside->forward));
    if (driver.planner.IsTracked()) return driver.planner.plan.LateralAt(driver.planner.PlanAge() + arrival).lateral;
    const float actual = beside->LateralOf(driver.car.position), missing = wanted - actual;
    if (missing * Dot(velocity, beside->Right()) < 0) return wanted;
    return MoveTowards(actual, wanted, arrival * driver.planner.LateralSpeedCap(std::abs(missing)));
}

Vector3 Steering::AimPoint() const {
    const float lookAhead =
        Remap(driver.car.SpeedKmh(), 0, tuning.lookAheadSpeedKmhForMax, tuning.lookAheadDistanceMin, tuning.lookAheadDistanceMax);
    const LanePlace place = driver.lanes.Ahead(lookAhead);
    return place.point + place.Right() * AimLateral(lookAhead);
}

float Steering::RoadYawWindow() const {
    return driver.IsPolice() ? driver.Police().roadYawCurvatureWindow : std::max(5.f, tuning.roadYawCurvatureWindow);
}

void Steering::Aim(float seconds) {
    const OwnCar& car = driver.car;
    const Vector3 toAim = (AimPoint() - car.position).Flat();
    const float angle = PursuitAngleDeg({Dot(toAim, car.right), 0, Dot(toAim, car.forward)}, car.wheelbase);
    float yawRateDeg = car.YawRate() * kToDegrees;
    if (driver.IsPolice() ? driver.Police().yawDampingRelativeToRoad : tuning.yawDampingRelativeToRoad)
        yawRateDeg -= driver.lanes.RoadYawRateDeg(RoadYawWindow());
    const float wanted = Clamp(angle / car.maxSteerAngleDeg * tuning.steerGain, -1, 1) -
                         yawRateDeg * tuning.yawDampingFactor / car.maxSteerAngleDeg;
    value = Lerp(value, Clamp(wanted, -1, 1), tuning.steerSmooth * seconds);
}

float Steering::AsInput() const {
    const Ref<Torvex_Input>& input = driver.car.controller->Inputs();
    const bool compensates =
        driver.IsPolice() ? driver.Police().compensateTorvexSteerProcessing : tuning.compensateTorvexSteerProcessing;
    if (!compensates || !input) return value;
    const Curve& curve = input->steeringCurve;
    return UndoSteerProcessing(value, input->steeringDeadzone,
                               curve.Keys().empty() ? 1 : curve.At(std::abs(driver.car.SpeedKmh())));
}

}  // namespace RaceAI
