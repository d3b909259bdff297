// Draws what one camera sees: shadows, the scene with its sky, and the effects over it.
#pragma once

#include "engine/render/camera.h"

class SceneDrawing {
public:
    static void Draw(Camera& camera, RenderTarget& into);
};
