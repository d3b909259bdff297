/*
 * Fires the stored commands, then activates the object that depends on them.
 */
#include "traffic/authoring/authoring_commands.h"

DESCRIBE(AuthoringCommands) {
    FIELD(commands);
    FIELD(thenActivate).MayBeEmpty();
}

void AuthoringCommands::Start() {
    commands();
    if (thenActivate) thenActivate->SetActive(true);
}
