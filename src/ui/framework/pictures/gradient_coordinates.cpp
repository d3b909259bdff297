/*
 * Writes each vertex's relative position into its colour or extra coordinates, one effect
 * measuring by the mesh's own box, the other by the height of the layout rectangle.
 */
#include "ui/framework/pictures/gradient_coordinates.h"

DESCRIBE(UIGradientRectUV) {}
DESCRIBE(UIRectGradientCoords) {}

void UIGradientRectUV::OnEnable() {
    if (Ref<Graphic> graphic = Get<Graphic>()) graphic->SetDirty();
}

void UIGradientRectUV::ChangeMesh(UiMesh& mesh) {
    if (mesh.vertices.empty()) return;
    Bounds box{mesh.vertices[0].position};
    for (const UiVertex& vertex : mesh.vertices) box.Include(vertex.position);
    // The lower limit keeps a flat mesh from dividing by zero.
    const Vector3 size = Max(box.Size(), Vector3::One() * 0.00001f);
    for (UiVertex& vertex : mesh.vertices) {
        const Vector3 at = vertex.position - box.Low();
        // In a box from x 10 to 30, a vertex at 15 gets red 0.25.
        vertex.color = ToBytes({at.x / size.x, at.y / size.y, 0, 1});
    }
}

void UIRectGradientCoords::ChangeMesh(UiMesh& mesh) {
    const Rect rect = Place().GetRect();
    if (rect.height <= 0) return;
    for (UiVertex& vertex : mesh.vertices)
        vertex.second = ToBytes({Clamp01((vertex.position.y - rect.y) / rect.height), 0, 0, 0});
}
