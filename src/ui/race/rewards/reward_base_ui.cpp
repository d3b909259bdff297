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
    packSprite->Init(!pack->packSprite.empty() && Assets::Exists(pack->packSprite) ? pack->packSprite : defaultPackSprite);
}

void RewardPackUI::SetCount(int count) { cardCountText->SetText(Format("x{0}", count)); }

void RewardPackUI::OnDestroyInit() {
    RewardBaseUI::OnDestroyInit();
    packSprite->ReleaseAddressed();
}

void RewardDisplaySetHelper::Set(SpriteUIAddressedAtlas& image, const RewardDisplay& display) {
    image.Init(SpriteProvider{display.rewardDisplaySprite, display.rewardDisplaySpriteNonAddressed});
}
