/*
 * Fits out the player's cockpit and keeps its displays up to date. CockpitFitter clones the
 * instruments into the cockpit during Init and colours the strips when the race starts.
 * CockpitDisplay adjusts the speed dial once, then copies gear, speed and nitro from the car's
 * shared state in each LateUpdate. DialNumbers builds its labels once, on Awake, so later changes
 * to its fields do not move them.
 */
#include "presentation/driver/cockpit.h"

#include "engine/app/program.h"
#include "engine/render/mesh_filter.h"
#include "engine/ui/world_text.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/scene_helpers.h"
#include "foundation/helpers/unit_helper.h"
#include "models/driving_position.h"
#include "presentation/car_references.h"
#include "presentation/driver/driver_seat.h"
#include "vehicle/damage_fx/lights/visual_dashboard.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CockpitFitter) { FIELD(fittings); }
DESCRIBE(CockpitDisplay) {
    FIELD(gear);
    FIELD(speed);
    FIELD(nitro);
    FIELD(gearColor);
    FIELD(shiftColor);
    FIELD(shiftShare);
}
DESCRIBE(DialNumbers) {
    FIELD(last);
    FIELD(step);
    FIELD(sweep);
    FIELD(radius);
    FIELD(size);
    FIELD(glow);
}

void CockpitFitter::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    // Stored ahead of the early return, because PaintStrips reads it even for a car without a
    // cockpit.
    car = controller->Get<CarReferenceHolderOnCarPrefab>();
    if (!car->cockpit || !car->driverSeat) return;
    SceneObject& fitted = *Clone(fittings, car->cockpit->transform);
    // The eye point is given in the seat's space, and the pose takes it into the cockpit's, where
    // the clone's local position counts.
    fitted.transform->SetLocalPosition(PoseIn(*car->cockpit->transform, *car->driverSeat->transform) * DrivingPosition::kEye);
    SetLayerRecursively(fitted, car->object->layer);
    // Without a display there is no first look to prepare for.
    if (Program::GetOptions().headless) return;
    // Behind the loading screen, not at the first look in the middle of a race.
    for (const Ref<MeshFilter>& part : car->cockpit->GetAllInChildren<MeshFilter>(true)) part->SharedMesh()->VertexCount();
}

// By then the car has its looks.
void CockpitFitter::OnEnableInit() { subscriptions.Add(RaceHub::OnRaceStarted, Bind<&CockpitFitter::PaintStrips>(this)); }
void CockpitFitter::OnDisableInit() { subscriptions.Clear(); }

void CockpitFitter::PaintStrips() {
    if (!car->cockpit) return;
    PropertyValues paint;
    paint.SetColor("_BaseColor", car->BodyMeshRenderer->SharedMaterial()->GetColor("_BaseColor"));
    // The colour is set as values on the renderer, for indices 1 and 2, and not written to a
    // material.
    for (const int strip : {1, 2}) car->cockpit->Get<Renderer>()->SetValues(paint, strip);
}

void CockpitDisplay::Start() {
    constexpr float kSomeKmh = 1000;
    // Scales the multiplier already there, so running this twice would convert twice. For miles
    // the factor is about 0.621; the large sample keeps it accurate even if the conversion rounds.
    car = GetInParents<CarComponentController>()->GetCarComponent<DravikProxyControllerBase>();
    // The needle counts in the player's unit too.
    Get<Torvex_Visual_Dashboard>()->speedDial.multiplier *=
        UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(kSomeKmh) / kSomeKmh;
}

void CockpitDisplay::LateUpdate() {
    // Until the car has its state holder, the displays keep what they show.
    if (!car || !car->activeCarDravikVariablesHolderSo) return;
    const ActiveCarDravikVariablesHolder_SO& state = *car->activeCarDravikVariablesHolderSo;
    gear->SetText(car->Dravik_IsGearboxInReverse() ? "R" : std::to_string(state.gear->Value));
    // At a highest speed of 8000 rpm the default share changes the colour from 7440 rpm.
    const Color color = state.rpm->Value >= car->Dravik_MaxEngineRPM() * shiftShare ? shiftColor : gearColor;
    if (color != gear->GetColor()) gear->SetColor(color);
    speed->SetText(std::to_string(std::abs(UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(state.speed->Value))));
    // The lower bound keeps an empty tank from scaling the bar to zero width.
    nitro->SetLocalScale({Clamp(state.nitroFillAmount->Value, 0.001f, 1), 1, 1});
}

void DialNumbers::Awake() {
    // A step of 0 or less would never reach the end, so it counts as 1.
    for (int number = 0; number <= last; number += std::max(step, 1)) {
        const Ref<SceneObject> label = SceneObject::Make(std::to_string(number), transform);
        // With the defaults 0 stands at -135 degrees, 4 at the top and 8 at 135.
        const float clockwise = Remap(number, 0, last, -sweep / 2, sweep / 2);
        label->layer = object->layer;
        // A positive turn about z runs counterclockwise, hence the minus sign. The small z offset
        // keeps the label out of the dial's own plane.
        label->transform->SetLocalPosition(Quaternion::Euler(0, 0, -clockwise) * Vector3{0, radius, -0.001f});
        WorldText& text = *label->Add<WorldText>();
        text.SetText(label->name);
        text.SetSize(size);
        text.SetGlow(glow);
    }
}
