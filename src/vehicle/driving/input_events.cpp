// What the player's keys do to the car that he drives.
#include "engine/text/format.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/input_manager.h"
#include "vehicle/driving/stability.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/extras/recorder.h"
#include "vehicle/extras/trailer.h"

// Adds or removes the handlers for the player's keys; OnEnable and OnDisable call it as a pair.
// The events belong to the manager's class and not to a car, so every enabled Torvex_Input hears
// each key, and the handlers find out through PlayersCar whether it is meant for them.
void Torvex_Input::Listen(bool on) {
    // Generic because the events differ in their parameters. Adding and removing go through the
    // same list, so a handler entered below is covered both ways.
    auto listen = [on](auto& event, auto handler) { on ? event += handler : event -= handler; };
    using Manager = Torvex_InputManager;
    listen(Manager::OnPressedLowBeamLights, Bind<&Torvex_Input::OnPressedLowBeamLights>(this));
    listen(Manager::OnPressedHighBeamLights, Bind<&Torvex_Input::OnPressedHighBeamLights>(this));
    listen(Manager::OnPressedLeftIndicatorLights, Bind<&Torvex_Input::OnPressedLeftIndicatorLights>(this));
    listen(Manager::OnPressedRightIndicatorLights, Bind<&Torvex_Input::OnPressedRightIndicatorLights>(this));
    listen(Manager::OnPressedIndicatorLights, Bind<&Torvex_Input::OnPressedIndicatorLights>(this));
    // Applies just to adding. Removal runs through the whole list, so handlers that were added
    // before drivingKeysOnly was switched on are taken off too. Changing the setting while the
    // component is enabled has no effect on the keys until it is enabled again.
    if (on && drivingKeysOnly) return;
    listen(Manager::OnStartEngine, Bind<&Torvex_Input::OnStartEngine>(this));
    listen(Manager::OnStopEngine, Bind<&Torvex_Input::OnStopEngine>(this));
    listen(Manager::OnSteeringHelper, Bind<&Torvex_Input::OnSteeringHelper>(this));
    listen(Manager::OnTractionHelper, Bind<&Torvex_Input::OnTractionHelper>(this));
    listen(Manager::OnAngularDragHelper, Bind<&Torvex_Input::OnAngularDragHelper>(this));
    listen(Manager::OnABS, Bind<&Torvex_Input::OnABS>(this));
    listen(Manager::OnESP, Bind<&Torvex_Input::OnESP>(this));
    listen(Manager::OnTCS, Bind<&Torvex_Input::OnTCS>(this));
    listen(Manager::OnGearShiftedUp, Bind<&Torvex_Input::OnGearShiftedUp>(this));
    listen(Manager::OnGearShiftedDown, Bind<&Torvex_Input::OnGearShiftedDown>(this));
    listen(Manager::OnGearShiftedTo, Bind<&Torvex_Input::OnGearShiftedTo>(this));
    listen(Manager::OnGearShiftedToN, Bind<&Torvex_Input::OnGearShiftedToN>(this));
    listen(Manager::OnGearToggle, Bind<&Torvex_Input::OnGearToggle>(this));
    listen(Manager::OnAutomaticGear, Bind<&Torvex_Input::OnAutomaticGear>(this));
    listen(Manager::OnTrailerDetach, Bind<&Torvex_Input::OnTrailerDetach>(this));
    listen(Manager::OnRecord, Bind<&Torvex_Input::OnRecord>(this));
    listen(Manager::OnReplay, Bind<&Torvex_Input::OnReplay>(this));
}

// Gives null without a car or while the player may not control it, and the handlers then do
// nothing. They ask anew at each key press instead of keeping the pointer, since control can
// change hands in between.
Torvex_CarController* Torvex_Input::PlayersCar() {
    const Ref<Torvex_CarController>& car = CarController();
    return car && car->IsControllableByPlayer() ? car.Get() : nullptr;
}

void Torvex_Input::Inform(const std::string& text) {
    // The messages are a debugging aid: with the setting off, the keys work the same but nothing
    // is reported.
    if (TorvexSettings()->useInputDebugger) Torvex_Events::OnTorvexUIInformer(text);
}

// --- engine and aids ---

void Torvex_Input::OnStartEngine() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Engine()) return;
    // One key does both, so the state is read once before anything changes; the message and the
    // action then can't disagree.
    const bool running = car->Engine()->engineRunning;
    Inform(running ? "Killing Engine" : "Starting Engine");
    if (running) car->Engine()->StopEngine();
    else car->Engine()->StartEngine();
}
void Torvex_Input::OnStopEngine() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Engine()) return;
    // Unlike the start key this one never starts the engine, however often it is pressed.
    car->Engine()->StopEngine();
    Inform("Stopped Engine");
}

// Switches one aid of the car, named by a pointer to member, so that the six handlers below need
// no code of their own. An overload does the same for lights; the class in the pointer's type
// selects between them.
void Torvex_Input::Flip(bool Torvex_Stability::*aid, std::string_view name) {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Stability()) return;
    // A reference into the component, so the new value is in force at once and the message reports
    // the state after the switch.
    bool& on = (*car->Stability()).*aid;
    on = !on;
    Inform(Format("Switched {0} To {1}", name, on));
}
void Torvex_Input::OnSteeringHelper() { Flip(&Torvex_Stability::steeringHelper, "Steering Helper"); }
void Torvex_Input::OnTractionHelper() { Flip(&Torvex_Stability::tractionHelper, "Traction Helper"); }
void Torvex_Input::OnAngularDragHelper() { Flip(&Torvex_Stability::angularDragHelper, "Angular Drag Helper"); }
void Torvex_Input::OnABS() { Flip(&Torvex_Stability::ABS, "ABS"); }
void Torvex_Input::OnESP() { Flip(&Torvex_Stability::ESP, "ESP"); }
void Torvex_Input::OnTCS() { Flip(&Torvex_Stability::TCS, "TCS"); }

