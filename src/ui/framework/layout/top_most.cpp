#include "ui/framework/layout/top_most.h"

#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "ui/framework/core/ui_events.h"

DESCRIBE(SetTopMostWhenCanvasEnabled) {
    FIELD(parentCanvasGroup);
    FIELD(parentCanvas);
    FIELD(child);
}
DESCRIBE(SetTopMostListener) { FIELD(parentViewManager); }

void SetTopMostWhenCanvasEnabled::OnCanvasChanged() {
    const bool seen = parentCanvas->IsEnabled();
    if (std::exchange(beforeState, seen) == seen) return;
    if (seen) {
        Quenbrel::UI::EventManager::SetTopMostTransform(child, parentCanvasGroup->transform->ToLocal(transform->Position()));
        canvasGroup = child->object->Add<CanvasGroup>();
        canvasGroup->SetIgnoreParentGroups(true);
        OnCanvasGroupChanged();
    } else {
        child->SetParent(transform, false);
        child->SetLocalPosition(Vector3::Zero());
        DestroyNow(canvasGroup);
    }
}

void SetTopMostWhenCanvasEnabled::OnCanvasGroupChanged() {
    if (canvasGroup) canvasGroup->SetAlpha(parentCanvasGroup->Alpha());
}

void SetTopMostListener::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(Quenbrel::UI::EventManager::OnSetTopMostTransform, Bind<&SetTopMostListener::OnSetTopMostTransform>(this));
}

void SetTopMostListener::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void SetTopMostListener::OnSetTopMostTransform(Ref<Transform> lifted, Vector3 position) {
    lifted->SetParent(transform);
    lifted->SetAsLastSibling();
    lifted->SetPosition(parentViewManager->ToWorld(position));
}
