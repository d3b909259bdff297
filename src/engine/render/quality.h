// How much the picture may cost. Levels have names; the settings of the current one can be read and changed at any time.
#pragma once

#include "engine/events/event.h"

struct QualityLevel {
    std::string name;
    float renderScale = 1;          // of the scene's pixels, to each side; the interface keeps the window's
    bool sharpUpscaling = false;    // a scene of fewer pixels keeps its edges when it is enlarged
    bool hdr = true;                // light without an upper end; without it nothing blooms
    int samples = 4;                // of each pixel at edges: 1, 2, 4 or 8
    bool smoothEdges = false;       // cheap anti-aliasing after drawing
    float shadowDistance = 120;     // m; 0: no shadows
    int shadowSize = 2048;          // pixels of each cascade
    int shadowCascades = 3;         // 1 to 4
    bool softShadows = true;
    int lights = 16;                // lamps besides the sun
    bool plainShading = false;      // surfaces, sky and smoke without their dear details: shaders see the keyword PLAIN
    bool bloom = true;
    bool grading = true;            // vignette, contrast and colour
    float lodBias = 1;              // greater: details stay longer
    int maximumLod = 0;             // the finest level that is drawn
};

// Hides where the view ends. A scene whose own fog is thicker keeps that.
struct LeastFog {
    bool on = false;
    float density = 0;
    float start = 0, end = 0;       // m, where the scene's fog is linear
};

class Quality {
public:
    static std::vector<QualityLevel>& Levels();         // from content/quality.json
    static int Level();
    static void SetLevel(int level);
    static bool SetLevel(std::string_view name);        // false when there is none
    static QualityLevel& Current();                     // changes hold from the next picture on
    static LeastFog& Fog();
    static Event<int> OnChanged;                        // another level: its number
};
