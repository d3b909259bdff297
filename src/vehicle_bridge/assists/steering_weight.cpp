#include "vehicle_bridge/assists/steering_weight.h"

#include "cars/performance/physics_settings.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/assists/dynamic_steering.h"
#include "vehicle_bridge/physics/behavior_baseline.h"
#include "vehicle_bridge/physics/physics_runtime_config.h"

DESCRIBE(SteeringWeightListener) {}

SteeringWeight SteeringWeightTuning::Current() {
    return GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->SteeringWeight();
}

float SteeringWeightTuning::CurveMultiplier(SteeringWeight weight) {
    switch (weight) {
        case SteeringWeight::Medium: return 1.3f;
        case SteeringWeight::Heavy: return 1.5f;
        default: return 1;
    }
}

Curve SteeringWeightTuning::ScaledCurve(const Curve& curve, SteeringWeight weight) {
    List<CurveKey> keys = curve.Keys();
    for (CurveKey& key : keys)
        if (key.time > HighSpeedCurveFromKmh) key.value *= CurveMultiplier(weight);
    Curve scaled = curve;
    scaled.SetKeys(std::move(keys));
    return scaled;
}

void SteeringWeightTuning::ApplySteering(const SceneObject& car, const CarSteeringTuning& tuning, SteeringWeight weight) {
    const Ref<CarSteeringTuning> weighted = CopyOfRecord(tuning);
    if (weight != SteeringWeight::Light) weighted->lateralVelocityDamping = DampedLateralVelocityDamping;
    for (const auto& steering : car.GetAllInChildren<Torvex_DynamicAxleSteerAngle>(true)) steering->ApplyTuning(*weighted);
}

void SteeringWeightTuning::ConfigureBeforeActivation(SceneObject& car, const CarSteeringTuning& tuning,
                                                     const Ref<CarBehaviorBaseline_SO>& baseline) {
    car.GetOrAdd<SteeringWeightListener>();
    const SteeringWeight weight = Current();
    if (weight == SteeringWeight::Light) return;
    ApplySteering(car, tuning, weight);
    if (!baseline) return;
    const Ref<Torvex_BehaviorType> weighted = CopyOfRecord(*baseline->behavior);
    weighted->steeringCurve = ScaledCurve(weighted->steeringCurve, weight);
    car.Get<CarBehaviorBaselineApplier>()->Configure(weighted);
}

void SteeringWeightTuning::ApplyToActiveCar(const SceneObject& car) {
    const Ref<CarPhysicsRuntimeConfig_SO> config = CarPhysicsRuntimeConfig_SO::Load();
    ApplySteering(car, *config->settings->steering, Current());
    if (!config->behaviorBaseline) return;
    const Curve& plain = config->behaviorBaseline->behavior->steeringCurve;
    car.Get<Torvex_CarController>()->Inputs()->steeringCurve = ScaledCurve(plain, Current());
}

void SteeringWeightListener::OnEnable() {
    subscriptions.Add(CommonHub::OnSteeringWeightChanged, Bind<&SteeringWeightListener::OnChanged>(this));
}
void SteeringWeightListener::OnDisable() { subscriptions.Clear(); }
