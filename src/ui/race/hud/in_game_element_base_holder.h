// The elements that a game mode adds to the HUD.
#pragma once

#include "cars/catalogue/game_mode_element.h"
#include "ui/framework/core/element_base.h"

class Canvas;

// With empty lists it takes the outermost elements below its two roots; those call the ones within them.
class InGameElementBaseHolder : public ElementBaseHolder {
public:
    Ref<Transform> staticObjects, dynamicObjects;

    void MoveObjectsToRequiredCanvases(Canvas& staticCanvas, Canvas& dynamicCanvas);
    void FirstInit() override;

private:
    void Gather(const Transform& below);
};

struct GameModeTypeUIElementHolder : GameModeTypeElementHolder {
    Ref<InGameElementBaseHolder> inGameElementBaseHolder;  // a template
};
