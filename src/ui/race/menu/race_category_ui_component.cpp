#include "ui/race/menu/race_category_ui_component.h"

DESCRIBE(RaceCategoryUIComponent) {}
DESCRIBE(EventRaceCategoryUIComponentBase) {}

void RaceCategoryUIComponent::Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) {
    raceCategoryListHolderSo = std::move(series);
    race = std::move(shown);
}
