// A way to load scenes, as the switch file writes it: "close+upl16". Whatever it does not name is as the game has it.
#pragma once

#include "engine/core.h"

void ApplyLoadPolicy(const std::string& arm, const std::string& at);  // `at` is for the log
