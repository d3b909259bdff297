// Things that documents name in texts like "Press(behavior=1),Scale(factor=3)".
#pragma once

#include "engine/members/class_table.h"

struct NamedCall {
    std::string name;
    Json parameters;  // an object of numbers and truths
};
std::vector<NamedCall> ReadCalls(std::string_view text);

// Classes by the names that documents use for them.
class NamedClasses {
public:
    void Add(std::string name, const std::type_info& type) { classes.emplace_back(std::move(name), &type); }
    // The thing with its members set; empty when the name is not known.
    Ref<Object> Make(const NamedCall& call) const;

private:
    std::vector<std::pair<std::string, const std::type_info*>> classes;
};
