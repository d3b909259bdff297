/*
 * Ties a car's body and transform to the prop manager and rations the speed that props may take
 * from the car. Init finds the parts, and OnEnableInit fills the budget and registers the trigger.
 * After that, each penalty request first refills the budget by the time passed.
 */
#include "presentation/impacts/props/impact_prop_car_trigger.h"

#include "engine/physics/rigid_body.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "presentation/impacts/props/prop_impact_settings.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(ImpactPropCarTrigger) {}

void ImpactPropCarTrigger::Init(const Ref<CarComponentController>& controller, bool) {
    const Ref<DravikProxyControllerBase> proxy = controller->GetCarComponent<DravikProxyControllerBase>();
    IsPlayer = proxy && proxy->isPlayer();
    Body = controller->Get<RigidBody>();
    carTransform = controller->transform;
}

void ImpactPropCarTrigger::OnEnableInit() {
    penaltyBudgetKmh = PropImpactSettings_SO::Instance().carPenaltyBudgetKmhPerSecond;
    lastBudgetTime = Time::Now();
    PropImpactManager::RegisterTrigger(this);
}

void ImpactPropCarTrigger::OnDisableInit() { PropImpactManager::UnregisterTrigger(this); }

float ImpactPropCarTrigger::ConsumePenaltyBudget(float wantKmh) {
    if (wantKmh <= 0) return 0;
    const float rate = PropImpactSettings_SO::Instance().carPenaltyBudgetKmhPerSecond;
    const float passed = static_cast<float>(std::max(Time::Now() - std::exchange(lastBudgetTime, Time::Now()), 0.0));
    // With a rate of 10, 4 km/h left and 0.3 s passed, the budget is 7; a wish for 9 gets 7 and
    // leaves nothing.
    const float budget = std::min(rate, penaltyBudgetKmh + rate * passed), granted = std::min(wantKmh, budget);
    penaltyBudgetKmh = budget - granted;
    return granted;
}
