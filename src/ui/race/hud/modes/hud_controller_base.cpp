#include "ui/race/hud/modes/hud_controller_base.h"

#include "career/constants/race_details.h"
#include "engine/ui/label.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/sprite_provider.h"
#include "race/objectives/race_resolvers.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(HudController_Base) {
    FIELD(titleText).MayBeEmpty();
    FIELD(modeIconSetter).MayBeEmpty();
    FIELD(healthBarSpriteSetter).MayBeEmpty();
}

void HudController_Base::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    SetUIElements();
}

void HudController_Base::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    if (modeIconSetter) modeIconSetter->ReleaseAddressed();
    if (healthBarSpriteSetter) healthBarSpriteSetter->ReleaseAddressed();
}

void HudController_Base::SetTitle() {
    const RaceModeIdentity* identity = RaceModeIdentityResolver::Resolve(PlayedRace());
    if (!identity) return;
    const std::string& key = identity->inGameCustomHeaderKey.empty() ? identity->nameKey : identity->inGameCustomHeaderKey;
    if (titleText) titleText->SetText(LocalizationHelper::GetTranslation(key));
    SetModeIcon(identity->inGameHealthBarIcon);
    if (healthBarSpriteSetter) healthBarSpriteSetter->Init(identity->inGameHealthBarBG);
}

void HudController_Base::SetModeIcon(const SpriteProvider& spriteProvider) {
    if (modeIconSetter) modeIconSetter->Init(spriteProvider);
}
