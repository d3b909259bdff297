#include "engine/render/shapes.h"

#include "engine/math/matrix.h"
#include "engine/render/mesh_builder.h"

DESCRIBE(BoxMesh) {
    FIELD(size);
    FIELD(rounding);
}
DESCRIBE(SphereMesh) {
    FIELD(radius);
    FIELD(segments);
}
DESCRIBE(CylinderMesh) {
    FIELD(radius);
    FIELD(topRadius);
    FIELD(height);
    FIELD(segments);
}
DESCRIBE(PlaneMesh) {
    FIELD(size);
    FIELD(metresPerPicture);
}

DESCRIBE(AssembledMesh::Piece) {
    FIELD(mesh);
    FIELD(position);
    FIELD(rotation);
    FIELD(scale);
    FIELD(color);
    FIELD(part);
    FIELD(copies);
    FIELD(step);
    FIELD(turn);
}
DESCRIBE(AssembledMesh) { FIELD(pieces); }

using Vertex = MeshBuilder::Vertex;

namespace {
// The point and normal of a direction on a ball.
Vector3 OnBall(float turn, float height) {
    const float angle = turn * 2 * kPi, level = (height - 0.5f) * kPi;
    return {std::cos(angle) * std::cos(level), std::sin(level), std::sin(angle) * std::cos(level)};
}
}  // namespace

void BoxMesh::OnLoaded() {
    MeshBuilder builder;
    const Vector3 half = size / 2;
    const float round = Clamp(rounding, 0, std::min({half.x, half.y, half.z}));
    const Vector3 core = half - Vector3::One() * round;
    const int steps = round > 0 ? 9 : 1;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.f, 1.f}) {
            // Each side is a grid that is denser at its edges, where it bends round.
            Vector3 out, right, up;
            out[axis] = side;
            up[axis == 1 ? 2 : 1] = 1;
            right = Cross(up, -out);
            builder.AddGrid(steps, steps, [&](float u, float v) {
                auto place = [&](float t, float reach, float& bend) {
                    const float at = t * 2 - 1;
                    if (steps == 1) return at * reach;
                    const float end = Clamp01((std::abs(at) * 4.5f - 0.5f) / 4);  // the middle cells span the flat part
                    bend = (at < 0 ? -end : end);
                    return at < 0 ? -reach : reach;
                };
                float bendU = 0, bendV = 0;
                const float reachU = std::abs(Dot(core, right)), reachV = std::abs(Dot(core, up));
                const Vector3 flat = right * place(u, reachU, bendU) + up * place(v, reachV, bendV);
                const Vector3 normal = (out + right * std::tan(bendU * kPi / 4) + up * std::tan(bendV * kPi / 4)).Normalized();
                return Vertex{flat + out * std::abs(Dot(core, out)) + normal * round, normal, {u, v}};
            });
        }
    builder.Fill(*this);
}

void SphereMesh::OnLoaded() {
    MeshBuilder builder;
    builder.AddGrid(segments, std::max(2, segments / 2), [&](float u, float v) {
        const Vector3 normal = OnBall(u, v);
        return Vertex{normal * radius, normal, {u, v}};
    });
    builder.Fill(*this);
}

void CylinderMesh::OnLoaded() {
    MeshBuilder builder;
    const float slope = (radius - topRadius) / std::max(height, 1e-4f);
    builder.AddGrid(segments, 1, [&](float u, float v) {
        const Vector3 out = OnBall(u, 0.5f);
        return Vertex{out * Lerp(radius, topRadius, v) + Vector3::Up() * (v - 0.5f) * height,
                      (out + Vector3::Up() * slope).Normalized(),
                      {u, v}};
    });
    for (float side : {-1.f, 1.f}) {
        const float reach = side < 0 ? radius : topRadius;
        if (reach <= 0) continue;
        const Vector3 normal = Vector3::Up() * side;
        const uint32_t middle = builder.Add({normal * height / 2, normal, {0.5f, 0.5f}});
        for (int i = 0; i <= segments; ++i) {
            const Vector3 out = OnBall(static_cast<float>(i) / static_cast<float>(segments), 0.5f);
            const uint32_t at = builder.Add({out * reach + normal * height / 2, normal, {out.x / 2 + 0.5f, out.z / 2 + 0.5f}});
            if (i > 0) side < 0 ? builder.AddTriangle(middle, at - 1, at) : builder.AddTriangle(middle, at, at - 1);
        }
    }
    builder.Fill(*this);
}

void PlaneMesh::OnLoaded() {
    MeshBuilder builder;
    const Vector2 repeats = metresPerPicture > 0 ? size / metresPerPicture : Vector2{1, 1};
    builder.AddGrid(1, 1, [&](float u, float v) {
        return Vertex{{(u - 0.5f) * size.x, 0, (v - 0.5f) * size.y}, Vector3::Up(), {u * repeats.x, v * repeats.y}};
    });
    builder.Fill(*this);
}

void AssembledMesh::OnLoaded() {
    MeshBuilder builder;
    for (const Piece& piece : pieces)
        for (int copy = 0; copy < piece.copies; ++copy) {
            const auto number = static_cast<float>(copy);
            const Matrix around = Matrix::Place({}, Quaternion::Euler(piece.turn * number), Vector3::One());
            const Matrix place =
                around * Matrix::Place(piece.position + piece.step * number, Quaternion::Euler(piece.rotation), piece.scale);
            const Matrix upright = place.Inverse().Transposed();  // for normals, also when the piece is stretched
            const Mesh& mesh = *piece.mesh;
            const auto first = static_cast<uint32_t>(builder.VertexCount());
            for (size_t i = 0; i < mesh.Positions().size(); ++i) {
                const Color own = mesh.Colors().empty() ? Color::White() : mesh.Colors()[i];
                const Vector4 uv = mesh.Uvs().empty() ? Vector4() : mesh.Uvs()[i];
                builder.Add({place.Point(mesh.Positions()[i]),
                             upright.Direction(mesh.Normals().at(i)).Normalized(),
                             {uv.x, uv.y},
                             own * piece.color});
            }
            for (size_t part = 0; part < mesh.Parts().size(); ++part) {
                builder.BeginPart(piece.part + static_cast<int>(part));
                const std::vector<uint32_t>& indices = mesh.Parts()[part].indices;
                for (size_t i = 0; i + 2 < indices.size(); i += 3)
                    builder.AddTriangle(first + indices[i], first + indices[i + 1], first + indices[i + 2]);
            }
        }
    builder.Fill(*this);
}
