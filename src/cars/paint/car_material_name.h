#pragma once

#include "engine/standard.h"

// Materials of cars are known by their names: "M_Bodycolor" and "M_Wick_Bodycolor (Instance)" are both the part "Bodycolor".
class CarMaterialName {
public:
    static constexpr std::string_view Prefix = "M_";
    static constexpr std::array<std::string_view, 4> LookupParts{"Windows", "Bodycolor", "Caliper", "Mirror"};
    static constexpr std::array<std::string_view, 2> CopySuffixes{" (Instance)", " (RT Reflection)"};

    static std::string_view Clean(std::string_view name);  // without the suffixes of copies
    static bool IsPart(std::string_view materialName, std::string_view part);
    static bool Matches(std::string_view materialName, std::string_view wanted);  // the part, and the same kind of copy
};

// Counts up whenever something that mirrors show has changed.
class ReflectionContent {
public:
    static inline int Version = 0;
    static void MarkChanged() { ++Version; }
};
