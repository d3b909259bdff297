#include "engine/ui/detail/batch.h"

#include "engine/render/clip.h"
#include "engine/render/material.h"

namespace {

const PropertyId kScreen = "_Screen", kMaskPlace = "_MaskPlace", kMaskEdge = "_MaskEdge", kMainTex = "_MainTex",
                 kLetters = "_Letters";

const ShaderProgram& UseMaterial(const Material* own) {
    static auto& usual = *new Ref<Material>(New<Material>("Interface"));
    const Material& material = own ? *own : *usual;
    const Shader::Pass& pass = material.GetShader()->Passes()[0];
    pass.state.Use();
    return material.Use(pass);
}

}  // namespace

std::unique_ptr<GpuMesh> UiBrush::MakeMesh() {
    const std::vector<GpuMesh::Field> fields = {{VertexPart::Position, 3, offsetof(UiVertex, position)},
                                                {VertexPart::Uv0, 2, offsetof(UiVertex, uv)},
                                                {VertexPart::Uv1, 4, offsetof(UiVertex, extra)},
                                                {VertexPart::Color, 4, offsetof(UiVertex, color), true},
                                                {VertexPart::Uv2, 4, offsetof(UiVertex, second), true}};
    return std::make_unique<GpuMesh>(fields, static_cast<int>(sizeof(UiVertex)));
}

void UiBrush::Fill(GpuMesh& mesh, const std::vector<UiVertex>& vertices, const std::vector<uint32_t>& triangles) {
    mesh.SetVertices(vertices.data(), vertices.size(), true);
    mesh.SetIndices(std::span<const uint32_t>(triangles), true);
}

void UiBrush::Draw(const GpuMesh& mesh, const UiBatch& batch, std::span<const UiClip> clips) {
    if (!program || std::exchange(material, batch.material) != batch.material) {
        material = batch.material;
        program = &UseMaterial(material);
        program->Set(kScreen, Vector4{2 / screen.x, 2 / screen.y, 0, 0});
        clip = -2;
    }
    if (std::exchange(clip, batch.clip) != batch.clip) {
        if (batch.clip < 0) {
            ClearClip();
            program->Set(kMaskEdge, Vector4{});
        } else {
            const UiClip& now = clips[static_cast<size_t>(batch.clip)];
            SetClip(now.area);
            const Vector2 middle = now.inner.Center();
            program->Set(kMaskPlace, Vector4{middle.x, middle.y, now.inner.width / 2, now.inner.height / 2});
            program->Set(kMaskEdge, Vector4{now.radius, now.softness, 1, 0});
        }
    }
    if (batch.texture) program->Set(kMainTex, *batch.texture);
    if (batch.glyphs) program->Set(kLetters, *batch.glyphs);
    mesh.Draw(batch.first, batch.count);
}
