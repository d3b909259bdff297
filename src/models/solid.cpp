#include "models/solid.h"

#include "engine/render/mesh.h"
#include "engine/routines/jobs.h"

float Melt(float a, float b, float softness) {
    if (softness <= 0) return std::min(a, b);
    const float near = std::max(softness - std::abs(a - b), 0.f) / softness;
    return std::min(a, b) - near * near * softness / 4;
}

// Distances take their time: all cores work them out.
template <class Work>
static void ForEach(size_t count, Work work) {
    ForRanges(count, 256, [&](size_t begin, size_t end) {
        for (size_t i = begin; i < end; ++i) work(i);
    });
}

Skin::Skin(Solid given, const Bounds& bounds, float cell, bool mirrored) : solid(std::move(given)), cell(cell) {
    Wrap(bounds, mirrored);
}

Vector3 Skin::Outwards(Vector3 p, float step) const {
    const Vector3 x{step, 0, 0}, y{0, step, 0}, z{0, 0, step};
    return Vector3{solid(p + x) - solid(p - x), solid(p + y) - solid(p - y), solid(p + z) - solid(p - z)}.Normalized();
}

Vector3 Skin::OnSurface(Vector3 place) const {
    for (int step = 0; step < 2; ++step) place -= Outwards(place, cell * 0.25f) * solid(place);
    return place;
}

uint32_t Skin::Between(std::unordered_map<uint64_t, uint32_t>& known, uint32_t a, uint32_t b, float part, bool onSurface) {
    const uint64_t edge = static_cast<uint64_t>(std::min(a, b)) << 32 | std::max(a, b);
    auto [at, isNew] = known.try_emplace(edge, static_cast<uint32_t>(places.size()));
    if (isNew) {
        const Vector3 place = LerpUnclamped(places[a], places[b], part);
        places.push_back(onSurface ? OnSurface(place) : place);
    }
    return at->second;
}

// Halves the edges near which the region's edge bends. Both triangles of an edge decide alike, so no gap opens.
std::vector<float> Skin::Refine(const Solid& region) {
    std::vector<float> away;  // of each place from the region
    size_t known = 0;
    const float error = cell * cell;  // 2 mm on a model for near, 10 mm on one for afar
    for (int round = 0; round < 5; ++round) {
        away.resize(places.size());
        ForEach(places.size() - known, [&](size_t i) { away[known + i] = region(places[known + i]); });
        known = places.size();
        std::unordered_map<uint64_t, uint32_t> middles;
        std::unordered_map<uint64_t, bool> bent;
        auto isBent = [&](uint32_t a, uint32_t b) {
            const float length = Distance(places[a], places[b]);
            if (length < cell / 4 || std::min(std::abs(away[a]), std::abs(away[b])) > length) return false;
            auto [at, isNew] = bent.try_emplace(static_cast<uint64_t>(std::min(a, b)) << 32 | std::max(a, b));
            if (isNew) at->second = std::abs(region((places[a] + places[b]) / 2) - (away[a] + away[b]) / 2) > error;
            return at->second;
        };
        const size_t before = triangles.size();
        for (size_t i = 0; i < before; ++i) {
            const Triangle triangle = triangles[i];
            if (triangle.layer.part == kRemoved || std::abs(away[triangle.corners[0]]) > cell * 4) continue;
            std::array<bool, 3> halved{};
            int count = 0;
            for (size_t e = 0; e < 3; ++e) {
                halved[e] = isBent(triangle.corners[e], triangle.corners[(e + 1) % 3]);
                count += halved[e];
            }
            if (count == 0) continue;
            // Turned so that the halved edges come first, or the one that stays comes last.
            size_t turn = 0;
            if (count == 1)
                while (!halved[turn]) ++turn;
            if (count == 2)
                while (halved[(turn + 2) % 3]) ++turn;
            const uint32_t a = triangle.corners[turn], b = triangle.corners[(turn + 1) % 3], c = triangle.corners[(turn + 2) % 3];
            const uint32_t ab = Between(middles, a, b, 0.5f, true);
            const Layer layer = triangle.layer;
            if (count == 1) {
                triangles[i] = {{a, ab, c}, layer};
                triangles.push_back({{ab, b, c}, layer});
                continue;
            }
            const uint32_t bc = Between(middles, b, c, 0.5f, true);
            triangles[i] = {{ab, b, bc}, layer};
            if (count == 2) {
                triangles.push_back({{a, ab, bc}, layer}), triangles.push_back({{a, bc, c}, layer});
                continue;
            }
            const uint32_t ca = Between(middles, c, a, 0.5f, true);
            triangles.push_back({{a, ab, ca}, layer}), triangles.push_back({{ab, bc, ca}, layer}),
                triangles.push_back({{ca, bc, c}, layer});
        }
        if (triangles.size() == before) return away;
    }
    for (; known < places.size(); ++known) away.push_back(region(places[known]));
    return away;
}

