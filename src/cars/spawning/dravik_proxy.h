#pragma once

#include "engine/core/object.h"

class Transform;

// What the game holds of a simulated car. Every notice of a spawned car carries it; behind it stands a
// DravikProxyControllerBase.
class IDravikProxy {
public:
    virtual ~IDravikProxy() = default;

    virtual const Ref<Transform>& carTransform() const = 0;  // the car's root

    virtual float Dravik_Speed() const = 0;           // km/h, negative backwards
    virtual float Dravik_MaxSpeed() const = 0;        // km/h
    virtual float Dravik_RigidbodySpeed() const = 0;  // m/s, in whatever direction
    virtual int Dravik_GroundedWheelCount() const = 0;

    virtual int Dravik_CurrentGear() const = 0;  // from 0
    virtual int Dravik_MaxGearCount() const = 0;
    virtual bool Dravik_IsInReverseGear() const = 0;
    virtual float Dravik_FinalRatio() const = 0;
    virtual void SetDravik_FinalRatio(float ratio) = 0;  // without effect: the car's physics decide it
    virtual float Dravik_EngineRPM() const = 0;          // what was set, not the engine's
    virtual void SetDravik_EngineRPM(float rpm) = 0;
    virtual float Dravik_GearShiftUpRPM() const = 0;
    virtual void SetDravik_GearShiftUpRPM(float rpm) = 0;

    virtual void SetDravik_CamberAngleFrontAxis(float degrees) = 0;
    virtual void SetDravik_CamberAngleRearAxis(float degrees) = 0;

    virtual float Dravik_RawSteerInput() const = 0;  // as the driver's hands tell it, -1 to 1
    virtual void Dravik_ApplySteerAssist(float additiveSteerValue) = 0;
};
