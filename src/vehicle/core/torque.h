// How torque goes from one part of the drivetrain to the next: as a message of a stored event. In a car's template the
// engine's event is wired to the clutch, the clutch's to the gearbox, and the gearbox's to each differential:
//
//     { "kind": "Torvex_Engine", "outputEvent": [{ "target": "#clutch", "call": "ReceiveOutput" }] }
#pragma once

#include "engine/events/stored_event.h"

struct Torvex_Output {
    float NM = 0;   // torque, N·m
    float RPM = 0;  // nobody writes it
};

using Torvex_Event_Output = StoredEvent<const Torvex_Output&>;
