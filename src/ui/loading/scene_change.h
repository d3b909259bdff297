#pragma once

#include "engine/routines/routine.h"

// Puts another scene in the place of the open ones, and tells everybody: StartRoutine(ChangeScene("MainMenu"));
Routine ChangeScene(std::string name);
