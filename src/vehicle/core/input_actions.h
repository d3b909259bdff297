#pragma once

#include "engine/assets/asset.h"

class InputActionAsset;

// Which keys and buttons drive: the asset "Torvex_InputActions".
class Torvex_InputActions : public DataAsset {
public:
    static const Ref<Torvex_InputActions>& Instance();
    Ref<InputActionAsset> inputActions;
};
