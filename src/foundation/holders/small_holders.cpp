/*
 * Describes the members of a few small assets, and strips the listed text styles of their markup.
 */
#include "engine/ui/rich_text.h"
#include "foundation/holders/gear_and_ratios_holder.h"
#include "foundation/holders/main_menu_variables.h"
#include "foundation/holders/text_style_override.h"

DESCRIBE(MainMenuVariables_SO) {
    FIELD(isRotateCameraAllowed);
    FIELD(isChangeCarWithClickOnCarAllowed);
    FIELD(isCinematicAllowed);
}
DESCRIBE(GearAndRatiosHolder) {
    FIELD(raceType);
    FIELD(gearAndRatios);
}
DESCRIBE(TextStyleOverride_SO::StyleData) { FIELD(name); }
DESCRIBE(TextStyleOverride_SO) { FIELD(overrides); }

void TextStyleOverride_SO::Override() const {
    List<TextStyle> bare;
    // Each name is kept with its other parts empty, so the style still exists but adds nothing to
    // the text.
    for (const StyleData& style : overrides) bare.push_back({style.name, {}, {}});
    TextStyles::Set(bare);
}
