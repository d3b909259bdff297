#include "models/turned.h"

void AddTurned(MeshBuilder& builder, const std::vector<Vector2>& line, int segments) {
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vector2 along = (line[i + 1] - line[i]).Normalized();
        auto meet = [&](Vector2 a, Vector2 b) {
            const Vector2 next = (b - a).Normalized();
            const Vector2 way = Dot(next, along) > 0.75f ? (next + along).Normalized() : along;
            return Vector2{way.y, -way.x};
        };
        const Vector2 normals[] = {i == 0 ? meet(line[i], line[i + 1]) : meet(line[i - 1], line[i]),
                                   i + 2 < line.size() ? meet(line[i + 1], line[i + 2]) : meet(line[i], line[i + 1])};
        builder.AddGrid(segments, 1, [&](float u, float v) {
            const float angle = u * 2 * kPi;
            const Vector3 out{0, std::cos(angle), std::sin(angle)};
            const Vector2 at = v < 0.5f ? line[i] : line[i + 1], normal = normals[v < 0.5f ? 0 : 1];
            return MeshBuilder::Vertex{
                Vector3{at.x, 0, 0} + out * at.y, Vector3{normal.x, 0, 0} + out * normal.y, {u, static_cast<float>(i) + v}};
        });
    }
}
