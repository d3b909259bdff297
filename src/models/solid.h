// Solids made of distances: they blend softly into each other, and become a smooth skin of triangles at any fineness.
#pragma once

#include "engine/core/list.h"
#include "engine/math/shapes.h"

class Mesh;

// How far a place is from the surface, in metres; negative inside. Several cores ask at once.
using Solid = std::function<float(Vector3)>;

// Two that melt into each other where they are nearer than `softness`, and what they have in common.
float Melt(float a, float b, float softness);
inline float Common(float a, float b, float softness) { return -Melt(-a, -b, softness); }

// The skin of a solid, which can be divided into parts by further solids: what lies inside one gets its part.
class Skin {
public:
    static constexpr int kRemoved = -1;  // the part of what is left out

    // cell: about the size of its triangles. Within bounds that hold the whole solid, and reach as far to both sides of x = 0.
    // Mirrored: both sides are alike.
    Skin(Solid solid, const Bounds& bounds, float cell, bool mirrored = true);

    // Cuts along the region's edge, which is met to about a millimetre. What lies within is moved as well; that holds for x > 0,
    // and is mirrored beyond.
    void Paint(int part, const Solid& region, Vector3 moved = {});
    void Remove(const Solid& region) { Paint(kRemoved, removed = region); }
    // When all is painted: leaves out the vertices without which it strays by less than this many metres.
    void Thin(float tolerance);
    // After that: moves what shall be moved, with walls of a part at its edges.
    void MoveLayers(int wallPart);
    // A narrow ribbon on the skin, except where that was removed. Its points stand outside, and fall onto the skin in this direction.
    void AddLine(int part, const List<Vector3>& points, Vector3 direction, float width);
    // The skin, and a texture channel that runs along the length and around the axis at this height.
    void AddTo(Mesh& mesh, float axisHeight, Quaternion turn = {}) const;

private:
    struct Layer {
        int part = 0;
        Vector3 moved;
    };
    struct Triangle {
        std::array<uint32_t, 3> corners;
        Layer layer;
    };
    class Thinning;
    void Wrap(const Bounds& bounds, bool mirrored);
    void JoinFour(uint32_t a, uint32_t b, uint32_t c, uint32_t d);
    Vector3 Outwards(Vector3 place, float step) const;
    Vector3 OnSurface(Vector3 place) const;
    std::vector<float> Refine(const Solid& region);
    uint32_t Between(std::unordered_map<uint64_t, uint32_t>& known, uint32_t a, uint32_t b, float part, bool onSurface);

    Solid solid;
    Solid removed;
    float cell, thinned = 0;  // m
    std::vector<Vector3> places;
    std::vector<Triangle> triangles;
    std::unordered_map<uint32_t, Vector3> ownNormals;  // of places that are not on the solid's surface
};
