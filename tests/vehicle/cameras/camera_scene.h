#pragma once

#include "engine/render/camera.h"
#include "vehicle/core/torvex.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"
#include "vehicle/showcase_car.h"

// The player's car stands at the origin and looks along z, with the simulation's camera behind it.
class CameraSceneTest : public ShowcaseCarTest {
protected:
    using Mode = Torvex_Camera::CameraMode;

    void SetUp() override {
        ShowcaseCarTest::SetUp();
        rig = Clone(Assets::Load<SceneObject>("SimulationCamera"))->Get<Torvex_Camera>();
        Make();
        Wake();
    }
    static Transform& Eye() { return *Camera::Main()->transform; }
    Vector3 EyeFromCar() const { return car->transform->ToLocal(Eye().Position()); }
    void Show(Mode mode) {
        rig->ChangeCamera(mode);
        RunFrames(2);
    }

    Ref<Torvex_Camera> rig;
};
