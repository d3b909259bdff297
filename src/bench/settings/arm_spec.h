// What the camera's picture has while one arm of a comparison is measured: "post+fxaa+bloom", "shOff+mbL2".
#pragma once

#include "engine/core.h"

struct BenchArmSpec {
    std::string Name;
    bool Post = false, Fxaa = false, Flare = false, Bloom = false, Smaa = false;
    bool ShOff = false, MbOff = false, ReflOff = false;
    int MbLevel = -1;  // 1 to 5; -1: that from before the arms
    int Sbag = -1;     // mode of the lighted signs, 0 to 2; -1: left alone

    static bool TryParse(std::string_view text, BenchArmSpec& spec);
    bool SamePost(const BenchArmSpec* other) const;
};
