// What OpenGL draws with: the window's context, or one in memory for runs without a window.
#pragma once

#include "engine/standard.h"

class GraphicsContext {
public:
    static void Need();                        // throws StartError when there can be none
    static void* Function(const char* name);   // of OpenGL
    static bool Exists();
};
