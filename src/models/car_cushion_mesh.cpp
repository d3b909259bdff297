/*
 * Swells a sphere into a rounded block about 1.04 m across when the mesh loads, but keeps the
 * sphere's directions as normals, so that its sides shade softly.
 */
#include "engine/render/mesh_builder.h"

// A block of a metre with soft edges and few triangles: seats, dashboards, calipers.
class CarCushionMesh : public Mesh {
public:
    void OnLoaded() override {
        MeshBuilder builder;
        builder.AddGrid(8, 3, [](float u, float v) {
            const float around = (u * 8 + 0.5f) * kPi / 4, up = (v - 0.5f) * kPi;
            const Vector3 out{std::cos(up) * std::cos(around), std::sin(up), std::cos(up) * std::sin(around)};
            const auto squared = [](float part) {
                // The fifth root pushes parts towards 0.52: 0.383 becomes 0.43. At a pole it would
                // lift a rounding error of 4e-8 to 0.017, hence the cut to 0.
                return std::abs(part) < 0.01f ? 0 : Sign(part) * std::pow(std::abs(part), 0.2f) * 0.52f;
            };
            return MeshBuilder::Vertex{{squared(out.x), squared(out.y), squared(out.z)}, out, {u, v}};
        });
        builder.Fill(*this);
    }
};

DESCRIBE(CarCushionMesh) {}
