#include "ui/race/hud/positions/warning_bars.h"

#include "race/police/emergency_lane_police_controller.h"

DESCRIBE(EmergencyLaneHeatUI) {
    FIELD(root);
    FIELD(heatSlider);
    FIELD(lingerAfterExit);
}
DESCRIBE(EmergencyLanePoliceAlertUI) {
    FIELD(root);
    FIELD(bustedSlider);
}
DESCRIBE(GraphicColorPingPong) {
    FIELD(colorA);
    FIELD(colorB);
    FIELD(halfPeriod);
}
DESCRIBE(InRaceBarSlider) {}

void EmergencyLaneHeatUI::Update() {
    const Ref<EmergencyLanePoliceController> police = EmergencyLanePoliceController::Active();
    const bool shown =
        police && !police->IsTriggered && police->Heat > 0 && Time::Now() - police->LastInEmergencyLaneTime <= lingerAfterExit;
    root->SetActive(shown);
    if (shown) heatSlider->Set(police->HeatNormalized());
}

void EmergencyLanePoliceAlertUI::Update() {
    const Ref<EmergencyLanePoliceController> police = EmergencyLanePoliceController::Active();
    const bool shown = police && police->IsTriggered;
    root->SetActive(shown);
    if (shown) bustedSlider->Set(police->CaptureNormalized());
}

void GraphicColorPingPong::OnEnable() {
    graphic = Get<Graphic>();
    startTime = Time::Now();
    Update();
}

void GraphicColorPingPong::Update() {
    graphic->SetColor(Lerp(colorA, colorB, PingPong(static_cast<float>(Time::Now() - startTime) / halfPeriod, 1)));
}
