#pragma once

#include "foundation/save/variables.h"

// What the player may do in the main menu just now. The screens of the garage switch it as they open and close.
class MainMenuVariables_SO : public DataAsset {
public:
    Ref<BoolVariable> isRotateCameraAllowed, isChangeCarWithClickOnCarAllowed, isCinematicAllowed;
};
