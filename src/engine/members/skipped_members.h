#pragma once

#include "engine/standard.h"

// While one exists, a member of a save that cannot be read keeps its value, and the rest of the document is read all the same.
class SkippedMembers {
public:
    SkippedMembers() : outer(std::exchange(current, this)) {}
    ~SkippedMembers() { current = outer; }
    SkippedMembers(const SkippedMembers&) = delete;

    std::vector<std::string> problems;

    static SkippedMembers* Current() { return current; }

private:
    static inline SkippedMembers* current = nullptr;
    SkippedMembers* outer;
};
