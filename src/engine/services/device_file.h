// What the device file says of the device, of the services that it reaches, and of what its player does.
#pragma once

#include "engine/json/json.h"
#include "engine/math/vector.h"

class DeviceFile {
public:
    static const Json& Section(std::string_view name);  // an empty value when it has none
    static bool HasNetwork();
    // In place of the file, for tests; an empty value brings the file back.
    static void Use(Json content);
};

// One thing that the player does, at a moment of unscaled time in seconds.
struct DeviceInput {
    double at = 0;
    std::string control;  // "<Keyboard>/w"
    Vector3 value;        // a plain number stands in x
};

class DeviceInputs {
public:
    // Those whose time has come and that nobody has taken yet, in the order of their times.
    static std::vector<DeviceInput> Take();
};
