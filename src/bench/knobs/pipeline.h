// The lines of a run speak of a render pipeline asset. Here that is the quality level of the moment.
#pragma once

#include "engine/core.h"

class Camera;

class BenchPipeline {
public:
    static std::string Name();  // the level's, as one word
    // Files give filters numbers. 3 keeps edges sharp; the others are all drawn alike.
    static bool IsSharpFilter(int filter) { return filter == 3; }
    static std::string UpscalingFilter(bool sharp) { return sharp ? "FSR" : "Linear"; }
    static std::string UpscalingFilter();  // of the moment
    static std::string AssetText();
    static float FogDensity();  // as it is drawn

    static std::pair<int, int>
    ScreenSize();               // pixels of the scene before the render scale; the interface always has the window's
    static std::string Px3D();  // pixels in which the main camera last drew the scene, "1280x720"

    static std::string AntiAliasing(const Camera& camera);         // Off, FXAA or SMAA
    static std::string AntiAliasingQuality(const Camera& camera);  // Low, Medium or High; "-" where there is only one
};
