#pragma once

#include "engine/objects/component.h"

// Begins the game: stands alone in the program's first scene, and leaves it when everything is loaded.
class GameLoader : public Component {
public:
    void Awake();
    Routine Start();
    static Routine LoadSingletons();  // the holders that everybody asks for, one a frame
};
