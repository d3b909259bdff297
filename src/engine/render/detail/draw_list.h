// What a camera or a light sees, in the order in which it is drawn; equal things go out together.
#pragma once

#include "engine/render/renderer.h"

class GpuMesh;

class DrawList {
public:
    struct Item {
        uint64_t key;          // sorts
        Renderer* renderer;
        Mesh* mesh;
        const Material* material;
        uint32_t part;
        float fade;            // between levels of detail: 1 for none
    };

    void Clear() { items.clear(); }
    void Add(Renderer& renderer, Vector3 eye, Vector3 forward, float fade = 1);
    void Sort();
    bool Empty() const { return items.empty(); }
    const std::vector<Item>& Items() const { return items; }

    // Draws a pass of each material; those with a queue within the limits.
    void Draw(std::string_view pass, int fromQueue = 0, int toQueue = INT_MAX, const Material* inPlaceOfAll = nullptr);

    // Counted since the frame began.
    struct Counts {
        int draws = 0, objects = 0, triangles = 0;
    };
    static Counts& Drawn();

private:
    std::vector<Item> items;
};
