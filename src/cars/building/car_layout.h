#pragma once

#include "engine/json/json.h"

class CarBodyMesh;
class CarRecipe;

// Where everything has its place on a car: the values that the blueprint asks for, which lists them.
Json LayOutCar(const CarRecipe& car, const CarBodyMesh& body);

float WheelRadiusOf(const std::string& tyre);  // m; a common one where the size cannot be read
