/*
 * Strips copy suffixes from the end of material names, repeatedly when several are stacked, so
 * that originals and copies can be compared by part.
 */
#include "cars/paint/car_material_name.h"

std::string_view CarMaterialName::Clean(std::string_view name) {
    for (std::string_view suffix : CopySuffixes)
        if (name.ends_with(suffix)) return Clean(name.substr(0, name.size() - suffix.size()));
    return name;
}

bool CarMaterialName::IsPart(std::string_view materialName, std::string_view part) {
    const std::string_view name = Clean(materialName), wanted = Clean(part);
    return !wanted.empty() && (name == wanted || (name.starts_with(Prefix) && name.ends_with("_" + std::string(wanted))));
}

bool CarMaterialName::Matches(std::string_view materialName, std::string_view wanted) {
    // What Clean cut off must agree too: "M_Bodycolor (Instance)" does not match plain
    // "Bodycolor".
    return materialName.substr(Clean(materialName).size()) == wanted.substr(Clean(wanted).size()) && IsPart(materialName, wanted);
}
