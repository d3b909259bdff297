#pragma once

#include "engine/ui/rect_transform.h"

class CanvasDrawing;

// Draws the graphics below it, and keeps the result until one of them changes.
//
// The topmost canvas fills the screen: its units are such that a screen of the reference size has as many of them as
// pixels. A canvas within another one is drawn anew on its own, and may stand above or below the rest by its own order.
// World units of everything on the screen are pixels, from its lower left corner.
class Canvas final : public ScreenComponent {
public:
    Canvas();
    ~Canvas() override;

    Vector2 referenceSize{896, 414};   // of the topmost one; 0: units are pixels
    float match = 0.2f;                // which side decides when the screen has another shape: 0 the width, 1 the height
    bool overrideSorting = false;      // an inner one: takes part in the order below instead of standing where it is
    int sortingOrder = 0;              // higher ones lie on top

    bool IsRoot() const { return RootCanvas() == this; }
    Canvas* RootCanvas() const;
    Vector2 Size() const { return Place().Size(); }

    // Something below has come, gone, or moved in the hierarchy, or is now seen differently as a whole.
    static void TreeChanged(RectTransform& at);

    struct Hit {
        Ref<SceneObject> object;       // of the graphic that was hit
        Canvas* canvas;
    };
    // Everything at a point of the screen, the topmost first. Only canvases with a Raycaster are hit.
    static std::vector<Hit> HitsAt(Vector2 pixels);

    // All that are shown, in the order in which they are drawn. An inner one without an order of its own is part of its parent.
    static void ListInOrder(std::vector<Canvas*>& order);  // the lowest first
    static void UpdateAll();           // the frame does it: sizes, before the layout
    static void DrawAll(Vector2 screen);  // the same for the picture: into the target that is in use, of this size

    void OnEnable();
    void OnDisable();

private:
    friend class CanvasDrawing;
    friend class RectTransform;
    void FitParent();                  // the topmost one: the screen

    std::unique_ptr<CanvasDrawing> drawing;
    bool sortsItself = false;          // overrideSorting as it was when the order was made
    // Of a topmost one.
    struct OwnPlace {
        Vector2 pivot, position, size;
        Vector3 scale;
    };
    std::optional<OwnPlace> ownPlace;  // which it takes again when it is moved into another one
    bool treeChanged = true;           // what it draws has to be gathered anew
    std::vector<Canvas*> ordered;      // the inner ones with an order of their own
};

// Lets pointers hit the graphics of its canvas.
class Raycaster final : public Component {};
