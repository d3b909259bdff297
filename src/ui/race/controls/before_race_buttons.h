#pragma once

#include "engine/tween/ease.h"
#include "ui/race/controls/mobile_buttons.h"

class RectTransform;

// A panel that holds the controls which are seen before the start. They wait below the lower edge of the screen, on which
// they hang, and slide up when the intro is over.
class BeforeRaceTempButtonsController : public Component {
public:
    Ref<Transform> thisPanelParent;  // none: it stays where it is
    float showingItemDuration = 1;   // s
    Ease showingItemEase = Ease::OutQuad;

    void Init(const List<RaceButtonsElement>& elements, CarControlSettingType setting);  // again when the setup changes
    void MoveItemsToTheirOriginalPlaces();

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    struct ItemDetailsToBeMoved {
        Ref<RectTransform> self;
        Ref<Transform> parent;
        int childIndexInOriginalPosition = 0;
    };
    void OnShowButtonsBeforeRaceStart();
    void OnRaceStarted();

    List<ItemDetailsToBeMoved> detailsToMove;
    bool isItemsShown = false;
    Subscriptions subscriptions{this};
};
