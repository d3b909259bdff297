#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle/core/shared.h"

// The base of what belongs to the scene rather than to one car.
class Torvex_GenericComponent : public Component, public Torvex_Shared {};

// The base of the simulation's own widgets.
class Torvex_UIComponent : public Component, public Torvex_Shared {};
