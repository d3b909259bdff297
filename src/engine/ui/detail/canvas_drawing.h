// What a canvas has put together for the picture, and what pointers can hit in it.
#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/detail/batch.h"
#include "engine/ui/graphic.h"

class CanvasDrawing {
public:
    // Gathers anew what stands below a topmost canvas, for it and for those within it. Inner canvases with an order of their
    // own are added to `ordered`.
    static void Gather(Canvas& root, std::vector<Canvas*>& ordered);
    // Puts the batches together when something has changed, and tells whether it had to.
    bool Update();
    // Into the target that is in use, with the canvases within it.
    void Draw(Vector2 screen);
    void CollectHits(const Canvas& canvas, Vector2 pixels, std::vector<Canvas::Hit>& hits);

    std::vector<UiVertex> vertices;       // in pixels of the screen
    std::vector<uint32_t> triangles;
    std::vector<UiBatch> batches;
    std::vector<UiClip> clips;

private:
    struct Item {                         // from the lowest to the topmost
        Ref<Graphic> graphic;
        Canvas* inner = nullptr;          // in place of a graphic
        float alpha = 1;                  // of the groups above it
        bool passed = false;              // by pointers
        int mask = -1;
        bool operator==(const Item&) const = default;
    };
    struct Drawn {                        // how an item looked when it was drawn last
        bool shown = false;
        uint32_t place = 0;
        Color tint;
        bool operator==(const Drawn&) const = default;
    };
    struct MaskItem {
        Ref<Mask> mask;
        int outer;                        // the mask around it; -1 for none
        bool operator==(const MaskItem&) const = default;
    };
    struct Above {                        // what holds for everything at a place in the hierarchy
        Canvas* canvas;
        Mask* mask = nullptr;
        float alpha = 1;
        bool passed = false;
    };
    static void Walk(RectTransform& at, Above above, std::vector<Canvas*>& ordered);
    void Begin();
    void End();
    int IndexOf(Mask* mask);
    bool UpdateClips();
    static Drawn LookOf(const Item& item);
    void AppendMesh(Graphic& graphic, Color tint, int clip);

    std::vector<Item> items, previousItems;
    std::vector<Drawn> drawn;
    std::vector<MaskItem> masks, previousMasks;
    bool mustBuild = true;
    int lettersAge = 0;
    std::unique_ptr<GpuMesh> gpuMesh;
};
