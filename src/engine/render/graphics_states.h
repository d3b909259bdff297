// A driver builds much of a shader only when it first draws with it, and again for each layout of vertices and kind of target.
// A list of those can be recorded, and drawn with ahead of time. Its file has a line for each state:
//
//     api OpenGL
//     level Android - High
//     Lit | Main | _EMISSION | Color:4 Uv0:4 / Position:3 Normal:3 | Rgba16F Depth | 4
//
// Shader, pass, keywords; the parts of a vertex by their streams ("b" after the number: bytes); formats of the target; samples.
// A line may end after its keywords.
#pragma once

#include "engine/render/gpu_mesh.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"

struct GraphicsState {
    VertexLayout vertex;
    std::vector<PixelFormat> attachments;
    int samples = 1;
    bool operator==(const GraphicsState&) const = default;
};

struct ShaderVariant {
    std::string shaderName, passName;
    std::vector<std::string> keywords;
    std::vector<GraphicsState> states;

    Ref<Shader> GetShader() const;  // empty when the content no longer has it, or that pass
    int PassIndex() const { return GetShader()->PassIndex(passName); }
};

// Draws nothing that is seen: three corners in one place, into targets of a few pixels. Meshes and targets end with it.
class StateRehearsal {
public:
    static constexpr int kTargetSize = 4;  // pixels

    const GpuMesh* MeshFor(const VertexLayout& layout);  // null for one that no mesh can have
    RenderTarget& TargetFor(const GraphicsState& state);
    bool Draw(const Material& material, int pass, const GraphicsState& state);  // false without a mesh or an attachment

private:
    std::vector<std::pair<VertexLayout, std::unique_ptr<GpuMesh>>> meshes;
    std::vector<Ref<RenderTarget>> targets;
};

class GraphicsStateCollection {
public:
    static constexpr const char* kApi = "OpenGL";  // that this engine draws with

    std::string graphicsApi = kApi, qualityLevelName;
    std::vector<ShaderVariant> variants;

    static std::optional<GraphicsStateCollection> FromText(std::string_view text);  // none when it is damaged
    static std::optional<GraphicsStateCollection> Load(const std::string& path);
    std::string ToText() const;
    int StateCount() const;

    // Everything that is drawn between the two.
    static void BeginRecording();
    static GraphicsStateCollection EndRecording();
    static const GraphicsStateCollection* Recording();  // what it has so far; null while nothing is recorded
    static void Record(const VertexLayout& layout);  // of the draw that follows

    // Draws with so many more states; in a list without any, compiles so many variants. What cannot be drawn is not completed.
    void WarmUp(int count);
    int CompletedCount() const { return completed; }
    bool IsWarmedUp() const { return StateCount() > 0 && completed == StateCount(); }

private:
    size_t nextVariant = 0, nextState = 0;
    int completed = 0;
    StateRehearsal rehearsal;
};
