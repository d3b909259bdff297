/*
 * Shows a paint's colour and finish, and marks features that can only be previewed on a car. A
 * preview mark depends on both its toggle and the car's lock, and is worked out anew on each
 * change of the toggle and each showing. Init has to supply the car before a toggle that is on can
 * be judged.
 */
#include "ui/garage_store/customization/paint/paint_widgets.h"

#include "cars/catalogue/car_database.h"
#include "cars/paint/custom_color.h"
#include "engine/ui/picture.h"
#include "engine/ui/toggle.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/sounds/audio_player_ui.h"

DESCRIBE_ENUM(ColorChannel, Main, Secondary, Flake);
DESCRIBE(CustomizationItemCustomColorUI) {
    FIELD(isFlakeUI);
    FIELD(colorImage);
    FIELD(materialTypeImage);
    FIELD(standardColorSprite);
    FIELD(metallicColorSprite);
}
DESCRIBE(CustomColorSlot) {
    FIELD(channel);
    FIELD(toggle);
    FIELD(ui).MayBeEmpty();
}
DESCRIBE(CustomizationItemCustomColorMaterialTypeUI) {
    FIELD(bodyColorMaterialType);
    FIELD(toggle);
}
DESCRIBE(BodyColorPreviewControllerUI) {
    FIELD(bodyColorFeature);
    FIELD(previewUI);
    FIELD(lockedUI);
    FIELD(toggle);
}
DESCRIBE(CustomizationBodyColorCommonToggle) {}

void CustomizationItemCustomColorUI::Init(const Ref<CustomizationItem>& item) {
    const auto paint = item->PropertiesAs<CustomColorCustomizationItemProperties>();
    if (!paint) return;
    const bool isStandard = paint->bodyColorMaterialType == BodyColorMaterialType::Standard;
    const bool isMetallic = paint->bodyColorMaterialType == BodyColorMaterialType::Metallic;
    // Any finish but these two has no badge, so the metallic sprite that the next line picks for
    // it stays hidden.
    materialTypeImage->object->SetActive(!isFlakeUI && (isStandard || isMetallic));
    materialTypeImage->SetSprite(isStandard ? standardColorSprite : metallicColorSprite);
}

void CustomizationItemCustomColorUI::SetColor(Color color) { colorImage->SetColor(color.WithAlpha(1)); }

void BodyColorPreviewControllerUI::Init(const Ref<CarDatabase_SO>& car) {
    carDatabase = car;
    lockedUI->SetActive(IsLocked());
}

// With the global switch on, nothing is locked and the car is not asked.
bool BodyColorPreviewControllerUI::IsLocked() const {
    return !GlobalVariablesHolder_SO::Instance()->IsCustomBodyColorActive() &&
           carDatabase->GetIsBodyColorFeatureLocked(bodyColorFeature);
}

void BodyColorPreviewControllerUI::FirstInit() {
    ElementBase::FirstInit();
    toggle->OnChanged += Bind<&BodyColorPreviewControllerUI::SetPreview>(this);
}

void BodyColorPreviewControllerUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    // The mark is matched to the toggle at each showing, without waiting for a change.
    SetPreview(toggle->IsOn());
}

void CustomizationBodyColorCommonToggle::OnValueChanged(bool on) {
    SetHandlePosition(on, true);
    AudioPlayerUI_SO::Instance()->PlayButtonClick02();
}
