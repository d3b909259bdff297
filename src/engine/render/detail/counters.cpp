// What the last picture needed, and what lies in the graphics memory.
#include "engine/app/loop.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/gl.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/shader.h"

namespace {

// A running number, and how far it went in the last frame that was drawn.
struct OfLastPicture {
    const int64_t& total;
    int64_t before = 0, last = 0;
    void Take() { last = total - std::exchange(before, total); }
};
OfLastPicture draws{DrawCounts::draws}, triangles{DrawCounts::triangles}, depthCopies{DrawCounts::depthCopies}, programs{ShaderProgram::uses};

const Loop::Part part(Phase::EndOfFrame, [] {
    if (DrawCounts::draws == draws.before) return;
    for (OfLastPicture* each : {&draws, &triangles, &depthCopies, &programs}) each->Take();
});

int64_t TargetBytes() {
    int64_t bytes = 0;
    for (const Texture* texture : LoadedTextures())
        if (texture->IsInGraphicsMemory() && dynamic_cast<const RenderTarget*>(texture)) bytes += texture->Bytes();
    return bytes;
}

const Counter drawCalls("Draw Calls Count", [] { return draws.last; });
const Counter vertices("Vertices Count", [] { return triangles.last * 3; });
const Counter programChanges("SetPass Calls Count", [] { return programs.last; });
const Counter copies("CopyDepth", [] { return depthCopies.last; });
const Counter textures("Texture Count", [] { return GraphicsMemory::textures; });
const Counter textureMemory("Texture Memory", [] { return GraphicsMemory::textureBytes; });
const Counter targetMemory("Render Textures Bytes", TargetBytes);
const Counter meshes("Mesh Count", [] { return GraphicsMemory::meshes; });
const Counter meshMemory("Mesh Memory", [] { return GraphicsMemory::meshBytes; });
const Counter allMemory("Gfx Used Memory", [] { return GraphicsMemory::textureBytes + GraphicsMemory::meshBytes; });

}  // namespace
