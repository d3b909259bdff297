/*
 * Applies the mobile text style at the start, and again after a change of language while the
 * manager is enabled.
 */
#include "app/managers/input_glyphs_manager.h"

#include "foundation/events/common.h"
#include "foundation/holders/text_style_override.h"

using namespace Quenbrel::Common;

DESCRIBE(InputGlyphsManager) { FIELD(mobileOverride); }

void InputGlyphsManager::OnEnableInit() {
    subscriptions.Add(EventManager::OnLanguageChanged, Bind<&InputGlyphsManager::LanguageChanged>(this));
}
void InputGlyphsManager::OnDisableInit() { subscriptions.Clear(); }
// The field must be filled, as it is used here without a test.
void InputGlyphsManager::OverrideForMobile() { mobileOverride->Override(); }
