// What loads leave in memory: all that a race has added, and what a later menu has more than the first one.
#pragma once

#include "engine/core.h"

class ObjectInventories {
public:
    void TakeRaceBase();
    bool HasRaceBase() const { return raceBase.has_value(); }
    void LogRace(int cycle, const std::string& arm);   // uses the base up
    void LogMenu(int cycle, const std::string& kind);  // the first time, it is the base

    static std::string Describe(const Object& thing);       // "1024x512 fmt=Rgba8 mips=11"; empty for what has no measures
    static std::map<uint64_t, std::string> TextureUsers();  // by the textures' identities: "mat:Road|sprite:Badge"

private:
    struct MenuBase {
        std::unordered_set<uint64_t> textures;
        std::set<std::string> loads;
    };
    void LogExtraTextures(int cycle, const std::string& kind, const OrderedMap<std::string, std::string>& loads) const;

    std::optional<std::unordered_set<uint64_t>> raceBase;
    std::optional<MenuBase> menuBase;
};
