#pragma once

#include "engine/render/camera.h"
#include "engine/render/texture.h"

// The way from the scene's light to colours on a screen.
class Post {
public:
    // What the scene is drawn into. It belongs to this frame only.
    static RenderTarget& Begin(int width, int height, int samples, PixelFormat format);
    // Targets are kept for the next picture of the same kind. The name tells those apart that are needed at the same time.
    static RenderTarget& Kept(int width, int height, RenderTarget::Options options, std::string_view name = {});
    // How far away things are, where shaders read it.
    static RenderTarget& CopyDepth(RenderTarget& scene);
    // Over: what the target holds stays where the scene left a gap.
    static void Finish(RenderTarget& scene, RenderTarget& into, const Camera& camera, bool over);
};
