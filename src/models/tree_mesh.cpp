#include "models/tree_mesh.h"

#include "engine/math/noise.h"
#include "engine/render/mesh_builder.h"
#include "models/seeded_chance.h"
#include "models/solid.h"

DESCRIBE_ENUM(TreeKind, Broad, Conifer, Poplar, Bush);
DESCRIBE_ENUM(TreePart, Leaves, Bark);
DESCRIBE(TreeMesh) {
    FIELD(tree);
    FIELD(height);
    FIELD(width);
    FIELD(trunk);
    FIELD(seed);
    FIELD(cell);
}

namespace {

struct Ball {
    Vector3 center;
    Vector3 radius;
};

float Rough(Vector3 p, float seed) {
    return Noise(p.x + seed, p.y + p.z * 0.7f) + Noise(p.z + seed * 1.7f, p.x * 0.6f - p.y) - 1;
}

}  // namespace

void TreeMesh::OnLoaded() {
    if (width <= 0 || height <= trunk || cell <= 0)
        throw std::invalid_argument("a tree needs a width, a height above its trunk, and a size of triangles");
    MakeOnce(Bounds::Between({-width * 0.6f, 0, -width * 0.6f}, {width * 0.6f, height * 1.04f, width * 0.6f}),
                   [this] { Build(); });
}

void TreeMesh::Build() {
    SeededChance chance(seed);
    const float half = width / 2, crown = height - trunk, middle = trunk + crown / 2;
    std::vector<Ball> balls;
    if (tree == TreeKind::Broad || tree == TreeKind::Bush) {
        const int count = tree == TreeKind::Bush ? 5 : 11;
        balls.push_back({{0, middle, 0}, {half * 0.62f, crown * 0.40f, half * 0.62f}});
        for (int i = 0; i < count; ++i) {
            const float angle = static_cast<float>(i) * 2.4f + chance.Between(0, 0.8f), up = chance.Between(-0.30f, 0.36f);
            const float out = half * (0.58f - std::abs(up) * 0.7f), size = chance.Between(0.30f, 0.46f);
            balls.push_back({{std::sin(angle) * out, middle + up * crown, std::cos(angle) * out},
                             {half * size, std::min(half, crown * 0.7f) * size * 0.9f, half * size}});
        }
    } else if (tree == TreeKind::Poplar) {
        for (int i = 0; i < 7; ++i) {
            const float part = (static_cast<float>(i) + 0.5f) / 7,
                        size = half * (0.5f + 0.5f * std::sin(part * kPi)) * chance.Between(0.85f, 1.05f);
            balls.push_back({{chance.Between(-0.1f, 0.1f) * half, trunk + crown * part, chance.Between(-0.1f, 0.1f) * half},
                             {size, crown * 0.16f, size}});
        }
    }
    const float noise = static_cast<float>(seed) * 7.3f;
    const Solid leaves = [&](Vector3 p) {
        float there = 100;
        if (tree == TreeKind::Conifer) {
            // Skirts of branches, each hanging over the next one.
            const float up = Clamp01((p.y - trunk) / crown), layers = 6, part = up * layers - std::floor(up * layers);
            const float radius = half * (1 - up) * (1.08f - 0.42f * part) + 0.05f;
            there = std::max((std::hypot(p.x, p.z) - radius) * 0.7f, std::abs(p.y - middle) - crown / 2);
        } else {
            for (const Ball& ball : balls) {
                const Vector3 way = p - ball.center;
                const float away = (Vector3{way.x / ball.radius.x, way.y / ball.radius.y, way.z / ball.radius.z}.Length() - 1) *
                                   std::min(ball.radius.x, ball.radius.y);
                there = Melt(there, away, half * 0.06f);
            }
        }
        return there + Rough(p * 2.1f, noise) * half * 0.12f + Rough(p * 5.3f, noise) * half * 0.06f;
    };
    const float reach = half * 1.25f;
    Skin skin(leaves, Bounds::Between({-reach, std::max(0.f, trunk - 0.4f), -reach}, {reach, height + 0.5f, reach}), cell, false);
    skin.AddTo(*this, middle);

    // Leaves are lighter outside and on top, where light reaches them.
    std::vector<Color> colors;
    for (size_t i = 0; i < Positions().size(); ++i) {
        const Vector3 p = Positions()[i];
        const float out = Clamp01((p - Vector3{0, middle - crown * 0.25f, 0}).Length() / std::max(half, crown * 0.6f));
        const float light = (0.55f + 0.45f * out) * (0.86f + 0.2f * Noise(p.x * 3 + noise, p.y * 3 + p.z * 2));
        colors.push_back({light, light, light * 0.95f, 1});
    }

    MeshBuilder bark;
    const float thick = 0.06f + height * 0.018f, top = trunk + crown * 0.6f;
    bark.AddGrid(9, 5, [&](float u, float v) {
        const float angle = u * 2 * kPi, radius = thick * (1 - 0.6f * v + 0.5f * std::max(0.f, 0.15f - v));
        const Vector3 out{std::cos(angle), 0, std::sin(angle)};
        return MeshBuilder::Vertex{out * radius + Vector3{std::sin(v * 4 + noise) * 0.08f * v, v * top, 0}, out, {u, v}};
    });
    std::vector<Vector3> positions = Positions(), normals = Normals();
    std::vector<Vector4> uvs = Uvs();
    std::vector<uint32_t> indices;
    const auto first = static_cast<uint32_t>(positions.size());
    Mesh trunkMesh;
    bark.Fill(trunkMesh);
    for (uint32_t index : trunkMesh.Parts()[0].indices) indices.push_back(first + index);
    positions.insert(positions.end(), trunkMesh.Positions().begin(), trunkMesh.Positions().end());
    normals.insert(normals.end(), trunkMesh.Normals().begin(), trunkMesh.Normals().end());
    uvs.insert(uvs.end(), trunkMesh.Uvs().begin(), trunkMesh.Uvs().end());
    colors.resize(positions.size());
    SetPositions(std::move(positions));
    SetNormals(std::move(normals));
    SetUvs(0, std::move(uvs));
    SetColors(std::move(colors));
    SetPart(static_cast<int>(TreePart::Bark), std::move(indices));
}
