/*
 * Marks a car as the player's or an AI one when it is initialised, by a tag on its root and
 * colliders and a layer on its trigger object.
 */
#include "vehicle_bridge/parts/layer_and_tag.h"

#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "vehicle_bridge/parts/track_tags.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CarLayerAndTagController) { FIELD(carTriggerCollider); }

void CarLayerAndTagController::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    CarComponent::Init(controller, isRaceScene);
    const bool isPlayer = controller->GetCarComponent<DravikProxyControllerBase>()->isPlayer();
    const std::string tag(isPlayer ? TrackTags::Player : TrackTags::AICar);
    controller->object->tag = tag;
    // A trigger meets a single collider, so the tag on the root alone would not be enough.
    for (const Ref<Collider>& collider : GetAllInChildren<Collider>()) collider->object->tag = tag;
    carTriggerCollider->layer = LayerNamed(isPlayer ? "PlayerCarTriggerCollider" : "AICarTriggerCollider");
}
