/*
 * Turns a car outside a race into a still exhibit. Awake switches off the proxy, driver and
 * exhausts, then starts a routine that disables the simulation once the body is at rest. While
 * enabled, this also answers a CarHub event by waking the simulation and starting the same wait
 * again.
 */
#include "vehicle_bridge/parts/car_component_manager.h"

#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "vehicle_bridge/proxy/player_proxy.h"

DESCRIBE(CarComponentManager) {
    FIELD(exhaustTRs);
    FIELD(driver).MayBeEmpty();
}

void CarComponentManager::Awake() {
    isRaceScene = GlobalVariablesHolder_SO::Instance()->IsRaceScene;
    carComponentController = Get<CarComponentController>();
    if (isRaceScene) return;
    if (const auto proxy = carComponentController->GetCarComponent<DravikProxyControllerBase>()) proxy->SetEnabled(false);
    if (driver) driver->object->SetActive(false);
    for (const Ref<Transform>& exhaust : exhaustTRs) exhaust->object->SetActive(false);
    StartRoutine(DisableDravikComponents());
}

void CarComponentManager::OnEnable() {
    subscriptions.Add(CarHub::OnEnableAndDisableDravikCarControllerFor1Frame,
                      Bind<&CarComponentManager::OnEnableAndDisableDravikCarControllerFor1Frame>(this));
}

void CarComponentManager::OnDisable() { subscriptions.Clear(); }

Routine CarComponentManager::DisableDravikComponents() {
    constexpr float kSettleTime = 0.3f;  // s
    constexpr float kRestSpeed = 0.01f;  // m/s
    const Ref<PlayerDravikProxyController> proxy = carComponentController->GetCarComponent<PlayerDravikProxyController>();
    // A car without the player's kind of proxy keeps its simulation as it is.
    if (!proxy) co_return;
    co_await NextFrame();
    // A body that has not begun to sink yet has no speed either, so the test below could pass at
    // once without this wait.
    co_await Seconds(kSettleTime);
    while (Get<RigidBody>()->Velocity().Length() >= kRestSpeed) co_await NextFrame();
    proxy->DisableDravikCarController(true);
}

// Something has changed how the car stands, such as its camber.
void CarComponentManager::OnEnableAndDisableDravikCarControllerFor1Frame() {
    // The event is subscribed to in races too, where the simulation must not be stopped.
    if (isRaceScene) return;
    const Ref<PlayerDravikProxyController> proxy = carComponentController->GetCarComponent<PlayerDravikProxyController>();
    if (!proxy) return;
    // Despite the name, the simulation runs for a frame, 0.3 s and as long as the body still moves
    // after that.
    proxy->DisableDravikCarController(false);
    StartRoutine(DisableDravikComponents());
}
