#include "engine/ui/rich_text.h"
#include "foundation/holders/gear_and_ratios_holder.h"
#include "foundation/holders/main_menu_variables.h"
#include "foundation/holders/text_style_override.h"

DESCRIBE(MainMenuVariables_SO) {
    Field("isRotateCameraAllowed", &MainMenuVariables_SO::isRotateCameraAllowed);
    Field("isChangeCarWithClickOnCarAllowed", &MainMenuVariables_SO::isChangeCarWithClickOnCarAllowed);
    Field("isCinematicAllowed", &MainMenuVariables_SO::isCinematicAllowed);
}
DESCRIBE(GearAndRatiosHolder) {
    Field("raceType", &GearAndRatiosHolder::raceType);
    Field("gearAndRatios", &GearAndRatiosHolder::gearAndRatios);
}
DESCRIBE(TextStyleOverride_SO::StyleData) { Field("name", &TextStyleOverride_SO::StyleData::name); }
DESCRIBE(TextStyleOverride_SO) { Field("overrides", &TextStyleOverride_SO::overrides); }

void TextStyleOverride_SO::Override() const {
    List<TextStyle> bare;
    for (const StyleData& style : overrides) bare.push_back({style.name, {}, {}});
    TextStyles::Set(bare);
}
