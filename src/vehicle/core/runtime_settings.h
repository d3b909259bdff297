#pragma once

#include "engine/core/object.h"

class Torvex_ChangableWheels;
class Torvex_GroundMaterials;
class Torvex_Settings;

// Copies of the simulation's assets that may be changed while the game runs; the assets stay as they were written.
class Torvex_RuntimeSettings {
public:
    static const Ref<Torvex_Settings>& TorvexSettingsInstance();
    static const Ref<Torvex_GroundMaterials>& TorvexGroundMaterialsInstance();
    static const Ref<Torvex_ChangableWheels>& TorvexChangableWheelsInstance();
    static void Clear();  // the next reader gets fresh copies
};
