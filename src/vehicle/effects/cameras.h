#pragma once

#include "vehicle/core/singleton.h"

class Torvex_CarController;

// The simulation's own camera. It follows a car, and says when it is switched on.
class Torvex_Camera : public Torvex_GenericComponent {
public:
    virtual void SetTarget(const Ref<Torvex_CarController>& car) = 0;
    virtual void RemoveTarget() = 0;
    virtual void ChangeCamera() = 0;  // to its next view
    virtual void TriggerCollisionShake(float intensity) = 0;
};

// Shows a crash in slow motion.
class Torvex_CrashCamera : public Torvex_Singleton<Torvex_CrashCamera> {
public:
    static inline bool IsActive = false;
    virtual bool BeginSequence(const Ref<Torvex_CarController>& car, Vector3 point, Vector3 normal) = 0;  // false: it can't now
    virtual void EndSequence() = 0;
};

class Torvex_PhotoMode : public Torvex_Singleton<Torvex_PhotoMode> {
public:
    static inline bool IsActive = false;
    virtual void EnterPhotoMode() = 0;
    virtual void ExitPhotoMode() = 0;
    virtual void CapturePhoto() = 0;
    virtual void CyclePhotoCameraMode() = 0;
    virtual void SetCameraMode(int mode) = 0;
    virtual void SetFieldOfView(float degrees) = 0;
};
