// How the parts that are seen become known to their car.
#include "vehicle/core/addon.h"
#include "vehicle/effects/damage.h"
#include "vehicle/effects/dashboard.h"
#include "vehicle/effects/lights.h"
#include "vehicle/effects/looks.h"
#include "vehicle/effects/particles.h"

DESCRIBE_ENUM(Torvex_Light::LightType, Headlight_LowBeam, Headlight_HighBeam, Brakelight, Taillight, Reverselight,
              IndicatorLeftLight, IndicatorRightLight);
DESCRIBE(Torvex_Light) { Field("lightType", &Torvex_Light::lightType); }
DESCRIBE(Torvex_Lights) { Order(-5); }
DESCRIBE(Torvex_WheelSlipParticles) {}

bool Torvex_Damage::JoinCar(Torvex_CarController& car) { return car.Damage() = this, true; }
bool Torvex_DamageMechanics::JoinCar(Torvex_CarController& car) { return car.DamageMechanics() = this, true; }
bool Torvex_DeformationSolver::JoinCar(Torvex_CarController& car) { return car.DeformationSolver() = this, true; }
bool Torvex_Particles::JoinCar(Torvex_CarController& car) { return car.Particles() = this, true; }
bool Torvex_Customizer::JoinCar(Torvex_CarController& car) { return car.Customizer() = this, true; }
bool Torvex_Lights::JoinCar(Torvex_CarController& car) { return car.Lights() = this, true; }
bool Torvex_Light::JoinCar(Torvex_CarController& car) {
    if (car.Lights()) car.Lights()->RegisterLight(this);
    return true;
}

bool Torvex_Visual_Dashboard::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Dashboard, this); }
bool Torvex_Exterior_Cameras::JoinCar(Torvex_CarController& car) {
    return JoinAddons(car, &Torvex_OtherAddons::ExteriorCameras, this);
}
bool Torvex_Exhausts::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Exhausts, this); }
bool Torvex_WheelBlur::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::WheelBlur, this); }

void Torvex_Lights::RegisterLight(const Ref<Torvex_Light>& light) {
    if (!lights.Contains(light)) lights.push_back(light);
    if (light->lightType == Torvex_Light::LightType::Taillight) tailLightFound = true;
    if (light->lightType == Torvex_Light::LightType::Headlight_HighBeam) highBeamLightFound = true;
}
