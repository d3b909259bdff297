#include "foundation/helpers/snapshot_helper.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/ui/sprite.h"
#include "engine/ui/world_text.h"

namespace {
int samples = 0;  // 0: not asked yet
}

int SnapshotHelper::MSAACount() { return samples ? samples : samples = RenderTarget::SupportedSamples(8); }
void SnapshotHelper::SetMSAACount(int count) { samples = count; }

void SnapshotHelper::RenderToTexture(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                     const Ref<RenderTarget>& into) {
    const int alone = LayerNamed("SnapshotLayer");
    List<Ref<Renderer>> renderers = object.GetAllInChildren<Renderer>();
    // Letters, as on a number plate, belong to the thing; smoke and marks do not.
    std::erase_if(renderers, [](const Ref<Renderer>& part) { return !part.As<MeshRenderer>() && !part.As<WorldText>(); });
    List<int> layers;
    for (const Ref<Renderer>& renderer : renderers) layers.push_back(renderer->object->layer);
    SetLayers(renderers, alone, LayerNamed("UI"), LayerNamed("BrakeLight"));

    camera.transform->SetPose(position, rotation);
    camera.target = into;
    camera.cullingMask = 1u << alone;
    camera.Render();
    SetLayers(renderers, layers);
}

Ref<Texture> SnapshotHelper::TakeSnapshot(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                          const Ref<RenderTarget>& target) {
    Ref<Texture> texture = New<Texture>(target->Width(), target->Height());
    TakeSnapshot(object, camera, position, rotation, target, *texture);
    return texture;
}

void SnapshotHelper::TakeSnapshot(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                  const Ref<RenderTarget>& target, Texture& into) {
    RenderToTexture(object, camera, position, rotation, target);
    RenderTextureToTexture2D(*target, into);
}

Ref<Sprite> SnapshotHelper::TakeSnapshot(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                         const Ref<RenderTarget>& target, Ref<Sprite> sprite) {
    if (!sprite) return New<Sprite>(TakeSnapshot(object, camera, position, rotation, target));
    TakeSnapshot(object, camera, position, rotation, target, *sprite->texture);
    return sprite;
}

void SnapshotHelper::RenderTextureToTexture2D(RenderTarget& from, Texture& to) {
    from.Resolve();
    to.Write(from.Read());
}

void SnapshotHelper::SaveTextureToFile(const Texture& texture, const std::string& path) {
    const std::vector<uint8_t> png = texture.Read().ToPng();
    Files::Write(path, {reinterpret_cast<const char*>(png.data()), png.size()});
}

Ref<Texture> SnapshotHelper::LoadTextureFromFile(const std::string& path) {
    std::optional<Image> image = Image::Load(path);
    return image ? New<Texture>(std::move(*image)) : nullptr;
}

Ref<Sprite> SnapshotHelper::LoadSpriteFromFile(const std::string& path) {
    const Ref<Texture> texture = LoadTextureFromFile(path);
    return texture ? New<Sprite>(texture) : nullptr;
}

void SnapshotHelper::SetLayers(const List<Ref<Renderer>>& renderers, int layer, int spared, int alsoSpared) {
    for (const Ref<Renderer>& renderer : renderers)
        if (int& own = renderer->object->layer; own != spared && own != alsoSpared) own = layer;
}

void SnapshotHelper::SetLayers(const List<Ref<Renderer>>& renderers, const List<int>& layers) {
    for (size_t i = 0; i < renderers.size(); ++i) renderers[i]->object->layer = layers[i];
}
