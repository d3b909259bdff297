#include "engine/render/detail/renderer_grid.h"

#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/time/clock.h"

namespace {

constexpr float kSquare = 64;     // m
constexpr int kFramesAtRest = 60;  // after which something that has moved counts as standing again

struct Grid {
    RendererRow restless;
    std::deque<RendererRow> squares;
    std::map<std::pair<int, int>, RendererRow*> squareAt;
    size_t count = 0;
};
Grid& TheGrid() {
    static auto& grid = *new Grid;
    return grid;
}

RendererRow& SquareAt(Vector3 place) {
    Grid& grid = TheGrid();
    RendererRow*& square = grid.squareAt[{static_cast<int>(std::floor(place.x / kSquare)), static_cast<int>(std::floor(place.z / kSquare))}];
    if (!square) square = &grid.squares.emplace_back();
    return *square;
}

}  // namespace

void RendererGrid::Put(Renderer& renderer, RendererRow& row) {
    renderer.row = &row;
    renderer.placeInRow = row.renderers.size();
    row.renderers.push_back(&renderer);
}

void RendererGrid::Add(Renderer& renderer) {
    ++TheGrid().count;
    Put(renderer, TheGrid().restless);
}

void RendererGrid::Remove(Renderer& renderer) {
    renderer.StopWatching();
    std::vector<Renderer*>& row = std::exchange(renderer.row, nullptr)->renderers;
    row.back()->placeInRow = renderer.placeInRow;
    row[renderer.placeInRow] = row.back();
    row.pop_back();
    if (--TheGrid().count == 0) TheGrid() = {};
}

void RendererGrid::Stir(Renderer& renderer) {
    renderer.restsFromFrame = Time::Frame() + kFramesAtRest;
    if (!renderer.row || renderer.row == &TheGrid().restless) return;
    Remove(renderer);
    Add(renderer);
}

void RendererGrid::StirAllOf(const Mesh& mesh) {
    for (Renderer* renderer : Renderer::All())
        if (renderer->DrawnMesh() == &mesh) Stir(*renderer);
}

void RendererGrid::Settle() {
    std::vector<Renderer*>& restless = TheGrid().restless.renderers;
    for (size_t i = restless.size(); i-- > 0;) {
        Renderer& renderer = *restless[i];
        if (Time::Frame() < renderer.restsFromFrame) {
            renderer.Watch(*renderer.transform);  // each move puts the rest off
            continue;
        }
        Mesh* mesh = dynamic_cast<MeshRenderer*>(&renderer) ? renderer.DrawnMesh() : nullptr;
        const Bounds& bounds = renderer.GetBounds();
        if (!mesh || !(bounds.extents.Length() < 4 * kSquare) || !(bounds.center.Length() < 1e6f) || !mesh->RelyOnBounds()) {
            renderer.restsFromFrame = Time::Frame() + kFramesAtRest;
            continue;
        }
        RendererRow& square = SquareAt(bounds.center);
        if (square.renderers.empty()) square.bounds = bounds;
        else square.bounds.Include(bounds);
        restless.back()->placeInRow = i;
        restless[i] = restless.back();
        restless.pop_back();
        Put(renderer, square);
        renderer.Watch(*renderer.transform);
    }
}

void RendererGrid::Collect(const std::array<Plane, 6>& frustum, std::vector<Renderer*>& into) {
    into = TheGrid().restless.renderers;
    for (const RendererRow& square : TheGrid().squares)
        if (!square.renderers.empty() && Touches(frustum, square.bounds)) into.insert(into.end(), square.renderers.begin(), square.renderers.end());
}
