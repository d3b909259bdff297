// What the driver of the graphics card has to build while the game runs: it can hold a frame.
#pragma once

#include "engine/core.h"

class GraphicsBenchPsoNew {
public:
    static void Install();  // while graphics states are recorded
    static void VisTick(float distance, float from, float to);
};
class GraphicsBenchVariantUploads {
public:
    static void Install();
};
class GraphicsBenchTrackReflFirst {
public:
    static void Install();
};
