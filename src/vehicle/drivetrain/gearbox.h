#pragma once

#include "vehicle/core/component.h"
#include "vehicle/core/drivetrain_types.h"
#include "vehicle/core/torque.h"

struct CurrentGearState {
    GearState gearState = GearState::InForwardGear;
};

// Multiplies the torque by the ratio of its gear, and hands each differential an equal share. Gears count from 0.
class Torvex_Gearbox : public Torvex_Component {
public:
    bool overrideGear = false;  // it does nothing by itself
    List<float> gearRatios = {4.35f, 2.5f, 1.66f, 1.23f, 1, 0.85f};
    bool useDedicatedReverseRatio = false;
    float reverseGearRatio = 0;  // positive
    int currentGear = 0;
    Event<int> OnGearChanged;
    float gearInput = 0;  // 1 while a gear is engaged
    bool forceToNGear = false;
    bool forceToRGear = false;
    CurrentGearState currentGearState;
    GearState defaultGearState = GearState::InForwardGear;
    float shiftingTime = 0.2f;          // seconds
    float maxSpeedToShiftReverse = 20;  // km/h
    bool shiftingNow = false;
    bool dontShiftTimer = true;         // after a shift it holds the gear for a second
    float lastTimeShifted = 0;          // what is left of that second
    bool automaticTransmission = true;  // nobody reads it; transmissionType decides
    TransmissionType transmissionType = TransmissionType::Automatic;
    SemiAutomaticDNRPGear automaticGearSelector = SemiAutomaticDNRPGear::D;
    float shiftThreshold = 0.8f;  // share of a gear's target speed that it takes to shift up
    float shiftUpRPM = 5500;
    float shiftDownRPM = 2750;
    float receivedTorqueAsNM = 0;
    float producedTorqueAsNM = 0;
    Torvex_Event_Output outputEvent;
    Torvex_Output output;

    float CurrentGearRatio() const;  // negative in reverse
    float ReverseGearRatio() const;
    float LastForwardGearRatio() const { return gearRatios.empty() ? 0 : gearRatios.back(); }
    bool IsInReverseGear() const { return currentGearState.gearState == GearState::InReverseGear; }
    bool IsParked() const {  // by its selector
        return transmissionType == TransmissionType::Automatic_DNRP && automaticGearSelector == SemiAutomaticDNRPGear::P;
    }
    const List<float>& TargetSpeeds();  // km/h that each gear reaches
    List<float> GearRPMs();             // of the output shaft at the engine's redline

    void ShiftToGear(int gear);  // -1: reverse
    void ShiftUp();
    void ShiftDown();
    void ShiftReverse();
    void ShiftToN();  // and back
    void OverrideGear(int targetGear, float targetGearInput, GearState gearState);
    void DisableOverride() { overrideGear = false; }
    void InitGears(int totalGears);
    void ReceiveOutput(const Torvex_Output& message) { receivedTorqueAsNM = message.NM; }
    void Reload() override;

    void Update();
    void FixedUpdate();
    void LateUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    bool MayShiftByHand(SemiAutomaticDNRPGear selector) const;
    void TakeGear(int gear);
    void Automatic(Torvex_CarController& car);
    void Output();
    void EndShift();

    List<float> targetSpeeds;
    int nextGear = 0;          // of the shift under way
    double shiftingUntil = 0;  // s of game time
};
