#pragma once

#include "engine/json/json.h"

// What is decided where the game is installed, not where it is made: addresses of servers and pages, and keys for them.
// It stands in content/settings.json. An empty value when it says nothing of that name.
const Json& Setting(std::string_view name);
// In place of the file, for tests; an empty value brings the file back.
void UseSettings(Json settings);
