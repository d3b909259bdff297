#pragma once

#include "engine/physics/detail/bullet.h"

// From now on the dispatcher asks the world who may touch whom, and the materials how smooth and how bouncy a contact is.
void SetContactRules(btCollisionDispatcher& dispatcher);
