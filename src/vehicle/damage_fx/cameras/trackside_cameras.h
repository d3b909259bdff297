// The places away from the car where the simulation camera can hang.
#pragma once

#include "vehicle/core/singleton.h"

// Stands by the road and follows the car with its lens; when the car has gone too far, it finds a place ahead of it.
class Torvex_FixedCamera : public Torvex_Singleton<Torvex_FixedCamera> {
public:
    float maxDistance = 50;                  // m
    float minimumFOV = 20, maximumFOV = 60;  // far and near
    bool canTrackNow = false;                // the simulation camera hangs on it
    float distance = 0;                      // to the car
    Vector3 targetPosition;

    void ChangePosition();

    void LateUpdate();
};

// Flies ahead of the car and looks back at it.
class Torvex_CinematicCamera : public Torvex_Singleton<Torvex_CinematicCamera> {
public:
    Ref<Transform> pivot;  // an animation may move it
    float targetFOV = 60;
    Vector3 targetPosition;

    Transform& Pivot();  // made when there is none

    void Start() { Pivot(); }
    void Update();
};

// Below the cinematic camera: hands it a field of view that an animation can drive.
class Torvex_FOVForCinematicCamera : public Torvex_GenericComponent {
public:
    float FOV = 30;
    Ref<Torvex_CinematicCamera> cinematicCamera;

    void Awake() { cinematicCamera = GetInParents<Torvex_CinematicCamera>(true); }
    void Update();
};
