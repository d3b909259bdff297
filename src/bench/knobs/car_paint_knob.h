// Shows all cars in another shader's paint, or in other finishes, and proves with a line what is on the screen.
//
// An arm is "old", "new", "new+features", "complexlit", "new:candy.dual" (finishes by name) or the path of any shader.
#pragma once

#include "engine/core.h"

class CarPaintKnob {
public:
    static constexpr std::string_view Old = "old", New = "new", NewFeatures = "new+features", ComplexLit = "complexlit",
                                      FeaturePrefix = "new:";
    [[clang::no_destroy]] static inline std::optional<std::string> Mode;  // the arm that is shown; none: the cars' own paint

    static bool IsValidArm(std::string_view arm);
    static std::string Apply(const std::string& arm);  // each answers its proof
    static std::string Restore();
    static void ReleaseAll();  // also forgets the materials that it has made
    static std::string ReadbackText() { return "carPaint=" + Mode.value_or("base"); }
    // Applies each arm once, and tells how long its first frames took.
    static Routine WarmUp(List<std::string> arms, int settleFrames);
};