void Skin::Paint(int part, const Solid& region, Vector3 moved) {
    std::vector<float> away = Refine(region);
    for (float& distance : away)
        if (std::abs(distance) < 2e-4f) distance = 2e-4f;  // no slivers
    std::unordered_map<uint64_t, uint32_t> known;
    const size_t before = triangles.size();
    for (size_t i = 0; i < before; ++i) {
        const Triangle triangle = triangles[i];
        if (triangle.layer.part == kRemoved) continue;
        std::array<bool, 3> inside{};
        int count = 0;
        for (size_t c = 0; c < 3; ++c) count += inside[c] = away[triangle.corners[c]] < 0;
        if (count == 0) continue;
        if (count == 3) {
            triangles[i].layer = {part, triangle.layer.moved + moved};
            continue;
        }
        // Turned so that the corner that stands alone comes first.
        const bool alone = count == 1;
        size_t turn = 0;
        while (inside[turn] != alone) ++turn;
        const uint32_t a = triangle.corners[turn], b = triangle.corners[(turn + 1) % 3], c = triangle.corners[(turn + 2) % 3];
        // The same number whichever of the edge's two triangles asks first.
        auto cut = [&](uint32_t from, uint32_t to) {
            const uint32_t first = std::min(from, to), second = std::max(from, to);
            return Between(known, first, second, away[first] / (away[first] - away[second]), false);
        };
        const uint32_t ab = cut(a, b), ac = cut(a, c);
        const Layer painted{part, triangle.layer.moved + moved};
        const Layer tip = alone ? painted : triangle.layer, rest = alone ? triangle.layer : painted;
        triangles[i] = {{a, ab, ac}, tip};
        triangles.push_back({{ab, b, c}, rest}), triangles.push_back({{ab, c, ac}, rest});
    }
}

void Skin::MoveLayers(int wallPart) {
    auto add = [&](Vector3 place, Vector3 outwards) {
        const auto at = static_cast<uint32_t>(places.size());
        places.push_back(place), ownNormals[at] = outwards;
        return at;
    };
    auto edge = [](uint32_t from, uint32_t to) { return static_cast<uint64_t>(from) << 32 | to; };
    std::unordered_map<uint64_t, Vector3> movedAt;  // of the triangle that has this edge
    for (Triangle& triangle : triangles) {
        const auto [a, b, c] = triangle.corners;
        Vector3& moved = triangle.layer.moved;
        if (places[a].x + places[b].x + places[c].x < 0) moved.x = -moved.x;
        if (triangle.layer.part != kRemoved) movedAt[edge(a, b)] = movedAt[edge(b, c)] = movedAt[edge(c, a)] = moved;
    }
    std::map<std::tuple<uint32_t, float, float, float>, uint32_t> copies;
    const size_t before = triangles.size();
    for (size_t i = 0; i < before; ++i) {
        const std::array<uint32_t, 3> corners = triangles[i].corners;
        const Vector3 moved = triangles[i].layer.moved;
        if (triangles[i].layer.part == kRemoved || moved == Vector3()) continue;
        for (uint32_t& corner : triangles[i].corners) {
            auto [at, isNew] = copies.try_emplace({corner, moved.x, moved.y, moved.z});
            if (isNew) at->second = add(places[corner] + moved, Outwards(places[corner], cell * 0.5f));
            corner = at->second;
        }
        for (size_t e = 0; e < 3; ++e) {
            const uint32_t a = corners[e], b = corners[(e + 1) % 3];
            const auto beside = movedAt.find(edge(b, a));
            const Vector3 there = beside == movedAt.end() ? Vector3() : beside->second;
            // Of two that are moved, the one that is moved further makes the wall.
            if (there == moved || there.Length() > moved.Length()) continue;
            const Vector3 hereA = places[a] + moved, hereB = places[b] + moved, thereA = places[a] + there;
            const Vector3 across = Cross(hereA - hereB, thereA - hereB);
            const Vector3 wallOut = across / std::max(across.Length(), 1e-9f), skin = Outwards(places[a], cell * 0.5f);
            // Hardly any light comes into a hole from aside, and none from behind: its walls are lit like the skin around it.
            const Vector3 out = (skin - wallOut * (Dot(skin, wallOut) - 0.4f)).Normalized();
            const uint32_t wall[] = {add(hereB, out), add(hereA, out), add(thereA, out), add(places[b] + there, out)};
            triangles.push_back({{wall[0], wall[1], wall[2]}, {wallPart}});
            triangles.push_back({{wall[0], wall[2], wall[3]}, {wallPart}});
        }
    }
}

