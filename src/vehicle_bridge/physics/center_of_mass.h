#pragma once

#include "engine/objects/scene_object.h"

// Puts a car's centre of mass where its profile has it. The car then turns about the new centre with the inertia that it had
// about its template's, so that weight distribution changes the grip and not how eagerly the car turns.
class CarCenterOfMass : public Component {
public:
    struct Geometry {  // m, in the car's space, with the springs at rest
        float FrontAxleZ = 0, RearAxleZ = 0, GroundY = 0, TrackCenterX = 0;
        Vector3 CenterOfMass;

        float Wheelbase() const { return FrontAxleZ - RearAxleZ; }
        float FrontShare() const { return (CenterOfMass.z - RearAxleZ) / Wheelbase(); }
        float HeightAboveGround() const { return CenterOfMass.y - GroundY; }
    };

    Vector3 inertiaCenterOfMass;  // the template's
    bool movesInertia = false;    // the inertia follows the centre after all

    static Geometry Measure(const SceneObject& car);
    // A share or a height of 0 leaves that as the template has it. Throws for an active car.
    static void PlaceBeforeActivation(SceneObject& car, float frontShare, float heightM, bool movesInertia);
    static void RefreshInertia(const SceneObject& car);  // of any car, with or without this component
    void FreezeInertia();

    void Start() { FreezeInertia(); }
};
