// What a scene tells the Torvex_AI: where to drive, and where to be slow.
#pragma once

#include "engine/assets/layer_set.h"
#include "vehicle/core/generic_component.h"

class Torvex_Waypoint : public Torvex_GenericComponent {};

// A closed loop.
class Torvex_AIWaypointsContainer : public Torvex_GenericComponent {
public:
    List<Ref<Torvex_Waypoint>> waypoints;  // those below it, from its creation on
    int smoothingSubdivisions = 5;
    float groundOffset = 1;            // m
    float raycastStartHeight = 0.15f;  // m; the ground is looked for as far above and below
    LayerSet groundLayerMask{~(1u << 2)};

    void GetAllWaypoints() { waypoints = GetAllInChildren<Torvex_Waypoint>(true); }
    void SmoothWaypoints();  // replaces their objects
    void PlaceWaypointsAboveGround();
    static Vector3 CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);  // from p1 to p2

    void Awake() { GetAllWaypoints(); }
};

// Beside a box that is a trigger.
class Torvex_AIBrakeZone : public Torvex_GenericComponent {
public:
    float targetSpeed = 50;  // km/h

    void OnTriggerStay(Collider& other);
    void OnTriggerExit(Collider& other);
};

class Torvex_AIBrakeZonesContainer : public Torvex_GenericComponent {
public:
    List<Ref<Torvex_AIBrakeZone>> brakeZones;

    void GetAllBrakeZones() { brakeZones = GetAllInChildren<Torvex_AIBrakeZone>(true); }
    void Awake();  // hides them from rays
};
