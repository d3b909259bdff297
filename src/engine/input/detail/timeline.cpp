// What the player of the device file does.
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/input/device.h"
#include "engine/services/device_file.h"

static const Loop::Part part(
    Phase::Input,
    [] {
        for (const DeviceInput& input : DeviceInputs::Take())
            if (!InputDevices::Move(input.control, input.value)) LogWarning("The device file moves \"" + input.control + "\", which no device has");
    },
    -900);
