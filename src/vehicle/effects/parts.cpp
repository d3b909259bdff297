// How the parts that are seen become known to their car.
#include "vehicle/core/addon.h"
#include "vehicle/effects/damage.h"
#include "vehicle/effects/looks.h"
#include "vehicle/effects/particles.h"

DESCRIBE(Torvex_WheelSlipParticles) {}

bool Torvex_Damage::JoinCar(Torvex_CarController& car) { return car.Damage() = this, true; }
bool Torvex_DamageMechanics::JoinCar(Torvex_CarController& car) { return car.DamageMechanics() = this, true; }
bool Torvex_DeformationSolver::JoinCar(Torvex_CarController& car) { return car.DeformationSolver() = this, true; }
bool Torvex_Particles::JoinCar(Torvex_CarController& car) { return car.Particles() = this, true; }
bool Torvex_Customizer::JoinCar(Torvex_CarController& car) { return car.Customizer() = this, true; }

bool Torvex_Exterior_Cameras::JoinCar(Torvex_CarController& car) {
    return JoinAddons(car, &Torvex_OtherAddons::ExteriorCameras, this);
}
bool Torvex_Exhausts::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Exhausts, this); }
bool Torvex_WheelBlur::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::WheelBlur, this); }
