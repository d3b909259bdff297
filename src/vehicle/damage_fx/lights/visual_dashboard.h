#pragma once

#include "engine/render/light.h"
#include "vehicle/core/component.h"

class Label;

// The dashboard inside a car: its steering wheel and needles turn, and it is lit with the low beams.
class Torvex_Visual_Dashboard : public Torvex_Component {
public:
    enum class SteeringWheelRotateAround { XAxis, YAxis, ZAxis };
    struct RPMDial {
        enum class RotateAround { X, Y, Z };
        Ref<SceneObject> dial;     // the needle
        float multiplier = 0.05f;  // degrees for each unit
        RotateAround rotateAround = RotateAround::Z;
        Ref<Label> text;
        Quaternion dialOrgRotation;

        void Show(float value) const;
    };
    struct InteriorLight {
        Ref<Light> lightSource;
        float intensity = 1;
        LightRenderMode renderMode = LightRenderMode::Auto;
    };

    Ref<Transform> steeringWheel;
    SteeringWheelRotateAround steeringWheelRotateAround = SteeringWheelRotateAround::ZAxis;
    float steeringAngleMultiplier = 3;  // of the wheels' angle
    float steeringAngleSmoother = 5;    // greater: it follows faster
    RPMDial rPMDial, speedDial;
    List<InteriorLight> interiorLights;

    void Start();
    void Update();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void TurnSteeringWheel(float steerAngle);

    Quaternion orgSteeringWheelRot;
};
