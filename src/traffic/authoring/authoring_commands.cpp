#include "traffic/authoring/authoring_commands.h"

DESCRIBE(AuthoringCommands) { FIELD(commands); }
