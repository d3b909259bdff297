// The interface's part of the picture.
#include "engine/app/loop.h"
#include "engine/core/scratch.h"
#include "engine/render/clip.h"
#include "engine/render/screen.h"
#include "engine/ui/detail/canvas_drawing.h"

namespace {

void DrawInterface() {
    if (!Screen::IsDrawn()) return;
    RenderTarget& screen = Screen::Target();
    screen.Begin();
    Canvas::DrawAll({static_cast<float>(screen.Width()), static_cast<float>(screen.Height())});
}
const Loop::Part drawing(Phase::Picture, DrawInterface, 100);

}  // namespace

void Canvas::DrawAll(Vector2 screen) {
    Scratch<Canvas*> order;
    ListInOrder(order);
    for (Canvas* canvas : order) canvas->drawing->Draw(screen);
    ClearClip();
}

void CanvasDrawing::Draw(Vector2 screen) {
    if (Update()) {
        if (!gpuMesh) gpuMesh = UiBrush::MakeMesh();
        UiBrush::Fill(*gpuMesh, vertices, triangles);
    }
    UiBrush brush(screen);
    for (const UiBatch& batch : batches) {
        if (batch.inner) {
            batch.inner->drawing->Draw(screen);
            brush = UiBrush(screen);
        } else {
            brush.Draw(*gpuMesh, batch, clips);
        }
    }
}
