// What the last picture needed, and what lies in the graphics memory.
#include "engine/app/loop.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/gl.h"

namespace {

int64_t draws = 0, triangles = 0;  // of the last frame that was drawn

const Loop::Part part(Phase::EndOfFrame, [] {
    static int64_t drawsBefore = 0, trianglesBefore = 0;
    if (DrawCounts::draws == drawsBefore) return;
    draws = DrawCounts::draws - std::exchange(drawsBefore, DrawCounts::draws);
    triangles = DrawCounts::triangles - std::exchange(trianglesBefore, DrawCounts::triangles);
});

const Counter drawCalls("Draw Calls Count", [] { return draws; });
const Counter vertices("Vertices Count", [] { return triangles * 3; });
const Counter textures("Texture Count", [] { return GraphicsMemory::textures; });
const Counter textureMemory("Texture Memory", [] { return GraphicsMemory::textureBytes; });
const Counter meshes("Mesh Count", [] { return GraphicsMemory::meshes; });
const Counter meshMemory("Mesh Memory", [] { return GraphicsMemory::meshBytes; });

}  // namespace
