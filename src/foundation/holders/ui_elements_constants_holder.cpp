#include "foundation/holders/ui_elements_constants_holder.h"

#include "engine/ui/sprite.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/unit_helper.h"
#include "foundation/save/saveable.h"

DESCRIBE_ENUM(InGameNotification::Type, Info, Warning, Error);
DESCRIBE_ENUM(MultiplayerInGameNotification::NotificationType, FriendRequestSent, FriendRequestAccepted, FriendRequestReceived,
              AlreadyFriends, AlreadySentFriendRequest, RaceRequestSent, RaceRequestAccepted, RaceRequestReceived,
              RaceRequestDeclined, FriendRemoved, RaceRequestDeclinedBySender, FriendIsOffline, AnErrorOccurred,
              RaceRequestWaitAMoment, RemoteRewardReceived, ClanInviteReceived, ClanJoinRequestReceived);

DESCRIBE(UIElementConstants) {
    Field("Sprite", &UIElementConstants::Sprite).MayBeEmpty();
    Field("localizedKey", &UIElementConstants::localizedKey);
}
DESCRIBE(UIElementConstantsForRarity) {
    Field("PerformancePartRaritySprite", &UIElementConstantsForRarity::PerformancePartRaritySprite).MayBeEmpty();
    Field("SingleCarCardBGRaritySprite", &UIElementConstantsForRarity::SingleCarCardBGRaritySprite).MayBeEmpty();
    Field("localizedKey", &UIElementConstantsForRarity::localizedKey);
    Field("color", &UIElementConstantsForRarity::color);
    Field("textColor", &UIElementConstantsForRarity::textColor);
    Field("whereToGetBGColor", &UIElementConstantsForRarity::whereToGetBGColor);
}
DESCRIBE(UpgradeUIElementConstants) {
    Field("sprites", &UpgradeUIElementConstants::sprites);
    Field("localizedKey", &UpgradeUIElementConstants::localizedKey);
}
DESCRIBE(InGameBonusUIElements) {
    Field("iconBgColor", &InGameBonusUIElements::iconBgColor);
    Field("valueTextBgColor", &InGameBonusUIElements::valueTextBgColor);
    Field("headerLocalizationKey", &InGameBonusUIElements::headerLocalizationKey);
    Field("icon", &InGameBonusUIElements::icon).MayBeEmpty();
    Field("isDistanceUnit", &InGameBonusUIElements::isDistanceUnit);
}
DESCRIBE(LocalCurrencySpriteLookUp) {
    Field("amount", &LocalCurrencySpriteLookUp::amount);
    Field("sprite", &LocalCurrencySpriteLookUp::sprite);
}
DESCRIBE(CustomizationItemInfo) {
    Field("localizedKey", &CustomizationItemInfo::localizedKey);
    Field("icon", &CustomizationItemInfo::icon).MayBeEmpty();
}
DESCRIBE(RewardDisplay) {
    Field("rewardDisplaySprite", &RewardDisplay::rewardDisplaySprite);
    Field("rewardDisplaySpriteNonAddressed", &RewardDisplay::rewardDisplaySpriteNonAddressed).MayBeEmpty();
}
DESCRIBE(RaceCategorySprites) {
    Field("MoneyGrinderSprite", &RaceCategorySprites::MoneyGrinderSprite).MayBeEmpty();
    Field("CareerSprite", &RaceCategorySprites::CareerSprite).MayBeEmpty();
    Field("SeriesSprite", &RaceCategorySprites::SeriesSprite).MayBeEmpty();
    Field("DailySeriesSprite", &RaceCategorySprites::DailySeriesSprite).MayBeEmpty();
}
DESCRIBE(OnlineStatusUIElements) {
    Field("Color", &OnlineStatusUIElements::Color);
    Field("LocalizationKey", &OnlineStatusUIElements::LocalizationKey);
}
DESCRIBE(RankDetails) {
    Field("LocalizationKey", &RankDetails::LocalizationKey);
    Field("smallIcon", &RankDetails::smallIcon).MayBeEmpty();
    Field("largeAddressedImage", &RankDetails::largeAddressedImage);
}
DESCRIBE(UIElementsConstantsHolder_SO) {
    Field("rarityDict", &UIElementsConstantsHolder_SO::rarityDict);
    Field("carClassColorsDict", &UIElementsConstantsHolder_SO::carClassColorsDict);
    Field("carClassGradientColorsSpriteDict", &UIElementsConstantsHolder_SO::carClassGradientColorsSpriteDict);
    Field("carClassBadgeSprites", &UIElementsConstantsHolder_SO::carClassBadgeSprites);
    Field("localCurrencyLookUp", &UIElementsConstantsHolder_SO::localCurrencyLookUp);
    Field("difficultyColors", &UIElementsConstantsHolder_SO::difficultyColors);
    Field("defaultChapterBgColor", &UIElementsConstantsHolder_SO::defaultChapterBgColor);
    Field("defaultChapterBackgroundColor", &UIElementsConstantsHolder_SO::defaultChapterBackgroundColor);
    Field("defaultChapterBackground", &UIElementsConstantsHolder_SO::defaultChapterBackground);
    Field("defaultChapterCityImage", &UIElementsConstantsHolder_SO::defaultChapterCityImage);
    Field("countryFlags", &UIElementsConstantsHolder_SO::countryFlags);
    Field("platformIcons", &UIElementsConstantsHolder_SO::platformIcons);
    Field("onlineStatusDictionary", &UIElementsConstantsHolder_SO::onlineStatusDictionary);
    Field("rankBadges", &UIElementsConstantsHolder_SO::rankBadges);
    Field("inGameBonusTypeDict", &UIElementsConstantsHolder_SO::inGameBonusTypeDict);
    Field("masteryStarRewardUIElements", &UIElementsConstantsHolder_SO::masteryStarRewardUIElements);
    Field("loadingBackgroundList", &UIElementsConstantsHolder_SO::loadingBackgroundList);
    Field("inGameMPNotificationsDict", &UIElementsConstantsHolder_SO::inGameMPNotificationsDict);
    Field("notificationTypeSprites", &UIElementsConstantsHolder_SO::notificationTypeSprites);
}
DESCRIBE(UpgradeUIElementsConstantsHolder_SO) {
    Field("performancePartUIElementDict", &UpgradeUIElementsConstantsHolder_SO::performancePartUIElementDict);
    Field("upgradeTypeUIDict", &UpgradeUIElementsConstantsHolder_SO::upgradeTypeUIDict);
}
DESCRIBE(MultiplayerInGameNotification) {
    Field("iconSprite", &MultiplayerInGameNotification::iconSprite).MayBeEmpty();
    Field("titleLocalizeKey", &MultiplayerInGameNotification::titleLocalizeKey);
    Field("descLocalizeKey", &MultiplayerInGameNotification::descLocalizeKey);
}

