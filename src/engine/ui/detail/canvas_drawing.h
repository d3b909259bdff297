// What a canvas has put together for the picture, and what pointers can hit in it.
#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

class GpuMesh;

class CanvasDrawing {
public:
    CanvasDrawing();
    ~CanvasDrawing();

    // The part of the screen that masks leave, in pixels.
    struct Clip {
        Rect area;                        // of all masks
        Rect inner;                       // of the innermost one, whose corners may be round
        float radius = 0, softness = 0;
        bool operator==(const Clip&) const = default;
    };
    // Triangles that are drawn with one call; or an inner canvas that stands between them.
    struct Batch {
        int first = 0, count = 0;
        int clip = -1;
        Texture* texture = nullptr;
        Texture* glyphs = nullptr;
        Material* material = nullptr;
        Canvas* inner = nullptr;
    };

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
    std::vector<Batch> batches;
    std::vector<Clip> clips;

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
