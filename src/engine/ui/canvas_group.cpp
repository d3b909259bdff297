#include "engine/ui/canvas_group.h"

#include "engine/ui/canvas.h"

DESCRIBE(CanvasGroup) {
    Property("alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha);
    Property("interactable", &CanvasGroup::IsInteractable, &CanvasGroup::SetInteractable);
    Property("blocksRaycasts", &CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts);
    Property("ignoreParentGroups", &CanvasGroup::IgnoresParentGroups, &CanvasGroup::SetIgnoreParentGroups);
}

namespace {
// Calls use(group) upwards until it answers false, or a group ignores those above it.
template <class Use>
void ForGroupsAbove(const RectTransform& from, Use use) {
    for (const RectTransform* at = &from; at; at = at->ParentRect()) {
        const CanvasGroup* group = at->GetParts().group;
        if (!group || !group->IsEnabled()) continue;
        if (!use(*group) || group->IgnoresParentGroups()) return;
    }
}
}  // namespace

bool CanvasGroup::AllowsInteraction(const RectTransform& at) {
    bool allowed = true;
    ForGroupsAbove(at, [&](const CanvasGroup& group) { return allowed = group.interactable; });
    return allowed;
}

float CanvasGroup::AlphaAt(const RectTransform& at) {
    float alpha = 1;
    ForGroupsAbove(at, [&](const CanvasGroup& group) { return (alpha *= group.alpha) > 0; });
    return alpha;
}

void CanvasGroup::Tell() {
    Canvas::TreeChanged(Place());
    RectListener::TellBelow(Place(), &RectListener::OnCanvasGroupChanged);
}
