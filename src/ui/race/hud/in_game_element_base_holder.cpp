#include "ui/race/hud/in_game_element_base_holder.h"

#include "engine/ui/canvas.h"

DESCRIBE(InGameElementBaseHolder) {
    FIELD(staticObjects);
    FIELD(dynamicObjects);
}
DESCRIBE(GameModeTypeUIElementHolder) { FIELD(inGameElementBaseHolder); }

void InGameElementBaseHolder::MoveObjectsToRequiredCanvases(Canvas& staticCanvas, Canvas& dynamicCanvas) {
    staticObjects->SetParent(staticCanvas.transform, false);
    dynamicObjects->SetParent(dynamicCanvas.transform, false);
}

void InGameElementBaseHolder::FirstInit() {
    ElementBaseHolder::FirstInit();
    if (!elementBases.empty()) return;
    Gather(*staticObjects);
    Gather(*dynamicObjects);
}

void InGameElementBaseHolder::Gather(const Transform& below) {
    for (const Transform* child : below.Children()) {
        const List<Ref<ElementBase>> elements = child->GetAll<ElementBase>();
        if (elements.empty()) Gather(*child);
        for (const Ref<ElementBase>& element : elements) {
            elementBases.push_back(element);
            if (const auto updated = element.As<ElementBaseUpdate>()) elementBaseUpdates.push_back(updated);
        }
    }
}
