#include "graphics/warmup/scene_upload.h"

#include "engine/objects/scene.h"
#include "engine/render/mesh.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "foundation/graphics/warmup_basics.h"
#include "foundation/scenes/load_policy.h"

namespace {

void Upload(const Material& material, bool castsShadows) {
    for (const Shader::Pass& pass : material.GetShader()->Passes())
        if (pass.name == "Main" || (pass.name == "Shadow" && castsShadows))
            material.GetShader()->Program(pass, material.KeywordBits());
    for (const PropertyValues::Value& value : material.Values().All())
        if (value.texture) value.texture->Handle();
}

void Upload(const Renderer& renderer) {
    Mesh* mesh = dynamic_cast<const MeshRenderer*>(&renderer) ? renderer.DrawnMesh() : nullptr;
    if (mesh && mesh->VertexCount() > 0) mesh->Gpu();
    const bool castsShadows = renderer.shadowCasting != ShadowCasting::Off && Quality::Current().shadowDistance > 0;
    for (const Ref<Material>& material : renderer.SharedMaterials())
        if (material && material->GetShader()) Upload(*material, castsShadows && !material->IsSeeThrough());
}

}  // namespace

Routine UploadScene() {
    // Where a frame of the loading screen is slow, the work takes as long: so it never more than doubles by waiting.
    WarmupWatch slice;
    double sliceMs = LoadPolicy::LoadUploadSliceMs;
    for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>(true)) {
        if (renderer) Upload(*renderer);
        if (slice.Elapsed() < sliceMs) continue;
        const WarmupWatch frame;
        co_await NextFrame();
        sliceMs = std::max<double>(LoadPolicy::LoadUploadSliceMs, frame.Elapsed());
        slice = {};
    }
}
