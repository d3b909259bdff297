#pragma once

#include "ui/race/hud/modes/hud_controller_base.h"

class AmbulanceGameModeController;
class DeliveryObjective;
class EcgMonitorUI;
class Label;
class RectTransform;
class Slider;

// The patient's heart: its rate as a bar, a number and a trace, and an icon that beats with what is heard.
class DeliveryHudControllerAmbulance : public HudController_Base {
public:
    Ref<Slider> conditionSlider;
    Ref<Label> bpmValueText;
    Ref<EcgMonitorUI> monitor;     // may be missing
    float bpmLerpDuration = 1.2f;  // s
    Ref<RectTransform> heartIcon;
    float lubScaleAmount = 0.22f, dubScaleAmount = 0.12f;
    Vector2 pulseAmountByIntensity{0.6f, 1.3f};    // at rest, and at the worst
    float pulseAttack = 0.05f, pulseDecay = 0.09f;  // s

    float PulseEnvelope(float seconds) const;
    void UpdateInit(float deltaTime) override;

protected:
    void SetUIElements() override;

private:
    void SmoothRatio(float deltaTime);
    void ApplyRatio();
    void UpdateHeartPulse();

    Ref<DeliveryObjective> deliveryObjective;
    Ref<AmbulanceGameModeController> ambulanceController;
    float smoothedRatio = 0, ratioVelocity = 0;
    int shownBpm = -1;
};
