#include "presentation/lights/car_light_controller.h"

DESCRIBE(CarLightController) { FIELD(sirenOn); }

void CarLightController::SetCaptureZone(float radius, bool visible) {
    captureZoneRadius = std::max(radius, 0.f);
    captureZoneVisible = visible;
}
