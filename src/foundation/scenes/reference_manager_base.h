#pragma once

#include "engine/objects/component.h"

// The base of what knows the important objects of a scene and is itself known everywhere.
class ReferenceManager_Base : public Component {};
