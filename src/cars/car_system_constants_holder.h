/*
 * Declares the single asset that leads to the car constants and the race constants, reached
 * through Instance().
 */
#pragma once

#include "engine/assets/asset.h"

class CarConstantsHolder_SO;
class RaceConstants_SO;

// Where everything about cars begins.
class CarSystemConstantsHolder_SO : public DataAsset {
public:
    static const Ref<CarSystemConstantsHolder_SO>& Instance();

    Ref<CarConstantsHolder_SO> carConstantsHolder;
    Ref<RaceConstants_SO> raceConstants;
};