void Skin::AddLine(int part, const List<Vector3>& points, Vector3 direction, float width) {
    std::vector<Vector3> way;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const int steps = std::max(1, static_cast<int>(std::ceil(Distance(points[i], points[i + 1]) / cell)));
        for (int step = i == 0 ? 0 : 1; step <= steps; ++step) {
            Vector3 at = LerpUnclamped(points[i], points[i + 1], static_cast<float>(step) / static_cast<float>(steps));
            for (int tries = 0; tries < 80; ++tries) {
                const float there = solid(at);
                if (there < 1e-4f || there > 5) break;
                at += direction * (there * 0.8f);
            }
            way.push_back(at);
        }
    }
    constexpr float kAbove = 0.003f;  // it does not follow the skin's bends between its points
    for (size_t i = 0; i < way.size(); ++i) {
        const Vector3 along = way[std::min(i + 1, way.size() - 1)] - way[i == 0 ? 0 : i - 1], out = Outwards(way[i], 0.01f);
        const Vector3 aside = Cross(out, along).Normalized() * (width / 2);
        const auto at = static_cast<uint32_t>(places.size());
        places.push_back(way[i] + out * kAbove - aside), places.push_back(way[i] + out * kAbove + aside);
        if (i == 0 || (removed && std::min(removed(way[i - 1]), removed(way[i])) < 0)) continue;
        triangles.push_back({{at - 2, at, at + 1}, {part}}), triangles.push_back({{at - 2, at + 1, at - 1}, {part}});
    }
}

void Skin::AddTo(Mesh& mesh, float axisHeight, Quaternion turn) const {
    const auto first = static_cast<uint32_t>(mesh.VertexCount());
    std::vector<Vector3> positions = mesh.Positions(), normals = mesh.Normals();
    std::vector<Vector4> uvs = mesh.Uvs();
    // Vertices that no triangle needs any more are left out.
    std::vector<uint32_t> numbers(places.size(), UINT32_MAX);
    uint32_t next = first;
    for (const Triangle& triangle : triangles)
        for (uint32_t corner : triangle.corners)
            if (triangle.layer.part != kRemoved && numbers[corner] == UINT32_MAX) numbers[corner] = 0;
    // Where few triangles are left, each vertex looks as the skin around it does on average.
    const float step = cell * 0.5f + thinned * 10;
    std::vector<Vector3> outwards(places.size());
    ForEach(places.size(), [&](size_t i) {
        if (numbers[i] == UINT32_MAX) return;
        const auto own = ownNormals.find(static_cast<uint32_t>(i));
        outwards[i] = own != ownNormals.end() ? own->second : Outwards(places[i], step);
    });
    for (size_t i = 0; i < places.size(); ++i) {
        if (numbers[i] == UINT32_MAX) continue;
        numbers[i] = next++;
        const Vector3 place = places[i];
        positions.push_back(turn * place);
        normals.push_back(turn * outwards[i]);
        uvs.push_back({place.z, std::atan2(place.x, place.y - axisHeight) / kPi, 0, 0});
    }
    int partCount = static_cast<int>(mesh.Parts().size());
    for (const Triangle& triangle : triangles) partCount = std::max(partCount, triangle.layer.part + 1);
    std::vector<std::vector<uint32_t>> indices(static_cast<size_t>(partCount));
    for (size_t i = 0; i < mesh.Parts().size(); ++i) indices[i] = mesh.Parts()[i].indices;
    for (const Triangle& triangle : triangles)
        for (uint32_t corner : triangle.corners)
            if (triangle.layer.part != kRemoved) indices[static_cast<size_t>(triangle.layer.part)].push_back(numbers[corner]);
    mesh.SetPositions(std::move(positions));
    mesh.SetNormals(std::move(normals));
    mesh.SetUvs(0, std::move(uvs));
    for (int i = 0; i < partCount; ++i) mesh.SetPart(i, std::move(indices[static_cast<size_t>(i)]));
}
