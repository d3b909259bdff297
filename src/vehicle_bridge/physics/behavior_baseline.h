// The handling that all racing cars share: aids, steering curve, tyres, springs. It takes the place of the simulation's presets.
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/scene_object.h"
#include "vehicle/core/behavior_type.h"
#include "vehicle_bridge/physics/record_copy.h"

class Torvex_CarController;

class CarBehaviorBaseline_SO : public DataAsset {
public:
    Ref<Torvex_BehaviorType> behavior = New<Torvex_BehaviorType>();

    void CopyFrom(const Torvex_BehaviorType& record) { behavior = CopyOfRecord(record); }
};

// Writes a baseline into its car after the first physics step, when the wheels know their own springs. Then it ends.
class CarBehaviorBaselineApplier : public Component {
public:
    Ref<Torvex_BehaviorType> behavior;

    void Configure(const Ref<Torvex_BehaviorType>& record) { behavior = record; }
    static void Apply(Torvex_CarController& car, const Torvex_BehaviorType& record);

    Routine OnEnable();
};
