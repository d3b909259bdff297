/*
 * Holds the one UiInput that devices and interface share, made on first use.
 */
#include "engine/ui/pointer_input.h"

UiInput& UiInput::Now() {
    static UiInput now;
    return now;
}
