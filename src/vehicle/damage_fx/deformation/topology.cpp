/*
 * Turns copied mesh data into the particles and constraints of one island, with no state kept
 * between calls. Vertices that lie together are welded into particles, and a grid merges these
 * further when they are too many. The triangles, renumbered to particles, then give stretch and
 * bend constraints, which are coloured and sorted into batches. A Grouping hands the result of a
 * step to the next as one number for each member, so the members must keep their order while it is
 * in use.
 */
#include "vehicle/damage_fx/deformation/topology.h"

#include <bit>

namespace {

struct CellHash {
    size_t operator()(CellKey cell) const { return cell.Hash(); }
};

Grouping GroupByCell(std::span<const Vector3> positions, Vector3 corner, float longestEdge, int resolution) {
    const float inverseCellSize = 1 / (longestEdge / static_cast<float>(resolution));
    std::unordered_map<CellKey, int, CellHash> numbers(positions.size());
    Grouping cells;
    for (const Vector3 position : positions) {
        // try_emplace stores the next number just for a new cell, and then the count grows: cells
        // A, B, A give 0, 1, 0 and a count of 2.
        const auto [cell, isNew] = numbers.try_emplace(CellKey::At(position - corner, inverseCellSize), cells.count);
        cells.groupOf.push_back(cell->second);
        cells.count += isNew;
    }
    return cells;
}

// The smaller index fills the upper half, so (7, 3) and (3, 7) have the same key. Indices must not
// be negative.
uint64_t EdgeKey(int a, int b) { return static_cast<uint64_t>(std::min(a, b)) << 32 | static_cast<uint32_t>(std::max(a, b)); }

// Each pair of particles gets one constraint, of the kind that asks first.
class ConstraintCollector {
public:
    std::vector<Constraint> constraints;

    void AddTriangle(int a, int b, int c) {
        TryAddPair(a, b, false);
        TryAddPair(b, c, false);
        TryAddPair(c, a, false);
        // Welding can make two corners one particle. The edge that is left still counts, but there
        // is no opposite corner to bend towards.
        if (a == b || b == c || c == a) return;
        TryAddBend(a, b, c);
        TryAddBend(b, c, a);
        TryAddBend(c, a, b);
    }

private:
    static constexpr int kPaired = -1;  // the edge has had its two triangles

    void TryAddPair(int a, int b, bool isBend) {
        if (a != b && seen.insert(EdgeKey(a, b)).second) constraints.push_back({{a, b}, isBend});
    }
    void TryAddBend(int edgeA, int edgeB, int opposite) {
        // The first triangle at an edge leaves its far corner, the second is paired with it, and
        // further ones find kPaired: (0, 1, 2) and then (1, 0, 3) give the bend 2-3. The mark is
        // set even if both far corners are the same and TryAddPair refuses the pair.
        const auto [edge, isNew] = oppositeOfEdge.try_emplace(EdgeKey(edgeA, edgeB), opposite);
        if (!isNew && edge->second != kPaired) TryAddPair(std::exchange(edge->second, kPaired), opposite, true);
    }

    std::unordered_set<uint64_t> seen;
    std::unordered_map<uint64_t, int> oppositeOfEdge;
};

std::vector<Vector3> Centroids(std::span<const Vector3> vertices, const Grouping& particles) {
    std::vector<Vector3> centroids(particles.count);
    AccumulateCentroids(vertices, particles.groupOf, centroids);
    return centroids;
}

}  // namespace

// --- grids ---

int FloorToCell(float value, float inverseCellSize) {
    // Clamped before it becomes an int, as converting a value out of range is undefined; 1e9 also
    // leaves room for the steps of Around.
    return FloorToInt(Clamp(static_cast<double>(value) * inverseCellSize, -1e9, 1e9));
}

CellKey CellKey::At(Vector3 position, float inverseCellSize) {
    return {FloorToCell(position.x, inverseCellSize), FloorToCell(position.y, inverseCellSize),
            FloorToCell(position.z, inverseCellSize)};
}

std::array<CellKey, 27> CellKey::Around() const {
    std::array<CellKey, 27> cells;
    // Reads i as three base-3 digits, each less 1: 0 gives the corner (-1, -1, -1) and 13, which
    // is 111, the cell itself.
    for (int i = 0; i < 27; ++i) cells[i] = {x + i / 9 - 1, y + i / 3 % 3 - 1, z + i % 3 - 1};
    return cells;
}

