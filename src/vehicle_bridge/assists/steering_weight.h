// The player's setting "steering weight": the heavier, the more the car answers at speed, and the less it slides.
#pragma once

#include "engine/math/curve.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/settings.h"

class CarBehaviorBaseline_SO;
class CarSteeringTuning;

class SteeringWeightTuning {
public:
    static constexpr float HighSpeedCurveFromKmh = 100;        // keys of the steering curve above it are raised
    static constexpr float DampedLateralVelocityDamping = 12;  // for all weights but Light

    static SteeringWeight Current();
    static float CurveMultiplier(SteeringWeight weight);
    static Curve ScaledCurve(const Curve& curve, SteeringWeight weight);
    static void ApplySteering(const SceneObject& car, const CarSteeringTuning& tuning, SteeringWeight weight);

    // After the car's physics were applied: the baseline that follows would overwrite the curve, so it gets the weighted one.
    static void ConfigureBeforeActivation(SceneObject& car, const CarSteeringTuning& tuning,
                                          const Ref<CarBehaviorBaseline_SO>& baseline);
    static void ApplyToActiveCar(const SceneObject& car);
};

// Follows the setting during a race.
class SteeringWeightListener : public Component {
public:
    void OnEnable();
    void OnDisable();

private:
    void OnChanged(SteeringWeight) { SteeringWeightTuning::ApplyToActiveCar(*object); }
    Subscriptions subscriptions{this};
};
