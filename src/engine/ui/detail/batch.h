// The triangles of the interface on their way to the picture.
#pragma once

#include "engine/render/gpu_mesh.h"
#include "engine/ui/mesh.h"

class Canvas;
class Material;
class ShaderProgram;
class Texture;

// The part of the screen that masks leave, in pixels.
struct UiClip {
    Rect area;                        // of all masks
    Rect inner;                       // of the innermost one, whose corners may be round
    float radius = 0, softness = 0;
    bool operator==(const UiClip&) const = default;
};

// Triangles that are drawn with one call; or an inner canvas that stands between them.
struct UiBatch {
    int first = 0, count = 0;
    int clip = -1;
    Texture* texture = nullptr;
    Texture* glyphs = nullptr;
    Material* material = nullptr;     // none: the interface's own
    Canvas* inner = nullptr;
};

// Draws batches one after the other into the target that is in use, and sets only what has changed between them.
class UiBrush {
public:
    explicit UiBrush(Vector2 screen) : screen(screen) {}
    void Draw(const GpuMesh& mesh, const UiBatch& batch, std::span<const UiClip> clips);

    static std::unique_ptr<GpuMesh> MakeMesh();
    static void Fill(GpuMesh& mesh, const std::vector<UiVertex>& vertices, const std::vector<uint32_t>& triangles);

private:
    Vector2 screen;
    const ShaderProgram* program = nullptr;
    const Material* material = nullptr;
    int clip = -2;
};
