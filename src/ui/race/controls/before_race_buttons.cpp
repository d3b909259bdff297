#include "ui/race/controls/before_race_buttons.h"

#include "engine/tween/shorthands.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/hubs.h"

DESCRIBE(BeforeRaceTempButtonsController) {
    FIELD(thisPanelParent).MayBeEmpty();
    FIELD(showingItemDuration);
    FIELD(showingItemEase);
}

void BeforeRaceTempButtonsController::OnEnable() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&BeforeRaceTempButtonsController::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnShowButtonsBeforeRaceStart,
                      Bind<&BeforeRaceTempButtonsController::OnShowButtonsBeforeRaceStart>(this));
}

void BeforeRaceTempButtonsController::Init(const List<RaceButtonsElement>& elements, CarControlSettingType setting) {
    if (thisPanelParent) transform->SetParent(thisPanelParent.Get(), false);
    MoveItemsToTheirOriginalPlaces();
    for (const RaceButtonsElement& element : elements) {
        if (!element.showBeforeRaceStart || !element.DataFor(setting)) continue;
        const Ref<RectTransform>& item = element.actualButtonTransform;
        detailsToMove.push_back({item, item->Parent(), item->SiblingIndex()});
        item->SetParent(transform, false);
        if (!isItemsShown) item->SetAnchoredPosition({item->AnchoredPosition().x, -item->AnchoredPosition().y});
    }
}

void BeforeRaceTempButtonsController::OnShowButtonsBeforeRaceStart() {
    if (std::exchange(isItemsShown, true)) return;
    for (const ItemDetailsToBeMoved& item : detailsToMove)
        TweenAnchoredY(item.self, -item.self->AnchoredPosition().y, showingItemDuration)->SetEase(showingItemEase);
}

void BeforeRaceTempButtonsController::OnRaceStarted() {
    MoveItemsToTheirOriginalPlaces();
    object->SetActive(false);
}

// The last first, so that each finds its siblings as it left them.
void BeforeRaceTempButtonsController::MoveItemsToTheirOriginalPlaces() {
    for (; !detailsToMove.empty(); detailsToMove.pop_back()) {
        const ItemDetailsToBeMoved& item = detailsToMove.back();
        CompleteTweens(item.self);
        item.self->SetParent(item.parent.Get(), false);
        item.self->SetSiblingIndex(item.childIndexInOriginalPosition);
        item.self->SetAnchoredPosition({item.self->AnchoredPosition().x, std::abs(item.self->AnchoredPosition().y)});
    }
}
