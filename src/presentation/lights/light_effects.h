// What glows, sirens and high beams are made of while the game runs.
#pragma once

#include "engine/objects/scene_object.h"

class Mesh;
class MeshRenderer;

class CarLightFxObjects {
public:
    // An object of its own with an empty mesh, which takes no part in light and shadow.
    static Ref<MeshRenderer> Create(const std::string& name, int layer, Transform* parent = nullptr);
    static void Destroy(const Ref<MeshRenderer>& effect);  // with its object, at the end of the frame
};

// The vertices of such an effect: they carry all that its shader must know.
struct LightMesh {
    std::vector<Vector3> positions, normals;
    std::vector<Color> colors;
    std::array<std::vector<Vector4>, 6> uvs;
    std::vector<std::vector<uint32_t>> parts;

    uint32_t Count() const { return static_cast<uint32_t>(positions.size()); }
    void Add(Vector3 position, Color color, std::initializer_list<Vector4> channels);
    void AddQuad(size_t part, uint32_t first);                                   // of four vertices in a round
    void AddGrid(size_t part, uint32_t first, uint32_t columns, uint32_t rows);  // of cells; vertices column by column
    void WriteTo(Mesh& mesh) const;
};

inline constexpr std::array<Vector2, 4> kQuadCorners{{{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}};
constexpr Vector4 WithW(Vector3 v, float w) { return {v.x, v.y, v.z, w}; }

// The height of the tyres' lowest point, in the car's space.
float WheelContactHeight(const Transform& car);
// The nearest thing that stands still, from 3 m above a place to 6 m below it. The car's own parts do not count.
std::optional<Vector3> GroundAt(Vector3 place, Vector3 up, uint32_t layers, const Transform& car);
