#include "ui/race/hud/segmented_arc.h"

DESCRIBE(SegmentedArc) {
    FIELD(fromAngle);
    FIELD(toAngle);
    FIELD(segments);
    FIELD(segmentSize);
    FIELD(unlitColor);
    FIELD(warningFrom);
    FIELD(warningColor);
}

void SegmentedArc::BuildMesh(UiMesh& mesh) {
    const Rect rect = GetRect();
    const Vector2 half = segmentSize / 2;
    const float radius = std::min(rect.width, rect.height) / 2 - half.y;
    const Rect bar{-half.x - 1, -half.y - 1, segmentSize.x + 2, segmentSize.y + 2};  // with room for its soft edge
    for (int i = 0; i < segments; ++i) {
        const float part = (static_cast<float>(i) + 0.5f) / static_cast<float>(segments);
        const bool warns = part > warningFrom;
        const Color color = i < lit ? (warns ? warningColor : GetColor()) : (warns ? warningColor.WithAlpha(0.35f) : unlitColor);
        const Quaternion turn = Quaternion::Euler(0, 0, -Lerp(fromAngle, toAngle, part));
        for (UiVertex& corner : mesh.AddQuad(bar, bar, color)) {
            corner.position = turn * (corner.position + Vector3::Up() * radius) + Vector3{rect.Center().x, rect.Center().y, 0};
            corner.extra = {half.x, half.y, 1, UiDrawing::kShape};
        }
    }
}
