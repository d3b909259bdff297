// The interface's part of the picture.
#include "engine/app/loop.h"
#include "engine/render/clip.h"
#include "engine/render/gpu_mesh.h"
#include "engine/render/material.h"
#include "engine/render/screen.h"
#include "engine/ui/detail/canvas_drawing.h"

namespace {

std::vector<GpuMesh::Field> VertexFields() {
    return {{VertexPart::Position, 3, offsetof(UiVertex, position)},
            {VertexPart::Uv0, 2, offsetof(UiVertex, uv)},
            {VertexPart::Uv1, 4, offsetof(UiVertex, extra)},
            {VertexPart::Color, 4, offsetof(UiVertex, color), true},
            {VertexPart::Uv2, 4, offsetof(UiVertex, second), true}};
}

const PropertyId kScreen = "_Screen", kMaskPlace = "_MaskPlace", kMaskEdge = "_MaskEdge", kMainTex = "_MainTex", kLetters = "_Letters";

const ShaderProgram& UseMaterial(const Material* own) {
    static auto& usual = *new Ref<Material>(New<Material>("Interface"));
    const Material& material = own ? *own : *usual;
    const Shader::Pass& pass = material.GetShader()->Passes()[0];
    pass.state.Use();
    return material.Use(pass);
}

void DrawInterface() {
    if (!Screen::IsDrawn()) return;
    RenderTarget& screen = Screen::Target();
    screen.Begin();
    Canvas::DrawAll({static_cast<float>(screen.Width()), static_cast<float>(screen.Height())});
}
const Loop::Part part(Phase::Picture, DrawInterface, 100);

}  // namespace

CanvasDrawing::CanvasDrawing() = default;
CanvasDrawing::~CanvasDrawing() = default;

void Canvas::DrawAll(Vector2 screen) {
    for (Canvas* canvas : InOrder()) canvas->drawing->Draw(screen);
    ClearClip();
}

void CanvasDrawing::Draw(Vector2 screen) {
    if (Update()) {
        if (!gpuMesh) gpuMesh = std::make_unique<GpuMesh>(VertexFields(), static_cast<int>(sizeof(UiVertex)));
        gpuMesh->SetVertices(vertices.data(), vertices.size(), true);
        gpuMesh->SetIndices(std::span<const uint32_t>(triangles), true);
    }
    const ShaderProgram* program = nullptr;
    const Batch* before = nullptr;
    for (const Batch& batch : batches) {
        if (batch.inner) {
            batch.inner->drawing->Draw(screen);
            program = nullptr, before = nullptr;
            continue;
        }
        if (!program || batch.material != before->material) {
            program = &UseMaterial(batch.material);
            program->Set(kScreen, Vector4{2 / screen.x, 2 / screen.y, 0, 0});
            before = nullptr;
        }
        if (!before || before->clip != batch.clip) {
            if (batch.clip < 0) {
                ClearClip();
                program->Set(kMaskEdge, Vector4{});
            } else {
                const Clip& clip = clips[static_cast<size_t>(batch.clip)];
                SetClip(clip.area);
                const Vector2 middle = clip.inner.Center();
                program->Set(kMaskPlace, Vector4{middle.x, middle.y, clip.inner.width / 2, clip.inner.height / 2});
                program->Set(kMaskEdge, Vector4{clip.radius, clip.softness, 1, 0});
            }
        }
        if (batch.texture) program->Set(kMainTex, *batch.texture);
        if (batch.glyphs) program->Set(kLetters, *batch.glyphs);
        gpuMesh->Draw(batch.first, batch.count);
        before = &batch;
    }
}
