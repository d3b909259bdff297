// What a camera or a light sees, in the order in which it is drawn; equal things go out together.
#pragma once

#include "engine/render/renderer.h"

class GpuMesh;

class DrawList {
public:
    static constexpr int kLastOpaque = 2500;  // of the queues; the sky follows, and then the others from far to near

    struct Item {
        uint64_t key;  // sorts
        Renderer* renderer;
        Mesh* mesh;
        const Material* material;
        uint32_t part;
        float fade;     // between levels of detail: 1 for none
        bool shaded;    // receives shadows
        bool mirrored;  // by a negative scale: its triangles turn the other way round
    };

    void Clear() { items.clear(), readsDepth = false; }
    void Add(Renderer& renderer, Vector3 eye, Vector3 forward, float fade);
    void Sort();
    bool usesReflectionProbes = false;
    bool hasDepthTexture = true;                    // false: what reads it is left out
    bool ReadsDepth() const { return readsDepth; }  // any of their shaders does
    const std::vector<Item>& Items() const { return items; }

    // Draws a pass of each material; those with a queue within the limits, on these layers.
    void Draw(std::string_view pass, int fromQueue = 0, int toQueue = INT_MAX, const Material* inPlaceOfAll = nullptr,
              uint32_t layers = ~0u) const;

private:
    std::vector<Item> items;
    bool readsDepth = false;
};
