#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/math/vector.h"

class Camera;
class Renderer;
class RenderTarget;
class SceneObject;
class Sprite;
class Texture;

// Pictures of one object alone, and pictures in files.
class SnapshotHelper {
public:
    // How many samples a target for pictures has: 8, where the device can.
    static int MSAACount();
    static void SetMSAACount(int samples);

    // Lights and texts on the object stay out of the picture. The camera keeps its new place and target.
    static void RenderToTexture(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                const Ref<RenderTarget>& into);
    static Ref<Texture> TakeSnapshot(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                     const Ref<RenderTarget>& target);
    static void TakeSnapshot(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                             const Ref<RenderTarget>& target, Texture& into);
    // Into the sprite's own texture; an empty one gives a new sprite.
    static Ref<Sprite> TakeSnapshot(SceneObject& object, Camera& camera, Vector3 position, Quaternion rotation,
                                    const Ref<RenderTarget>& target, Ref<Sprite> sprite);
    static void RenderTextureToTexture2D(RenderTarget& from, Texture& to);

    static void SaveTextureToFile(const Texture& texture, const std::string& path);  // PNG; throws FileError
    static Ref<Texture> LoadTextureFromFile(const std::string& path);                // empty when there is none
    static Ref<Sprite> LoadSpriteFromFile(const std::string& path);

    static void SetLayers(const List<Ref<Renderer>>& renderers, int layer, int spared, int alsoSpared);
    static void SetLayers(const List<Ref<Renderer>>& renderers, const List<int>& layers);  // each its own
};
