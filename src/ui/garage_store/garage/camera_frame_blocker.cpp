#include "ui/garage_store/garage/camera_frame_blocker.h"

#include "engine/platform/window.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/views/view.h"

DESCRIBE_ENUM(CameraFrameBlocker::Edge, Left, Right, Bottom, Top);
DESCRIBE(CameraFrameBlocker) { FIELD(edge); }

namespace {

[[clang::no_destroy]] List<Ref<CameraFrameBlocker>> activeBlockers;

}  // namespace

void CameraFrameBlocker::OnEnable() { activeBlockers.push_back(this); }
void CameraFrameBlocker::OnDisable() { activeBlockers.Remove(this); }

std::optional<Rect> CameraFrameBlocker::TryGetFreeArea(bool shownPose) {
    Vector2 low, high{static_cast<float>(Window::Width()), static_cast<float>(Window::Height())};
    bool measured = false;
    for (const Ref<CameraFrameBlocker>& blocker : activeBlockers) {
        if (!blocker->IsShown()) continue;
        const std::optional<Bounds> covered = shownPose ? blocker->MeasureShown(blocker->transform) : blocker->TryGetScreenRect();
        if (!covered) continue;
        measured = true;
        switch (blocker->edge) {
            case Edge::Left: low.x = std::max(low.x, covered->High().x); break;
            case Edge::Right: high.x = std::min(high.x, covered->Low().x); break;
            case Edge::Bottom: low.y = std::max(low.y, covered->High().y); break;
            case Edge::Top: high.y = std::min(high.y, covered->Low().y); break;
        }
    }
    if (!measured) return std::nullopt;
    return Rect{low.x, low.y, std::max(high.x - low.x, 0.f), std::max(high.y - low.y, 0.f)};
}

bool CameraFrameBlocker::IsShown() const {
    for (const Transform* at = transform; at; at = at->Parent())
        if (const Ref<Canvas> canvas = at->Get<Canvas>(); canvas && !canvas->IsEnabled()) return false;
    return true;
}

// With every view from there upwards that is on its way in put where it will stop.
std::optional<Bounds> CameraFrameBlocker::MeasureShown(const Transform* from) const {
    const Ref<View> view = from ? from->GetInParents<View>(true) : nullptr;
    if (!view) return TryGetScreenRect();
    std::optional<Bounds> covered;
    const auto measure = [&] { covered = MeasureShown(view->transform->Parent()); };
    if (view->GetVisibility() == Visibility::Showing) view->WhileAtRest(measure);
    else measure();
    return covered;
}

std::optional<Bounds> CameraFrameBlocker::TryGetScreenRect() const {
    std::optional<Bounds> covered;
    for (const Ref<Graphic>& graphic : GetAllInChildren<Graphic>()) {
        if (!graphic->IsEnabled()) continue;
        for (Vector3 corner : graphic->Place().WorldCorners()) {
            if (covered) covered->Include(corner);
            else covered = Bounds{corner, {}};
        }
    }
    return covered;
}
