#include "ui/garage_store/upgrade/performance_part_slot_ui.h"

#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/performance_parts.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/sounds/audio_player_ui.h"

DESCRIBE(PerformancePartSlotUI) {
    FIELD(classText);
    FIELD(classBG);
    FIELD(performancePartIcon);
    FIELD(rarityText).MayBeEmpty();
    FIELD(rarityImage).MayBeEmpty();
    FIELD(manufacturerIcon).MayBeEmpty();
    FIELD(showLogoIfGeneric);
    FIELD(manufacturerText).MayBeEmpty();
    FIELD(vpDiffText).MayBeEmpty();
    FIELD(appliedVfx).MayBeEmpty();
}
DESCRIBE(PerformancePartDetailUI) { FIELD(countText); }

void PerformancePartSlotUI::Init(const Ref<PerformancePart>& part, float room) {
    const UIElementsConstantsHolder_SO& looks = *UIElementsConstantsHolder_SO::Instance();
    const CarSystemConstantsHolder_SO& makers = *CarSystemConstantsHolder_SO::Instance();
    classText->SetText(EnumName(part->carClass));
    classBG->SetColor(looks.carClassColorsDict.At(part->carClass));
    if (manufacturerIcon) {
        manufacturerIcon->transform->Parent()->object->SetActive(showLogoIfGeneric ||
                                                                 part->carManufacturer != CarManufacturer::GENERIC);
        manufacturerIcon->SetSprite(makers.GetManufacturerSmallLogo(part->carManufacturer));
    }
    if (manufacturerText) manufacturerText->SetText(makers.GetManufacturerName(part->carManufacturer));
    if (rarityImage) rarityImage->SetColor(looks.rarityDict.At(part->rarity).color);
    if (rarityText) rarityText->SetText(looks.rarityDict.At(part->rarity).LocalizedString());
    const auto& lines = UpgradeUIElementsConstantsHolder_SO::Instance()->performancePartUIElementDict;
    performancePartIcon->SetSprite(lines.At(part->relatedUpgradeType).Sprite);
    if (!vpDiffText) return;
    const float levels = std::min(part->BoostLevel(), room);
    vpDiffText->SetText(Format("+ {0:F1} VP", CarStatTable_SO::Instance()->GetClassVehiclePointPerStep(part->carClass) * levels));
}

void PerformancePartSlotUI::EnableAnimation(bool on) {
    constexpr float kSeconds = 0.7f;
    if (on) AudioPlayerUI_SO::Instance()->PlayInstallPerformancePart();
    if (!appliedVfx) return;
    appliedVfx->SetActive(on);
    if (!on) return;
    TweenFade(appliedVfx->Get<Graphic>(), 0, kSeconds)->From(1);
    TweenScale(appliedVfx->transform, 1.5f, kSeconds)->From(Vector3::One());
}

void PerformancePartDetailUI::Init(const Ref<PerformancePart>& part) {
    countText->SetText(Format("x{0}", part->totalCount - part->useCount));
}