std::string UIElementConstants::LocalizedString() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string UIElementConstantsForRarity::LocalizedString() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string UpgradeUIElementConstants::LocalizedString() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string CustomizationItemInfo::LocalizedInfo() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string InGameBonusUIElements::HeaderLocalizationKey() const {
    return LocalizationHelper::GetTranslation(headerLocalizationKey);
}
std::string InGameBonusUIElements::UnitText() const {
    return isDistanceUnit ? UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings() : std::string();
}

const Ref<UIElementsConstantsHolder_SO>& UIElementsConstantsHolder_SO::Instance() {
    return OnlyAsset<UIElementsConstantsHolder_SO>("UIElementsConstantsHolder_SO");
}

const std::string& UIElementsConstantsHolder_SO::GetCountryFlag(const std::string& countryCode) const {
    const std::string* flag = countryFlags.Find(countryCode);
    return flag ? *flag : countryFlags.At("ROTW");
}

std::string UIElementsConstantsHolder_SO::GetLocalCurrencySprite(LocalCurrencyType type, double amount) const {
    const List<LocalCurrencySpriteLookUp>& sprites = localCurrencyLookUp.At(type);
    auto found = std::find_if(sprites.rbegin(), sprites.rend(), [&](const auto& entry) { return entry.amount <= amount; });
    return found == sprites.rend() ? std::string() : found->sprite;
}

const Ref<UpgradeUIElementsConstantsHolder_SO>& UpgradeUIElementsConstantsHolder_SO::Instance() {
    return OnlyAsset<UpgradeUIElementsConstantsHolder_SO>("UpgradeUIElementsConstantsHolder_SO");
}

std::pair<std::string, std::string> UpgradeUIElementsConstantsHolder_SO::GetUpgradeTypeInfo(CarUpgradeType type, bool isElectric,
                                                                                            int stage) const {
    const List<UpgradeUIElementConstants>& looks = upgradeTypeUIDict.At(type);
    const UpgradeUIElementConstants& look = looks[isElectric && looks.size() > 1 ? 1 : 0];
    return {look.LocalizedString(), look.sprites[static_cast<size_t>(stage)]};
}
