#pragma once

#include "engine/objects/component.h"

// Has the player asked for his consent while the game starts. It waits for no answer.
class ConsentViewManager : public Component {
public:
    void Start();
};
