/*
 * Sets a record back to rest, for pausing and typing.
 */
#include "vehicle/driving/inputs.h"

void Torvex_Inputs::Clear() {
    throttleInput = brakeInput = steerInput = handbrakeInput = clutchInput = nosInput = 0;
    mouseInput = {};
}
