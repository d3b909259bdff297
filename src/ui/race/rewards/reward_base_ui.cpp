/*
 * Fills the small cards for one-time rewards and for card packs, and holds their pictures for as
 * long as they are needed. A one-time card only notes its texts and address in Init and loads on
 * enabling, so Init has to come first. A pack card loads its picture in Init and keeps it through
 * disabling until it is destroyed.
 */
#include "ui/race/rewards/reward_base_ui.h"

#include "economy/cards/card_pack.h"
#include "engine/ui/label.h"
#include "foundation/currency/reward.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/sprite_provider.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "ui/framework/displays/ui_constants.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

DESCRIBE(RewardBaseUI) {}
DESCRIBE(RewardOneTimeUI) {
    FIELD(headerText);
    FIELD(spriteUIAddressedAtlas);
}
DESCRIBE(RewardSeasonPassPremiumUI) {}
DESCRIBE(RewardPackUI) {
    FIELD(packSprite);
    FIELD(cardCountText);
    FIELD(defaultPackSprite);
}

void RewardBaseUI::EnableClaimedUI() { Clone(UIConstants_SO::Instance()->claimedUIPRefab, transform); }

void RewardOneTimeUI::Init(const Reward_Base& reward) {
    for (const auto& info : UIConstants_SO::Instance()->oneTimeRewardInfos) {
        // The first entry of the reward's type wins. If there is none, the key and the address
        // stay as they were.
        if (info.rewardType != reward.RewardType()) continue;
        headerLocalizeKey = info.headerLocalizeKey;
        spriteRef = info.spriteRef;
        return;
    }
}

void RewardOneTimeUI::OnEnableInit() {
    RewardBaseUI::OnEnableInit();
    headerText->SetText(LocalizationHelper::GetTranslation(headerLocalizeKey));
    spriteUIAddressedAtlas->Init(spriteRef);
}

void RewardOneTimeUI::OnDisableInit() {
    RewardBaseUI::OnDisableInit();
    spriteUIAddressedAtlas->ReleaseAddressed();
}

void RewardPackUI::Init(const Ref<CardPack>& pack) {
    // A pack without an address, or with one that no asset answers to, shows the template's
    // default picture.
    packSprite->Init(!pack->packSprite.empty() && Assets::Exists(pack->packSprite) ? pack->packSprite : defaultPackSprite);
}

void RewardPackUI::SetCount(int count) { cardCountText->SetText(Format("x{0}", count)); }

void RewardPackUI::OnDestroyInit() {
    RewardBaseUI::OnDestroyInit();
    packSprite->ReleaseAddressed();
}

void RewardDisplaySetHelper::Set(SpriteUIAddressedAtlas& image, const RewardDisplay& display) {
    // Both forms of the sprite go into one provider, so the caller need not know which of them the
    // display has.
    image.Init(SpriteProvider{display.rewardDisplaySprite, display.rewardDisplaySpriteNonAddressed});
}
