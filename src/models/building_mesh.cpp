#include "models/building_mesh.h"

#include "engine/render/mesh_builder.h"

DESCRIBE_ENUM(BuildingPart, Walls, Shops, Roof);
DESCRIBE_ENUM(RoofKind, Flat, Gable, Hip);
DESCRIBE(BuildingMesh) {
    FIELD(size);
    FIELD(floors);
    FIELD(floorHeight);
    FIELD(bay);
    FIELD(shops);
    FIELD(roof);
    FIELD(setbacks);
    FIELD(seed);
}

namespace {

class Builder {
public:
    MeshBuilder mesh;

    void Part(BuildingPart part) { mesh.BeginPart(static_cast<int>(part)); }

    // Four walls around the middle. Windows stand in whole bays; without one the wall stays blank.
    void Walls(Vector2 size, float from, float to, float bay, float floorsBelow, float floors, float seed) {
        for (int side = 0; side < 4; ++side) {
            const bool along = side % 2 == 0;
            const float width = along ? size.x : size.y, out = (along ? size.y : size.x) / 2;
            const Quaternion turn = Quaternion::Euler(0, static_cast<float>(side) * 90, 0);
            const float bays = bay > 0 ? std::max(1.f, std::round(width / bay)) : 0;
            Quad(turn * Vector3{-width / 2, from, -out}, turn * Vector3{-width / 2, to, -out},
                 turn * Vector3{width / 2, to, -out}, turn * Vector3{width / 2, from, -out},
                 {seed + static_cast<float>(side) * 64, floorsBelow}, {bays, floors});
        }
    }
    void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 uv = {}, Vector2 uvSize = {}) {
        const Vector3 normal = Cross(c - a, d - b).Normalized();  // also when two corners meet
        mesh.AddQuad(mesh.Add({a, normal, uv}), mesh.Add({b, normal, uv + Vector2{0, uvSize.y}}),
                     mesh.Add({c, normal, uv + uvSize}), mesh.Add({d, normal, uv + Vector2{uvSize.x, 0}}));
    }
    void Lid(Vector2 size, float height) {
        const float x = size.x / 2, z = size.y / 2;
        Quad({-x, height, -z}, {-x, height, z}, {x, height, z}, {x, height, -z});
    }
    void Block(Vector3 middle, Vector3 size) {
        const float x = size.x / 2, z = size.z / 2;
        for (int side = 0; side < 4; ++side) {
            const Quaternion turn = Quaternion::Euler(0, static_cast<float>(side) * 90, 0);
            const float width = side % 2 == 0 ? x : z, out = side % 2 == 0 ? z : x;
            Quad(middle + turn * Vector3{-width, 0, -out}, middle + turn * Vector3{-width, size.y, -out},
                 middle + turn * Vector3{width, size.y, -out}, middle + turn * Vector3{width, 0, -out});
        }
        Quad(middle + Vector3{-x, size.y, -z}, middle + Vector3{-x, size.y, z}, middle + Vector3{x, size.y, z},
             middle + Vector3{x, size.y, -z});
    }
    void SlopedRoof(Vector2 size, float height, bool hip) {
        const float x = size.x / 2 + 0.5f, z = size.y / 2 + 0.5f, rise = z * 0.75f, ridge = hip ? std::max(0.f, x - z) : x;
        const float eaves = height - 0.25f;
        const Vector3 left{-ridge, eaves + rise, 0}, right{ridge, eaves + rise, 0};
        Quad({-x, eaves, -z}, left, right, {x, eaves, -z});
        Quad({x, eaves, z}, right, left, {-x, eaves, z});
        Quad({-x, eaves, z}, left, left, {-x, eaves, -z});
        Quad({x, eaves, -z}, right, right, {x, eaves, z});
    }
};

}  // namespace

void BuildingMesh::OnLoaded() {
    Builder builder;
    const auto number = static_cast<float>(seed % 64) * 16;
    const float ground = shops ? floorHeight * 1.3f : 0,
                total = ground + floorHeight * static_cast<float>(floors - (shops ? 1 : 0));
    if (shops) {
        builder.Part(BuildingPart::Shops);
        builder.Walls(size, 0, ground, bay * 1.5f, 0, 1, number);
    }
    Vector2 now = size;
    int done = shops ? 1 : 0;
    float at = ground;
    for (int step = 0; step <= setbacks; ++step) {
        const int until = step == setbacks ? floors : std::max(done + 1, floors * (step + 2) / (setbacks + 2));
        const float top = at + floorHeight * static_cast<float>(until - done);
        builder.Part(BuildingPart::Walls);
        builder.Walls(now, at, top, bay, static_cast<float>(done), static_cast<float>(until - done), number);
        builder.Part(BuildingPart::Roof);
        if (roof == RoofKind::Flat) {
            // A low wall around the roof.
            const float x = now.x / 2 - 0.15f, z = now.y / 2 - 0.15f;
            builder.Lid(now, top);
            for (float side : {-1.f, 1.f}) {
                builder.Block({0, top, side * z}, {now.x, 0.7f, 0.3f});
                builder.Block({side * x, top, 0}, {0.3f, 0.7f, now.y});
            }
        }
        done = until, at = top;
        if (step < setbacks) now = {now.x * 0.78f, now.y * 0.78f};
    }
    if (roof != RoofKind::Flat) {
        builder.SlopedRoof(now, total, roof == RoofKind::Hip);
        builder.Block({now.x * 0.25f, total, now.y * 0.18f}, {0.7f, now.y * 0.42f + 0.9f, 0.7f});  // the chimney
    } else {
        const int things = 1 + seed % 3;
        for (int i = 0; i < things; ++i) {
            const float part = static_cast<float>((seed * 7 + i * 5) % 10) / 10 - 0.45f;
            builder.Block({now.x * part * 0.7f, at, now.y * (0.25f - 0.25f * static_cast<float>(i))},
                          {now.x * 0.18f + 0.8f, 1.2f + static_cast<float>(i), now.y * 0.16f + 0.8f});
        }
    }
    builder.mesh.Fill(*this);
}
