// What the car controller tells about the wheels of its car as a whole.
#include "vehicle/core/car_controller.h"
#include "vehicle/core/mean.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/wheel_collider.h"

namespace {

constexpr float kStillSlip = 0.1f;  // smaller averages count as none

// One turn covers 2 * pi * radius metres, times 60 for an hour and over 1000 for kilometres: 1000
// rpm on a 0.3 m wheel make about 113 km/h.
float ToSpeed(float rpm, float radius) { return rpm * radius * 2 * kPi * 60 / 1000; }  // km/h

// Calls with each wheel of the axle that is attached, and the physics' side of it.
template <class Use>
void ForEachWheel(const Ref<Torvex_Axle>& axle, Use use) {
    // Callers hand over axles unchecked, such as a differential's connectedAxle, so an empty one
    // just gives no wheels.
    if (!axle) return;
    for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider}) {
        if (!*wheel) continue;
        const Ref<WheelCollider>& physical = (*wheel)->WheelCollider();
        // A missing or disabled collider is left out altogether. Counted as 0 it would pull the
        // mean down.
        if (physical && physical->IsEnabled()) use(**wheel, *physical);
    }
}

// Wheels weigh the same, not axles: an axle with one usable wheel counts half as much as one with
// two.
template <class Value>
float MeanOf(const List<Ref<Torvex_Axle>>& axles, Value value) {
    Mean mean;
    for (const Ref<Torvex_Axle>& axle : axles)
        ForEachWheel(axle, [&](Torvex_WheelCollider& wheel, const WheelCollider& physical) { mean.Add(value(wheel, physical)); });
    return mean.Get();
}

}  // namespace

// The callback gets the mean itself instead of returning a number, so that it can leave a wheel
// out. An axle named by two driving differentials gives its wheels twice, once with each ratio.
template <class Value>
float Torvex_CarController::MeanOfDriven(Value value) {
    Mean mean;
    for (const Ref<Torvex_Differential>& differential : Differentials())
        if (IsDriving(differential))
            ForEachWheel(differential->connectedAxle, [&](Torvex_WheelCollider&, const WheelCollider& physical) {
                value(mean, physical, differential->finalDriveRatio);
            });
    return mean.Get();
}

// Averages over differentials, not wheels: ratios of 3.5 and 4.1 give 3.8.
float Torvex_CarController::GetFinalDriveRatio() {
    Mean ratio;
    for (const Ref<Torvex_Differential>& differential : Differentials())
        if (IsDriving(differential)) ratio.Add(differential->finalDriveRatio);
    return ratio.Get();
}
float Torvex_CarController::GetFinalDriveRatio(const Ref<Torvex_Axle>& axle) {
    Mean ratio;
    for (const Ref<Torvex_Differential>& differential : Differentials())
        if (IsDriving(differential) && differential->connectedAxle == axle) ratio.Add(differential->finalDriveRatio);
    return ratio.Get();
}

// Signs are kept while averaging, so slips of 0.5 and -0.5 cancel to 0. The threshold is put to
// the mean and not to each wheel.
float Torvex_CarController::GetAverageWheelSlip(const List<Ref<Torvex_Axle>>& axles) {
    const float slip = MeanOf(axles, [](Torvex_WheelCollider& wheel, const WheelCollider&) { return wheel.ForwardSlip(); });
    return std::abs(slip) < kStillSlip ? 0 : slip;
}
float Torvex_CarController::GetAverageWheelRadius(const List<Ref<Torvex_Axle>>& axles) {
    return MeanOf(axles, [](Torvex_WheelCollider&, const WheelCollider& physical) { return physical.radius; });
}
float Torvex_CarController::GetAverageWheelRadius(const Ref<Torvex_Axle>& axle) {
    return GetAverageWheelRadius(List<Ref<Torvex_Axle>>{axle});
}
// The sign goes before averaging, or wheels turning opposite ways would cancel out.
float Torvex_CarController::GetAverageWheelRPM(const List<Ref<Torvex_Axle>>& axles) {
    return MeanOf(axles, [](Torvex_WheelCollider&, const WheelCollider& physical) { return std::abs(physical.Rpm()); });
}

// The engine speed that would match the wheels: 500 rpm at a final drive of 3.5 and a gear ratio
// of 2 give 3500. A ratio of 0 or less gives 0.
float Torvex_CarController::GetAverageDrivenWheelEngineRPM(float gearRatioMagnitude) {
    if (gearRatioMagnitude <= 0) return 0;
    return MeanOfDriven([&](Mean& mean, const WheelCollider& wheel, float finalDrive) {
        if (finalDrive > 0) mean.Add(std::abs(wheel.Rpm()) * finalDrive * gearRatioMagnitude);
    });
}
float Torvex_CarController::GetAverageDrivenWheelSpeed() {
    return MeanOfDriven(
        [](Mean& mean, const WheelCollider& wheel, float) { mean.Add(ToSpeed(std::abs(wheel.Rpm()), wheel.radius)); });
}
// The way back from engine to road: 6000 rpm through a gear of 2 and a final drive of 3.5 turn the
// wheel at 857 rpm, with a 0.3 m radius about 97 km/h. Ratios of 0 are kept out because they are
// divided by.
float Torvex_CarController::GetAverageDrivenWheelTargetSpeed(float targetEngineRPM, float gearRatioMagnitude) {
    if (targetEngineRPM <= 0 || gearRatioMagnitude <= 0) return 0;
    return MeanOfDriven([&](Mean& mean, const WheelCollider& wheel, float finalDrive) {
        if (finalDrive > 0) mean.Add(ToSpeed(targetEngineRPM / gearRatioMagnitude / finalDrive, wheel.radius));
    });
}
// Keeps the sign, unlike the other averages of wheel speed here, so opposite turns cancel.
float Torvex_CarController::GetAverageDrivenWheelRPMSigned() {
    return MeanOfDriven([](Mean& mean, const WheelCollider& wheel, float) { mean.Add(wheel.Rpm()); });
}
