// The track's coupé with lamps and particles, camera mounts and a customizer.
#pragma once

#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/effects/particles.h"
#include "vehicle/test_car.h"

// A test calls Make first, alters the parts while the car is still inactive, then calls Wake. Make
// also creates the driver, so Hold from the base class has something to fill in and hand over.
class ShowcaseCarTest : public DriveTest {
protected:
    // It has not woken yet: its parts can still be changed.
    Torvex_CarController& Make() {
        // The clone is inactive so that nothing on it wakes before the lamps, particles, cameras
        // and customizer below are in place.
        const Ref<SceneObject> root = CloneInactive(Assets::Load<SceneObject>("TrackCoupe"));
        const Ref<SceneObject> lights = SceneObject::Make("Lights", root->transform);
        lights->Add<Torvex_Lights>();
        SceneObject::Make("Headlight", lights->transform)->Add<Torvex_Light>();
        SceneObject::Make("Particles", root->transform)->Add<Torvex_Particles>();
        Clone(Assets::Load<SceneObject>("CoupeCameras"), root->transform->Find("Addons"));
        Clone(Assets::Load<SceneObject>("CoupeCustomizer"), root->transform);
        car = root->Get<Torvex_CarController>();
        driver = New<Torvex_Inputs>();
        return *car;
    }
    void Wake() {
        car->object->SetActive(true);
        RunFrames(5);
    }
    static Ref<SceneObject> Wall(Vector3 center, Vector3 size) {
        const Ref<SceneObject> wall = SceneObject::Make("Wall");
        wall->transform->SetPosition(center);
        wall->transform->SetLocalScale(size);
        wall->Add<BoxCollider>();
        // Tells physics about the wall at once, so that a query made before the next step already
        // finds it.
        Physics::SyncTransforms();
        return wall;
    }
};
