#include "vehicle/damage_fx/lights/visual_dashboard.h"

#include "engine/ui/label.h"
#include "vehicle/core/addon.h"
#include "vehicle/damage_fx/lights/lights.h"

DESCRIBE_ENUM(Torvex_Visual_Dashboard::SteeringWheelRotateAround, XAxis, YAxis, ZAxis);
DESCRIBE_ENUM(Torvex_Visual_Dashboard::RPMDial::RotateAround, X, Y, Z);
DESCRIBE(Torvex_Visual_Dashboard::RPMDial) {
    FIELD(dial).MayBeEmpty();
    FIELD(multiplier);
    FIELD(rotateAround);
    FIELD(text).MayBeEmpty();
}
DESCRIBE(Torvex_Visual_Dashboard::InteriorLight) {
    FIELD(lightSource).MayBeEmpty();
    FIELD(intensity);
    FIELD(renderMode);
}
DESCRIBE(Torvex_Visual_Dashboard) {
    FIELD(steeringWheel).MayBeEmpty();
    FIELD(steeringWheelRotateAround);
    FIELD(steeringAngleMultiplier);
    FIELD(steeringAngleSmoother);
    FIELD(rPMDial);
    FIELD(speedDial);
    FIELD(interiorLights);
}

namespace {

// Clockwise for whoever looks along the axis.
Quaternion TurnedAbout(int axis, float degrees) {
    Vector3 about;
    about[axis] = 1;
    return Quaternion::AngleAxis(-degrees, about);
}

}  // namespace

bool Torvex_Visual_Dashboard::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Dashboard, this); }

void Torvex_Visual_Dashboard::Start() {
    if (steeringWheel) orgSteeringWheelRot = steeringWheel->LocalRotation();
    for (RPMDial* needle : {&rPMDial, &speedDial})
        if (needle->dial) needle->dialOrgRotation = needle->dial->transform->LocalRotation();
    for (const InteriorLight& light : interiorLights)
        if (light.lightSource) light.lightSource->renderMode = light.renderMode;
}

void Torvex_Visual_Dashboard::Update() {
    const Ref<Torvex_CarController>& car = CarController();
    if (!car) return;
    if (steeringWheel) TurnSteeringWheel(car->steerAngle);
    rPMDial.Show(car->engineRPM);
    speedDial.Show(car->absoluteSpeed());
    for (const InteriorLight& light : interiorLights) {
        if (!light.lightSource || !car->Lights()) continue;
        light.lightSource->SetEnabled(true);
        light.lightSource->intensity = car->Lights()->lowBeamHeadlights ? light.intensity : 0;
    }
}

void Torvex_Visual_Dashboard::TurnSteeringWheel(float steerAngle) {
    const Quaternion turn = TurnedAbout(static_cast<int>(steeringWheelRotateAround), steerAngle * steeringAngleMultiplier);
    steeringWheel->SetLocalRotation(
        Slerp(steeringWheel->LocalRotation(), orgSteeringWheelRot * turn, Time::Delta() * steeringAngleSmoother * 3));
}

void Torvex_Visual_Dashboard::RPMDial::Show(float value) const {
    if (!dial) return;
    dial->transform->SetLocalRotation(dialOrgRotation * TurnedAbout(static_cast<int>(rotateAround), multiplier * value));
    if (text) text->SetText(Format("{0:F0}", value));
}