uint32_t CellKey::Hash() const {
    return static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(y) * 19349663u ^ static_cast<uint32_t>(z) * 83492791u;
}

// --- particles ---

Grouping WeldVertices(std::span<const Vector3> vertices, float epsilon) {
    // Cells are epsilon wide, so a first vertex in reach is in one of the 27 around; epsilon has
    // to be above 0. Distance is taken from first vertices, so particles don't creep: with an
    // epsilon of 1, vertices at 0, 0.8 and 1.6 give 0, 0, 1.
    std::unordered_map<CellKey, std::vector<int>, CellHash> particlesIn(vertices.size());
    std::vector<Vector3> firstVertices;
    const auto particleNear = [&](Vector3 vertex, CellKey own) -> std::optional<int> {
        for (const CellKey cell : own.Around())
            if (const auto found = particlesIn.find(cell); found != particlesIn.end())
                for (const int particle : found->second)
                    if ((firstVertices[particle] - vertex).LengthSquared() <= epsilon * epsilon) return particle;
        return {};
    };
    Grouping particles;
    for (const Vector3 vertex : vertices) {
        const CellKey cell = CellKey::At(vertex, 1 / epsilon);
        const std::optional<int> near = particleNear(vertex, cell);
        particles.groupOf.push_back(near.value_or(particles.count));
        if (near) continue;
        particlesIn[cell].push_back(particles.count++);
        firstVertices.push_back(vertex);
    }
    return particles;
}

int CountOccupiedCells(std::span<const Vector3> positions, Vector3 corner, float longestEdge, int resolution) {
    return GroupByCell(positions, corner, longestEdge, resolution).count;
}

Grouping BuildDecimationClusters(std::span<const Vector3> positions, int maxParticles) {
    constexpr int kFinest = 2048;  // cells along the longest edge
    if (positions.empty()) return {};
    Vector3 low = positions[0], high = low;
    for (const Vector3 position : positions) {
        low = Min(low, position);
        high = Max(high, position);
    }
    const float longest = std::max({high.x - low.x, high.y - low.y, high.z - low.z});
    if (longest <= 1e-6f) return {std::vector<int>(positions.size()), 1};

    const auto fits = [&](int resolution) { return CountOccupiedCells(positions, low, longest, resolution) <= maxParticles; };
    int fitting = 1;
    while (fitting < kFinest && fits(2 * fitting)) fitting *= 2;
    // Halves the gap between a resolution taken to fit and one that is too fine. If 11 is the last
    // to fit, doubling stops at 8 because 16 fails, then 12 fails, 10 and 11 fit, and 11 is used.
    // At 2048 the gap is already closed.
    int tooFine = std::min(2 * fitting, kFinest + 1);
    while (fitting + 1 < tooFine) {
        const int middle = fitting + (tooFine - fitting) / 2;
        (fits(middle) ? fitting : tooFine) = middle;
    }
    return GroupByCell(positions, low, longest, fitting);
}

void AccumulateCentroids(std::span<const Vector3> vertices, std::span<const int> vertexToParticle, std::span<Vector3> centroids) {
    std::ranges::fill(centroids, Vector3());
    std::vector<int> members(centroids.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        centroids[vertexToParticle[i]] += vertices[i];
        ++members[vertexToParticle[i]];
    }
    for (size_t i = 0; i < centroids.size(); ++i)
        if (members[i] > 1) centroids[i] /= static_cast<float>(members[i]);
}

// --- constraints ---

std::vector<Constraint> BuildConstraints(const std::vector<std::vector<uint32_t>>& triangles,
                                         std::span<const int> vertexToParticle) {
    // One collector for all submeshes, so that a bend can cross the seam between two of them and a
    // shared edge counts once.
    ConstraintCollector collector;
    for (const std::vector<uint32_t>& corners : triangles)
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const uint32_t a = corners[i], b = corners[i + 1], c = corners[i + 2];
            if (std::max({a, b, c}) < vertexToParticle.size())
                collector.AddTriangle(vertexToParticle[a], vertexToParticle[b], vertexToParticle[c]);
        }
    return std::move(collector.constraints);
}

