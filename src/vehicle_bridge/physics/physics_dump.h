#pragma once

#include "engine/objects/scene_object.h"

// For whoever tunes cars: everything that the applier and the baseline touch, as texts that can be kept and compared.
//
//     const auto before = CarPhysicsDump::Parse(CarPhysicsDump::ToText(CarPhysicsDump::Capture(car)));
class CarPhysicsDump {
public:
    using Entries = List<std::pair<std::string, std::string>>;  // key and value, in a fixed order
    using Values = std::map<std::string, std::string>;

    static Entries Capture(const SceneObject& car);
    static std::string ToText(const Entries& entries);  // "key=value" a line
    static Values Parse(std::string_view text);
    static List<std::string> Diff(const Values& before, const Values& after);  // "key: before → after", by key
};
