#pragma once

#include "engine/objects/scene_object.h"
#include "engine/render/cube_texture.h"

class Renderer;

// What the things in a box around it mirror, and take their ambient light from. Where boxes overlap the smallest one holds.
// Outside of all, the environment's own reflection does. The plainest quality level does without.
class ReflectionProbe : public Component {
public:
    Ref<CubeTexture> texture;
    float intensity = 1;
    Vector3 size;  // m, along the world's axes; zero: everywhere

    Vector4 DecodeValues() const { return texture ? texture->DecodeValues() : Vector4(); }

    struct Source {
        CubeTexture* cube = nullptr;  // none: shaders make one up from the colours of sky and ground
        float intensity = 0;
        bool operator==(const Source&) const = default;
    };
    struct Reflection {
        Source first, second;
        float secondShare = 0;
        bool operator==(const Reflection&) const = default;
    };
    static Reflection For(const Renderer& renderer);
    static const std::vector<ReflectionProbe*>& All();  // that are active
    static void FinishCubes();                          // before a picture

    void OnEnable();
    void OnDisable();
    ~ReflectionProbe() override { OnDisable(); }
};