// Greedily: each takes the first colour that neither of its particles has. That needs fewer than twice the largest degree.
Grouping ColorConstraints(std::span<const Constraint> constraints, int particleCount) {
    if (constraints.empty() || particleCount <= 0) return {};
    std::vector<int> degrees(particleCount);
    for (const auto& [pair, isBend] : constraints) {
        ++degrees[pair.particleA];
        ++degrees[pair.particleB];
    }
    // With a largest degree of 40, each particle has at most 39 other constraints, so the two
    // block 78 colours at most and a 79th is free. (80 + 63) / 64 = 2 words hold 128, so the
    // search below finds a zero bit before the end.
    const size_t words = (2 * std::ranges::max(degrees) + 63) / 64;
    std::vector<uint64_t> used(words * particleCount);  // a bit for each colour
    Grouping colors;
    for (const auto& [pair, isBend] : constraints) {
        uint64_t *ofA = &used[words * pair.particleA], *ofB = &used[words * pair.particleB];
        int word = 0;
        while ((ofA[word] | ofB[word]) == UINT64_MAX) ++word;
        const int bit = std::countr_one(ofA[word] | ofB[word]);
        ofA[word] |= uint64_t{1} << bit;
        ofB[word] |= uint64_t{1} << bit;
        colors.groupOf.push_back(64 * word + bit);
        colors.count = std::max(colors.count, colors.groupOf.back() + 1);
    }
    return colors;
}

ConstraintBatches SortConstraintsByColor(std::span<const Constraint> constraints, const Grouping& colors) {
    ConstraintBatches batches;
    batches.sortedPairs.resize(constraints.size());
    batches.batchStarts = batches.batchCounts = batches.batchStretchCounts = std::vector<int>(colors.count);
    for (size_t i = 0; i < constraints.size(); ++i) {
        ++batches.batchCounts[colors.groupOf[i]];
        batches.batchStretchCounts[colors.groupOf[i]] += !constraints[i].isBend;
    }
    std::exclusive_scan(batches.batchCounts.begin(), batches.batchCounts.end(), batches.batchStarts.begin(), 0);
    // A counting sort: counts 3, 2, 4 give starts 0, 3, 5. This copy moves on with each write,
    // while batchStarts keeps its values. The pass for stretch runs first, so a batch's bends
    // begin at its start plus its stretch count.
    std::vector<int> next = batches.batchStarts;
    for (const bool isBend : {false, true})
        for (size_t i = 0; i < constraints.size(); ++i)
            if (constraints[i].isBend == isBend) batches.sortedPairs[next[colors.groupOf[i]]++] = constraints[i].pair;
    return batches;
}

// --- all of it ---

std::optional<IslandBlueprint> BuildBlueprint(const MeshBuildInput& input) {
    if (!input.valid) return {};
    // Grouped by the undamaged shape, so that dents change neither which vertices are one particle
    // nor the constraints.
    Grouping particles = WeldVertices(input.authoredSnapshot, input.weldEpsilon);
    if (particles.count > input.maxParticlesPerMesh) {
        const Grouping clusters =
            BuildDecimationClusters(Centroids(input.authoredSnapshot, particles), input.maxParticlesPerMesh);
        // Chains the two groupings: if particle 7 falls in cluster 2, all vertices of 7 get 2.
        for (int& particle : particles.groupOf) particle = clusters.groupOf[particle];
        particles.count = clusters.count;
    }
    std::vector<Vector3> authored = Centroids(input.authoredSnapshot, particles);
    std::vector<Constraint> constraints = BuildConstraints(input.submeshTriangles, particles.groupOf);
    // Done before colouring, so that the pairs, batches and rest lengths cover the same
    // constraints.
    std::erase_if(constraints, [&](const Constraint& one) {
        return Distance(authored[one.pair.particleA], authored[one.pair.particleB]) < MINIMUM_REST_LENGTH;
    });

    IslandBlueprint blueprint{SortConstraintsByColor(constraints, ColorConstraints(constraints, particles.count))};
    blueprint.particlePositions = Centroids(input.currentSnapshot, particles);
    blueprint.particleAuthored = std::move(authored);
    blueprint.vertexToParticle = std::move(particles.groupOf);
    blueprint.vertexBuildPositions = input.currentSnapshot;
    for (const auto [a, b] : blueprint.sortedPairs)  // it rests in the shape that it has, dented or not
        blueprint.sortedRestLengths.push_back(Distance(blueprint.particlePositions[a], blueprint.particlePositions[b]));
    return blueprint;
}
