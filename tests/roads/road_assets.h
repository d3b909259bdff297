#pragma once

#include <filesystem>

#include "engine/app/program.h"
#include "engine/assets/content.h"

// The names of all assets of a kind in content/roads/. Tests are made of them before the content is loaded.
inline std::vector<std::string> RoadAssets(std::string_view kind) {
    if (Program::ContentFolder().empty()) Program::PrepareTests();
    const auto isOfKind = [&](const std::string& path) {
        try {
            return ReadContentJson(path).Get("kind", "") == kind;
        } catch (const ContentError&) {
            return true;  // the test that loads it tells what is wrong
        }
    };
    std::vector<std::string> names;
    for (const std::string& path : Assets::Files(".json"))
        if (path.starts_with(Program::ContentFolder() + "/roads/") && isOfKind(path))
            names.push_back(std::filesystem::path(path).stem().string());
    return names;
}
