#include "vehicle_bridge/assists/start_speed_sync.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/wheel_collider.h"

void Torvex_StartSpeedSync::MatchWheelsAndGear(const Ref<Torvex_CarController>& car, float speedKmh) {
    constexpr float kLeastRadius = 0.05f;  // m
    if (!car || speedKmh <= 1) return;
    for (const Ref<Torvex_WheelCollider>& wheel : car->AllWheelColliders())
        if (const Ref<WheelCollider>& tyre = wheel->WheelCollider(); tyre && tyre->radius >= kLeastRadius)
            tyre->SetRotationSpeed(speedKmh / 3.6f / tyre->radius * kToDegrees);

    const Ref<Torvex_Gearbox>& gearbox = car->Gearbox();
    if (!gearbox || gearbox->shiftingNow || gearbox->IsInReverseGear()) return;
    const List<float>& reached = gearbox->TargetSpeeds();
    int gear = 0;
    while (gear + 1 < reached.Count() && reached[gear] <= speedKmh) ++gear;
    if (gear == gearbox->currentGear) return;
    gearbox->ShiftToGear(gear);
    if (car->Audio()) car->Audio()->nextShiftIsSilent = true;
}
