#include "engine/render/debug_lines.h"

#include "engine/app/loop.h"
#include "engine/render/detail/debug_drawing.h"
#include "engine/render/gpu_mesh.h"
#include "engine/render/shader.h"
#include "engine/time/clock.h"

bool DebugLines::shown = true;

namespace {

struct Line {
    Vector3 from, to;
    Color color;
    double until;
};
auto& Lines() {
    static auto& lines = *new std::vector<Line>;
    return lines;
}

const Loop::Part newFrame(
    Phase::Input, [] { std::erase_if(Lines(), [](const Line& line) { return line.until < Time::UnscaledNow(); }); }, -1000);

}  // namespace

void DebugLines::Line(Vector3 from, Vector3 to, Color color, float seconds) {
    Lines().push_back({from, to, color, seconds > 0 ? Time::UnscaledNow() + seconds : 0});
}

void DebugLines::Box(const Bounds& box, Color color, float seconds, const Matrix& place) {
    auto corner = [&](int i) {
        return place.Point(box.center + box.extents * Vector3{i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f});
    };
    for (int i = 0; i < 8; ++i)
        for (int axis : {1, 2, 4})
            if (!(i & axis)) Line(corner(i), corner(i | axis), color, seconds);
}

void DebugLines::Ball(Vector3 center, float radius, Color color, float seconds) {
    constexpr int kSteps = 24;
    for (int axis = 0; axis < 3; ++axis)
        for (int i = 0; i < kSteps; ++i) {
            auto at = [&](int step) {
                Vector3 out;
                const float angle = static_cast<float>(step) * 2 * kPi / kSteps;
                out[(axis + 1) % 3] = std::cos(angle), out[(axis + 2) % 3] = std::sin(angle);
                return center + out * radius;
            };
            Line(at(i), at(i + 1), color, seconds);
        }
}

void DrawDebugLines() {
    if (!DebugLines::shown || Lines().empty()) return;
    struct Vertex {
        Vector3 place;
        Color color;
    };
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    for (const ::Line& line : Lines()) {
        vertices.push_back({line.from, line.color}), vertices.push_back({line.to, line.color});
        indices.push_back(static_cast<uint32_t>(indices.size())), indices.push_back(static_cast<uint32_t>(indices.size()));
    }
    static auto& mesh = *new GpuMesh({{VertexPart::Position, 3, 0}, {VertexPart::Color, 4, 12}}, sizeof(Vertex));
    mesh.SetVertices(vertices.data(), vertices.size(), true);
    mesh.SetIndices(indices, true);
    static const auto& shader = *new Ref<Shader>(Shader::Needed("Lines"));
    shader->Program().Use();
    shader->Passes().front().state.Use();
    mesh.Draw(0, static_cast<int>(indices.size()), 1, Topology::Lines);
}
