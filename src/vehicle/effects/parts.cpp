// How the parts that are seen become known to their car.
#include "vehicle/core/addon.h"
#include "vehicle/effects/damage.h"

bool Torvex_Damage::JoinCar(Torvex_CarController& car) { return car.Damage() = this, true; }
bool Torvex_DamageMechanics::JoinCar(Torvex_CarController& car) { return car.DamageMechanics() = this, true; }
bool Torvex_DeformationSolver::JoinCar(Torvex_CarController& car) { return car.DeformationSolver() = this, true; }
