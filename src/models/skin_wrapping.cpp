// How a skin begins: each cell of a grid that the surface crosses gets one vertex, near the middle of the crossings, and neighbours
// are joined.
#include "engine/routines/jobs.h"
#include "models/solid.h"

namespace {

// How far the solid is from the points of a grid.
class DepthGrid {
public:
    const int nx, ny, nz;

    DepthGrid(const Bounds& bounds, float cell)
        : nx(static_cast<int>(std::round(SideCells(bounds, cell) * 2)) + 1),
          ny(static_cast<int>(bounds.Size().y / cell) + 2),
          nz(static_cast<int>(bounds.Size().z / cell) + 2),
          cell(cell),
          low{-SideCells(bounds, cell) * cell, bounds.Low().y, bounds.Low().z},
          depth(static_cast<size_t>(nx) * static_cast<size_t>(ny) * static_cast<size_t>(nz)) {}

    size_t At(int x, int y, int z) const { return static_cast<size_t>((z * ny + y) * nx + x); }
    float Depth(int x, int y, int z) const { return depth[At(x, y, z)]; }
    size_t Count() const { return depth.size(); }

    void Measure(const Solid& solid, bool mirrored) {
        const int evaluated = mirrored ? (nx + 1) / 2 : nx;
        ForRanges(static_cast<size_t>((nz + kBlock - 1) / kBlock), 1, [&](size_t begin, size_t end) {
            for (size_t block = begin; block < end; ++block)
                for (int y = 0; y < ny; y += kBlock)
                    for (int x = 0; x < evaluated; x += kBlock)
                        MeasureBlock(solid, x, y, static_cast<int>(block) * kBlock, evaluated, mirrored);
        });
    }

    // Of the places where the surface crosses the cell's edges; none when it passes by.
    std::optional<Vector3> MiddleOfCrossings(int x, int y, int z) const {
        Vector3 sum;
        int crossings = 0;
        for (int corner = 0; corner < 8; ++corner)
            for (int axis = 0; axis < 3; ++axis) {
                if (corner >> axis & 1) continue;
                const int other = corner | 1 << axis;
                auto value = [&](int c) { return Depth(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2)); };
                const float a = value(corner), b = value(other);
                if ((a < 0) == (b < 0)) continue;
                Vector3 crossing{static_cast<float>(corner & 1), static_cast<float>(corner >> 1 & 1),
                                 static_cast<float>(corner >> 2)};
                crossing[axis] += a / (a - b);
                sum += crossing;
                ++crossings;
            }
        if (crossings == 0) return std::nullopt;
        sum = sum / static_cast<float>(crossings);
        return Place(static_cast<float>(x) + sum.x, static_cast<float>(y) + sum.y, static_cast<float>(z) + sum.z);
    }

private:
    static constexpr int kBlock = 4;

    static float SideCells(const Bounds& bounds, float cell) { return std::ceil(bounds.High().x / cell) + 0.5f; }
    Vector3 Place(float x, float y, float z) const { return low + Vector3{x, y, z} * cell; }

    // One that is far from the surface needs one question only.
    void MeasureBlock(const Solid& solid, int bx, int by, int bz, int evaluated, bool mirrored) {
        constexpr float kMiddle = (kBlock - 1) / 2.f;
        const float there =
            solid(Place(static_cast<float>(bx) + kMiddle, static_cast<float>(by) + kMiddle, static_cast<float>(bz) + kMiddle));
        const bool far = std::abs(there) > cell * kBlock * 1.5f;
        for (int z = bz; z < std::min(bz + kBlock, nz); ++z)
            for (int y = by; y < std::min(by + kBlock, ny); ++y)
                for (int x = bx; x < std::min(bx + kBlock, evaluated); ++x) {
                    depth[At(x, y, z)] = far ? there : solid(Place(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)));
                    if (mirrored) depth[At(nx - 1 - x, y, z)] = depth[At(x, y, z)];
                }
    }

    const float cell;
    const Vector3 low;
    std::vector<float> depth;
};

}  // namespace

void Skin::Wrap(const Bounds& bounds, bool mirrored) {
    DepthGrid grid(bounds, cell);
    grid.Measure(solid, mirrored);

    std::vector<uint32_t> vertexOf(grid.Count());
    for (int z = 0; z + 1 < grid.nz; ++z)
        for (int y = 0; y + 1 < grid.ny; ++y)
            for (int x = 0; x + 1 < grid.nx; ++x)
                if (const std::optional<Vector3> middle = grid.MiddleOfCrossings(x, y, z)) {
                    vertexOf[grid.At(x, y, z)] = static_cast<uint32_t>(places.size());
                    places.push_back(*middle);
                }
    ForRanges(places.size(), 256, [&](size_t begin, size_t end) {
        for (size_t i = begin; i < end; ++i) places[i] = OnSurface(places[i]);
    });

    for (int z = 1; z + 1 < grid.nz; ++z)
        for (int y = 1; y + 1 < grid.ny; ++y)
            for (int x = 1; x + 1 < grid.nx; ++x)
                for (int axis = 0; axis < 3; ++axis) {
                    const bool inside = grid.Depth(x, y, z) < 0;
                    if (inside == (grid.Depth(x + (axis == 0), y + (axis == 1), z + (axis == 2)) < 0)) continue;
                    // The four cells around this edge of the grid.
                    const int u = (axis + 1) % 3, v = (axis + 2) % 3;
                    auto cellAt = [&](int backU, int backV) {
                        int c[3] = {x, y, z};
                        c[u] -= backU, c[v] -= backV;
                        return vertexOf[grid.At(c[0], c[1], c[2])];
                    };
                    uint32_t a = cellAt(0, 0), b = cellAt(1, 0), c = cellAt(1, 1), d = cellAt(0, 1);
                    if (!inside) std::swap(b, d);
                    JoinFour(a, b, c, d);
                }
}

// Along the shorter way across.
void Skin::JoinFour(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    if (Distance(places[a], places[c]) < Distance(places[b], places[d])) {
        triangles.push_back({{a, b, c}}), triangles.push_back({{a, c, d}});
    } else {
        triangles.push_back({{b, c, d}}), triangles.push_back({{b, d, a}});
    }
}
