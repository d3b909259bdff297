#include "ui/garage_store/upgrade/performance_part_slot_ui.h"

#include "cars/upgrades/performance_parts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/holders/ui_elements_constants_holder.h"

DESCRIBE(PerformancePartSlotUI) {
    FIELD(classText);
    FIELD(rarityText).MayBeEmpty();
    FIELD(classBG);
    FIELD(performancePartIcon);
}

void PerformancePartSlotUI::Init(const Ref<PerformancePart>& part) {
    const UIElementsConstantsHolder_SO& looks = *UIElementsConstantsHolder_SO::Instance();
    classText->SetText(EnumName(part->carClass));
    classBG->SetColor(looks.carClassColorsDict.At(part->carClass));
    if (rarityText) rarityText->SetText(looks.rarityDict.At(part->rarity).LocalizedString());
    const auto& lines = UpgradeUIElementsConstantsHolder_SO::Instance()->performancePartUIElementDict;
    performancePartIcon->SetSprite(lines.At(part->relatedUpgradeType).Sprite);
}
