// Where renderers are, so that drawing costs by what is in sight. Those that stand still lie in squares of the ground, which
// are passed over as a whole; the others are asked one by one.
#pragma once

#include "engine/math/shapes.h"

class Mesh;
class Renderer;

struct RendererRow {
    Bounds bounds;  // of all that ever stood in it
    std::vector<Renderer*> renderers;
};

class RendererGrid {
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Stir(Renderer& renderer);     // its bounds may have changed
    static void StirAllOf(const Mesh& mesh);
    static void Settle();                     // before a picture: what has come to rest goes into its square

    // Those that may touch the frustum.
    static void Collect(const std::array<Plane, 6>& frustum, std::vector<Renderer*>& into);

private:
    static void Put(Renderer& renderer, RendererRow& row);
};
