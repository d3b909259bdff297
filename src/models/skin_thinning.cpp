// Fewer triangles for the same skin: a vertex gives way to a neighbour, as long as that lies near all the planes it stood for.
#include "models/solid.h"

class Skin::Thinning {
public:
    Thinning(Skin& skin, float tolerance) : places(skin.places), triangles(skin.triangles), tolerance(tolerance) {
        std::erase_if(triangles, IsGone);
        Survey();
        for (uint32_t vertex = 0; vertex < places.size(); ++vertex) {
            if (fans[vertex].empty()) continue;
            normals[vertex] = skin.Outwards(places[vertex], skin.cell * 0.5f);
            planes[vertex].push_back({places[vertex], normals[vertex]});
            // The edges of parts are seen best: they keep closer.
            for (uint32_t along : Neighbours(vertex, true))
                planes[vertex].push_back(
                    {places[vertex], Cross(normals[vertex], places[along] - places[vertex]).Normalized() * 2});
        }
    }

    // The shortest ways first, and no two beside each other. Whether any vertex went.
    bool Round() {
        std::vector<std::tuple<float, uint32_t, uint32_t>> moves;
        for (uint32_t from = 0; from < places.size(); ++from) {
            const List<uint32_t> border = Neighbours(from, true);
            if (!border.empty() && border.size() != 2) continue;  // parts meet here
            for (uint32_t to : border.empty() ? Neighbours(from, false) : border)
                if (MayMove(from, to)) moves.emplace_back(Distance(places[from], places[to]), from, to);
        }
        std::ranges::sort(moves);
        std::vector<bool> isTouched(places.size());
        for (const auto& [way, from, to] : moves) {
            if (isTouched[from] || isTouched[to]) continue;
            for (Triangle* triangle : fans[from]) {
                for (uint32_t corner : triangle->corners) isTouched[corner] = true;
                if (Has(*triangle, to)) triangle->layer.part = kRemoved;
                std::ranges::replace(triangle->corners, from, to);
            }
            planes[to].insert(planes[to].end(), planes[from].begin(), planes[from].end());
        }
        std::erase_if(triangles, IsGone);
        Survey();
        return !moves.empty();
    }

private:
    struct Tangent {
        Vector3 through, normal;
    };
    static bool IsGone(const Triangle& triangle) { return triangle.layer.part == kRemoved; }
    static bool Has(const Triangle& triangle, uint32_t vertex) { return std::ranges::count(triangle.corners, vertex) > 0; }

    void Survey() {
        for (auto& fan : fans) fan.clear();
        for (Triangle& triangle : triangles)
            for (uint32_t corner : triangle.corners) fans[corner].push_back(&triangle);
    }

    List<uint32_t> Neighbours(uint32_t vertex, bool onlyAlongBorders) const {
        List<uint32_t> found;
        for (const Triangle* triangle : fans[vertex])
            for (uint32_t corner : triangle->corners) {
                if (corner == vertex || std::ranges::count(found, corner)) continue;
                const auto continues = [&](const Triangle* other) {
                    return other != triangle && Has(*other, corner) && other->layer.part == triangle->layer.part &&
                           other->layer.moved == triangle->layer.moved;
                };
                if (!onlyAlongBorders || std::ranges::none_of(fans[vertex], continues)) found.push_back(corner);
            }
        return found;
    }

    bool MayMove(uint32_t from, uint32_t to) const {
        constexpr float kLongestEdge = 0.45f, kLeastFacing = 0.8f;  // m; cosine between a triangle and the skin
        constexpr float kLeastAlike = 0.97f;  // cosine between what gives way and what stands for it: paint shows every kink
        if (Dot(normals[from], normals[to]) < kLeastAlike) return false;
        for (const Tangent& plane : planes[from])
            if (std::abs(Dot(places[to] - plane.through, plane.normal)) > tolerance) return false;
        for (const Triangle* triangle : fans[from]) {
            if (Has(*triangle, to)) continue;
            std::array<uint32_t, 3> corners = triangle->corners;
            std::ranges::replace(corners, from, to);
            const auto [a, b, c] = corners;
            const Vector3 across = Cross(places[b] - places[a], places[c] - places[a]);
            if (Dot(across, (normals[a] + normals[b] + normals[c]).Normalized()) <= across.Length() * kLeastFacing) return false;
            for (uint32_t corner : corners)
                if (Distance(places[corner], places[to]) > kLongestEdge) return false;
        }
        return true;
    }

    const std::vector<Vector3>& places;
    std::vector<Triangle>& triangles;
    const float tolerance;
    std::vector<Vector3> normals{places.size()};
    std::vector<std::vector<Triangle*>> fans{places.size()};  // of each vertex
    std::vector<std::vector<Tangent>> planes{places.size()};
};

void Skin::Thin(float tolerance) {
    thinned = tolerance;
    Thinning thinning(*this, tolerance);
    while (thinning.Round()) {
    }
}
