#pragma once

#include "engine/objects/component.h"

// Stands in the scene between the start of the program and the first one that the player uses, and leads there.
class LoadingUIViewManager : public Component {
public:
    void OnEnable() { StartRoutine(LoadSecondScene()); }

private:
    Routine LoadSecondScene();
};
