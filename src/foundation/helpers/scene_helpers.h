#pragma once

#include "engine/assets/content.h"
#include "engine/render/camera.h"

// Which layers a camera sees. A layer is meant by its number, or by its name; one that does not exist is the last, 31.
class LayerHelper {
public:
    struct Layer {
        Layer(int number) : bit(1u << (number & 31)) {}
        Layer(std::string_view name) : bit(LayerMask({name})) {
            if (!bit) bit = 1u << 31;
        }
        Layer(const char* name) : Layer(std::string_view(name)) {}
        uint32_t bit;
    };

    static void LayerCullingShow(Camera& camera, Layer layer) { camera.cullingMask |= layer.bit; }
    static void LayerCullingHide(Camera& camera, Layer layer) { camera.cullingMask &= ~layer.bit; }
    static void LayerCullingToggle(Camera& camera, Layer layer) { camera.cullingMask ^= layer.bit; }
    static void LayerCullingToggle(Camera& camera, Layer layer, bool isOn) {
        isOn ? LayerCullingShow(camera, layer) : LayerCullingHide(camera, layer);
    }
    static bool LayerCullingIncludes(const Camera& camera, Layer layer) { return camera.cullingMask & layer.bit; }
    static void LayerCullingHideAllExcept(Camera& camera, Layer layer) { camera.cullingMask = layer.bit; }
    static void LayerCullingShowAllExcept(Camera& camera, Layer layer) { camera.cullingMask = ~layer.bit; }
    static void LayerCullingShowAll(Camera& camera) { camera.cullingMask = ~0u; }
};

class EditorOnlyHelper {
public:
    // Whether the object or one above it is there only for those who build scenes.
    static bool IsEditorOnly(const SceneObject& object) {
        for (const Transform* at = object.transform; at; at = at->Parent())
            if (at->object->tag == "EditorOnly") return true;
        return false;
    }
};

inline void SetLayerRecursively(SceneObject& root, int layer) {
    root.layer = layer;
    for (Transform* child : root.transform->Children()) SetLayerRecursively(*child->object, layer);
}
