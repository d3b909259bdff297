#pragma once

#include "vehicle/core/generic_component.h"

// The simulation's dashboard canvas. It says when it is switched on and off.
class Torvex_UIManager : public Torvex_GenericComponent {
public:
    static Ref<Torvex_UIManager> Instance();  // empty when the scene has none

    Ref<SceneObject> customization;  // the panel that a station opens; may be missing

    void OnEnable();
    void OnDisable();
};
