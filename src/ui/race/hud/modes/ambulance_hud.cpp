#include "ui/race/hud/modes/ambulance_hud.h"

#include "career/catalogue/race_types.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/ambulance_game_mode_controller.h"
#include "race/modes/game_mode_manager.h"
#include "race/objectives/delivery_objective.h"
#include "race/scene_scripts/hud/ecg_monitor_ui.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(DeliveryHudControllerAmbulance) {
    FIELD(conditionSlider);
    FIELD(bpmValueText);
    FIELD(monitor).MayBeEmpty();
    FIELD(bpmLerpDuration);
    FIELD(heartIcon).MayBeEmpty();
    FIELD(lubScaleAmount);
    FIELD(dubScaleAmount);
    FIELD(pulseAmountByIntensity);
    FIELD(pulseAttack);
    FIELD(pulseDecay);
}

namespace {
constexpr float kUnseenChange = 0.0005f;  // of the bar
}

void DeliveryHudControllerAmbulance::SetUIElements() {
    deliveryObjective = PlayedObjective<DeliveryObjective>();
    if (deliveryObjective && deliveryObjective->subType != DeliverySubType::Ambulance) deliveryObjective = nullptr;
    if (!deliveryObjective) return object->SetActive(false);
    SetTitle();
    smoothedRatio = deliveryObjective->BpmRatio();
    ratioVelocity = 0;
    ApplyRatio();
}

void DeliveryHudControllerAmbulance::UpdateInit(float deltaTime) {
    if (!deliveryObjective) return;
    if (deltaTime > 0) SmoothRatio(deltaTime);
    UpdateHeartPulse();
}

void DeliveryHudControllerAmbulance::SmoothRatio(float deltaTime) {
    const float target = deliveryObjective->BpmRatio();
    if (std::abs(target - smoothedRatio) < kUnseenChange && std::abs(ratioVelocity) < 0.001f) {
        smoothedRatio = target;
        ratioVelocity = 0;
    } else {
        smoothedRatio = SmoothDamp(smoothedRatio, target, ratioVelocity, bpmLerpDuration * 0.345f, INFINITY, deltaTime);
    }
    ApplyRatio();
}

void DeliveryHudControllerAmbulance::ApplyRatio() {
    if (std::abs(smoothedRatio - conditionSlider->Value()) > kUnseenChange) conditionSlider->Set(smoothedRatio);
    const int bpm = RoundToInt(Lerp(deliveryObjective->bpmBaseline, deliveryObjective->maxHeartRateBpm, smoothedRatio));
    if (std::exchange(shownBpm, bpm) != bpm) bpmValueText->SetText(std::to_string(bpm));
    if (!monitor) return;
    monitor->SetBpm(static_cast<float>(bpm));
    monitor->SetNormalizedRisk(smoothedRatio);
}

float DeliveryHudControllerAmbulance::PulseEnvelope(float seconds) const {
    return seconds < pulseAttack ? seconds / pulseAttack : std::exp(-(seconds - pulseAttack) / pulseDecay);
}

void DeliveryHudControllerAmbulance::UpdateHeartPulse() {
    if (!ambulanceController) {
        const GameModeManager& modes = *ReferenceManager_RacingSystem::Instance()->gameModeManager;
        ambulanceController = modes.activeGameModeController.As<AmbulanceGameModeController>();
    }
    if (!heartIcon || !ambulanceController) return;
    const AmbulanceGameModeController& heart = *ambulanceController;
    float scale = 1;
    if (heart.IsBeating)
        scale += Lerp(pulseAmountByIntensity.x, pulseAmountByIntensity.y, heart.HeartbeatIntensity()) *
                 (lubScaleAmount * PulseEnvelope(heart.TimeSinceLub) + dubScaleAmount * PulseEnvelope(heart.TimeSinceDub));
    if (std::abs(scale - heartIcon->LocalScale().x) >= 0.001f) heartIcon->SetLocalScale({scale, scale, 1});
}