// --- gears ---

void Torvex_Input::OnGearShiftedUp() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Gearbox()) return;
    // A key pressed during a shift is dropped, not queued, so the running shift ends undisturbed.
    // The other shifting keys keep to this too.
    if (!car->Gearbox()->shiftingNow) car->Gearbox()->ShiftUp();
    Inform("Shifted Up");
}
void Torvex_Input::OnGearShiftedDown() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Gearbox()) return;
    if (!car->Gearbox()->shiftingNow) car->Gearbox()->ShiftDown();
    Inform("Shifted Down");
}
void Torvex_Input::OnGearShiftedTo(int gear) {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Gearbox()) return;
    // The number goes to the gearbox as it came; its range isn't checked here.
    if (!car->Gearbox()->shiftingNow) car->Gearbox()->ShiftToGear(gear);
    Inform(Format("Shifted To: {0}", gear));
}
void Torvex_Input::OnGearShiftedToN() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Gearbox()) return;
    if (!car->Gearbox()->shiftingNow) car->Gearbox()->ShiftToN();
    // Read after the call, because the message depends on where the gearbox is now and not on
    // which key was pressed.
    const bool neutral = car->Gearbox()->currentGearState.gearState == GearState::Neutral;
    Inform(neutral ? "Shifted To N" : "Shifted From N");
}
void Torvex_Input::OnGearToggle(TransmissionType type) {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Gearbox()) return;
    // Takes effect even during a shift. The type also steers the aids in VehicleAids: automatic
    // reverse needs Automatic, and so does swapping the pedals in a car with a gearbox.
    car->Gearbox()->transmissionType = type;
    Inform(Format("Automatic Gearbox = {0}", type));
}
void Torvex_Input::OnAutomaticGear(SemiAutomaticDNRPGear selector) {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Gearbox()) return;
    // Choosing a selector position brings its transmission type along, whichever was set before.
    // As this type isn't Automatic, VehicleAids no longer engages reverse by the brake pedal; the
    // selector is left to the driver.
    car->Gearbox()->transmissionType = TransmissionType::Automatic_DNRP;
    car->Gearbox()->automaticGearSelector = selector;
    Inform(Format("Automatic Gearbox = {0}", selector));
}

// --- lights ---

void Torvex_Input::Flip(bool Torvex_Lights::*lights, std::string_view name) {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Lights()) return;
    bool& on = (*car->Lights()).*lights;
    on = !on;
    Inform(Format("Switched {0} To {1}", name, on));
}
// Only one kind of them blinks at a time.
void Torvex_Input::FlipIndicators(bool Torvex_Lights::*side, std::string_view name) {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->Lights()) return;
    Torvex_Lights& lights = *car->Lights();
    // Saved before all three are cleared and put back after, so that Flip sees the old state of
    // this side. With the left ones blinking, the right key finds false and ends with just the
    // right on; the left key finds true and ends with all off.
    const bool on = lights.*side;
    lights.indicatorsLeft = lights.indicatorsRight = lights.indicatorsAll = false;
    lights.*side = on;
    // Does the actual switching and the message, so it has to come last.
    Flip(side, name);
}
void Torvex_Input::OnPressedLowBeamLights() { Flip(&Torvex_Lights::lowBeamHeadlights, "Low Beam Lights"); }
void Torvex_Input::OnPressedHighBeamLights() { Flip(&Torvex_Lights::highBeamHeadlights, "High Beam Lights"); }
void Torvex_Input::OnPressedLeftIndicatorLights() { FlipIndicators(&Torvex_Lights::indicatorsLeft, "Left Indicators"); }
void Torvex_Input::OnPressedRightIndicatorLights() { FlipIndicators(&Torvex_Lights::indicatorsRight, "Right Indicators"); }
void Torvex_Input::OnPressedIndicatorLights() { FlipIndicators(&Torvex_Lights::indicatorsAll, "All Indicators"); }

// --- extras ---

void Torvex_Input::OnTrailerDetach() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->OtherAddonsManager() || !car->OtherAddonsManager()->TrailAttacher()) return;
    // A Ref of its own, so the trailer can still be reached if detaching empties attachedTrailer.
    const Ref<Torvex_TrailerController> trailer = car->OtherAddonsManager()->TrailAttacher()->attachedTrailer;
    if (!trailer) return;
    trailer->DetachTrailer();
    Inform("Trailer Detached");
}
void Torvex_Input::OnRecord() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->OtherAddonsManager() || !car->OtherAddonsManager()->Recorder()) return;
    Torvex_Recorder& recorder = *car->OtherAddonsManager()->Recorder();
    recorder.Record();
    // The same key starts and stops, and the recorder decides which; its mode after the call tells
    // what happened.
    Inform(recorder.mode == Torvex_Recorder::RecorderMode::Record ? "Recording Started" : "Recording Stopped");
}
void Torvex_Input::OnReplay() {
    Torvex_CarController* car = PlayersCar();
    if (!car || !car->OtherAddonsManager() || !car->OtherAddonsManager()->Recorder()) return;
    Torvex_Recorder& recorder = *car->OtherAddonsManager()->Recorder();
    // As with recording, the mode has to be read after this call, or the message would describe
    // the state before the key was pressed.
    recorder.Play();
    Inform(recorder.mode == Torvex_Recorder::RecorderMode::Play ? "Replaying Started" : "Replaying Stopped");
}
