/*
 * Draws one customization option as a paint sample, a text or a thumbnail, with a class for each
 * kind. Init takes what it needs from the item's properties, cast to the kind that the class
 * expects. The thumbnail alone works in two steps: Init notes the reference, and enabling and
 * disabling load and release the picture.
 */
#include "ui/garage_store/customization/customization_item_ui.h"

#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "cars/paint/custom_color.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

DESCRIBE(CustomizationItemColorUI) {
    FIELD(colorImage);
    FIELD(lensImage);
    FIELD(matteGrad);
}
DESCRIBE(CustomizationItemTextColorUI) { FIELD(colorImage); }
DESCRIBE(CustomizationItemTextUI) { FIELD(textUI); }
DESCRIBE(CustomizationItemAddressedImageUI) { FIELD(spriteUIAddressedAtlas); }

// Init relies on this: an item that is neither a preset nor a mixed colour has no colour to read
// there.
bool CustomizationItemColorUI::CanShow(const Ref<CustomizationItem>& item) const {
    return item->PropertiesAs<ColorCustomizationItemProperties>() || item->PropertiesAs<CustomColorCustomizationItemProperties>();
}

void CustomizationItemColorUI::Init(const Ref<CustomizationItem>& item) {
    const auto preset = item->PropertiesAs<ColorCustomizationItemProperties>();
    const auto finish = preset ? preset->MaterialPropertiesSo() : nullptr;
    // A mixed colour has no preset and so no finish; it counts as not matte and gets the lens.
    const bool isMatte = finish && finish->colorMaterialType == ColorMaterialType::MATTE;
    colorImage->SetColor(preset ? preset->GetColor()
                                : item->PropertiesAs<CustomColorCustomizationItemProperties>()->mainColor.GetRGBColor());
    matteGrad->SetEnabled(isMatte);
    lensImage->SetEnabled(!isMatte);
}

// Takes only items with preset colour properties, as the cast isn't tested.
void CustomizationItemTextColorUI::Init(const Ref<CustomizationItem>& item) {
    colorImage->SetColor(item->PropertiesAs<ColorCustomizationItemProperties>()->GetColor());
}

void CustomizationItemTextUI::Init(const Ref<CustomizationItem>& item) {
    textUI->SetText(item->PropertiesAs<ChangeTextCustomizationItemProperties>()->plateText);
}

void CustomizationItemAddressedImageUI::Init(const Ref<CustomizationItem>& item) {
    // Only noted here. An Init while the element is already enabled doesn't change the picture
    // until the next OnEnableInit.
    assetReferenceAtlasedSprite = item->customizationItemProperties->ThumbnailImage();
}

void CustomizationItemAddressedImageUI::OnEnableInit() {
    CustomizationItemUIBase::OnEnableInit();
    spriteUIAddressedAtlas->Init(assetReferenceAtlasedSprite);
}

void CustomizationItemAddressedImageUI::OnDisableInit() {
    CustomizationItemUIBase::OnDisableInit();
    spriteUIAddressedAtlas->ReleaseAddressed();
}
