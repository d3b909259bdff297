/*
 * Samples a car at each physics step into a clip, and later feeds the clip back to it step by
 * step. Record switches sampling on and off; FixedUpdate does the sampling, and SaveRecord names
 * the clip, lists it and writes its file. Play sets the car on the first pose and starts the
 * Replay routine, which hands each sample to Drive and sets the velocities. The mode is what they
 * share: Replay goes on only while it is Play, and Stop gives the controls back.
 */
#include "vehicle/extras/recorder.h"

#include "engine/physics/rigid_body.h"
#include "engine/storage/files.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/records.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/driving/input.h"
#include "vehicle/damage_fx/lights/lights.h"

DESCRIBE_ENUM(Torvex_Recorder::RecorderMode, Neutral, Play, Record);
DESCRIBE(Torvex_Recorder) {
    Order(-11);
    FIELD(recorded).MayBeEmpty();
}

bool Torvex_Recorder::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Recorder, this); }

// While a clip plays, the overrides are set again at each step, so that something else that clears
// them does not keep the car for long.
void Torvex_Recorder::FixedUpdate() {
    if (mode == RecorderMode::Record) TakeSample();
    if (mode == RecorderMode::Play) OverrideVehicle(true);
}

void Torvex_Recorder::Record() {
    if (mode == RecorderMode::Record) {
        mode = RecorderMode::Neutral;
        SaveRecord();
    } else {
        mode = RecorderMode::Record;
        samples = New<RecordedClip>();
    }
}

// One entry goes to each of the three lists, which keeps them equally long as IsPlayable demands.
// gearInput is not sampled and keeps its default of 1.
void Torvex_Recorder::TakeSample() {
    Torvex_CarController& car = *CarController();
    samples->inputs.push_back({.throttleInput = car.throttleInput_P,
                               .brakeInput = car.brakeInput_P,
                               .steerInput = car.steerInput_P,
                               .handbrakeInput = car.handbrakeInput_P,
                               .clutchInput = car.clutchInput_P,
                               .nosInput = car.nosInput_P,
                               .direction = car.direction,
                               .currentGear = car.currentGear,
                               .gearState = car.Gearbox() ? car.Gearbox()->currentGearState.gearState : GearState::Neutral,
                               .NGear = car.NGearNow,
                               .lowBeamHeadLightsOn = car.lowBeamLights,
                               .highBeamHeadLightsOn = car.highBeamLights,
                               .indicatorsLeft = car.indicatorsLeftLights,
                               .indicatorsRight = car.indicatorsRightLights,
                               .indicatorsAll = car.indicatorsAllLights});
    samples->transforms.push_back({car.transform->Position(), car.transform->Rotation()});
    samples->rigids.push_back({car.Rigid()->Velocity(), car.Rigid()->AngularVelocity()});
}

void Torvex_Recorder::SaveRecord() {
    if (TorvexSettings()->verboseLog) LogInfo("Record saved!");
    const Ref<Torvex_Records>& all = Torvex_Records::Instance();
    // The copy is what gets a name and is kept; samples remains a separate object.
    recorded = Clone(samples);
    // After a deletion the count names a clip that is still there.
    int number = all ? all->records.Count() : 0;
    // With three clips listed the first try is "3_" and the car's name, then "4_" and so on until
    // no file of that name can be read. Without Torvex_Records the numbers begin at 0.
    do recorded->recordName = std::to_string(number++) + "_" + CarController()->object->name;
    while (Files::Read(Torvex_RecordIO::FileOf(recorded->recordName)));
    // The clip is listed before it is written, so it can be played in this session even when the
    // write fails.
    if (all) all->records.push_back(recorded);
    Torvex_RecordIO::Save(recorded);
}

void Torvex_Recorder::Play() {
    if (recorded) Play(recorded);
}

void Torvex_Recorder::Play(const Ref<RecordedClip>& clip) {
    // This comes before all checks: a call during a replay stops that replay, yet leaves the new
    // clip as the one that the next Play() starts.
    recorded = clip;
    if (!clip) return;
    if (TorvexSettings()->verboseLog) LogInfo("Replaying record " + clip->recordName);
    if (mode == RecorderMode::Play) return Stop();
    if (!clip->IsPlayable()) return LogWarning("Torvex: The replay '" + clip->recordName + "' is damaged.");
    // Stop only changes the mode, and the old routine still waits for its physics step. If it woke
    // after the mode is Play again, it would go on beside the new one.
    StopAllRoutines();  // a replay that was stopped in this step
    mode = RecorderMode::Play;
    if (!clip->transforms.empty())
        CarController()->transform->SetPose(clip->transforms[0].position, clip->transforms[0].rotation);
    StartRoutine(Replay(clip));
}

// The Ref is taken by value so that the routine holds the clip across its waits, even when
// recorded is given another one meanwhile.
Routine Torvex_Recorder::Replay(Ref<RecordedClip> clip) {
    // Only the first pose is ever set; from there the car moves by the recorded velocities. They
    // are read at the index of the inputs without a check, relying on IsPlayable in Play.
    for (int i = 0; i < clip->inputs.Count() && mode == RecorderMode::Play; ++i) {
        Drive(clip->inputs[i]);
        CarController()->Rigid()->SetVelocity(clip->rigids[i].velocity);
        CarController()->Rigid()->SetAngularVelocity(clip->rigids[i].angularVelocity);
        co_await PhysicsStep();
    }
    Stop();
}

void Torvex_Recorder::Drive(const VehicleInput& step) {
    OverrideVehicle(true);
    Torvex_CarController& car = *CarController();
    if (car.Inputs())
        car.Inputs()->OverrideInputs(New<Torvex_Inputs>(step.throttleInput, step.brakeInput, step.steerInput, step.handbrakeInput,
                                                        step.clutchInput, step.nosInput, Vector2()));
    // Gear 7 on a car with five ratios becomes 4, the last index. Without ratios, the inner max
    // turns -1 into 0.
    if (const Ref<Torvex_Gearbox>& gearbox = car.Gearbox())  // the clip may come from a car with more gears
        gearbox->OverrideGear(std::min(step.currentGear, std::max(gearbox->gearRatios.Count() - 1, 0)), step.gearInput,
                              step.gearState);
    if (const Ref<Torvex_Lights>& lights = car.Lights()) {
        lights->lowBeamHeadlights = step.lowBeamHeadLightsOn;
        lights->highBeamHeadlights = step.highBeamHeadLightsOn;
        lights->indicatorsLeft = step.indicatorsLeft;
        lights->indicatorsRight = step.indicatorsRight;
        lights->indicatorsAll = step.indicatorsAll;
    }
}

void Torvex_Recorder::Stop() {
    mode = RecorderMode::Neutral;
    OverrideVehicle(false);
}

// The input and the gearbox are switched together, so that the driver does not keep one of them
// during a replay. A car that lacks either is served as far as it goes.
void Torvex_Recorder::OverrideVehicle(bool on) {
    if (const Ref<Torvex_Input>& input = CarController()->Inputs())
        input->overridePlayerInputs = input->overrideExternalInputs = on;
    if (const Ref<Torvex_Gearbox>& gearbox = CarController()->Gearbox()) gearbox->overrideGear = on;
}
