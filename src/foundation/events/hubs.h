// Short names for the four hubs on which a race speaks. For source files.
#pragma once

#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "foundation/events/race_flow.h"

namespace CarHub = Quenbrel::CarSystem::EventManager;
namespace CommonHub = Quenbrel::Common::EventManager;
namespace InGameHub = Quenbrel::InGameSystem::EventManager;
namespace RaceHub = Quenbrel::InGameSystem::Events::EventManager;
