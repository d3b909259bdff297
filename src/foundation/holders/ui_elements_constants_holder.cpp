/*
 * Describes the tables of pictures, colours and texts that the interface draws on, and answers the
 * lookups that need more than a plain read. Texts are stored as localisation keys and translated
 * when asked for. Pictures are either direct references or addresses, and the lookups here return
 * the address without loading anything. The two holders are reached through their Instance
 * methods, and their lookups only read the tables.
 */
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
    // The picture may be left out in the asset, so whoever shows it must cope with an empty
    // reference. The same goes for the other members marked this way.
    FIELD(Sprite).MayBeEmpty();
    FIELD(localizedKey);
}
DESCRIBE(UIElementConstantsForRarity) {
    FIELD(PerformancePartRaritySprite).MayBeEmpty();
    FIELD(SingleCarCardBGRaritySprite).MayBeEmpty();
    FIELD(localizedKey);
    FIELD(color);
    FIELD(textColor);
    FIELD(whereToGetBGColor);
}
DESCRIBE(UpgradeUIElementConstants) {
    FIELD(sprites);
    FIELD(localizedKey);
}
DESCRIBE(InGameBonusUIElements) {
    FIELD(iconBgColor);
    FIELD(valueTextBgColor);
    FIELD(headerLocalizationKey);
    FIELD(icon).MayBeEmpty();
    FIELD(isDistanceUnit);
}
DESCRIBE(LocalCurrencySpriteLookUp) {
    FIELD(amount);
    FIELD(sprite);
}
DESCRIBE(CustomizationItemInfo) {
    FIELD(localizedKey);
    FIELD(icon).MayBeEmpty();
}
// The header text is not described, so it does not come from the asset and is left to the code
// that builds the record.
DESCRIBE(RewardDisplay) {
    FIELD(rewardDisplaySprite);
    FIELD(rewardDisplaySpriteNonAddressed).MayBeEmpty();
}
DESCRIBE(RaceCategorySprites) {
    FIELD(MoneyGrinderSprite).MayBeEmpty();
    FIELD(CareerSprite).MayBeEmpty();
    FIELD(SeriesSprite).MayBeEmpty();
    FIELD(DailySeriesSprite).MayBeEmpty();
}
DESCRIBE(OnlineStatusUIElements) {
    FIELD(Color);
    FIELD(LocalizationKey);
}
DESCRIBE(RankDetails) {
    FIELD(LocalizationKey);
    FIELD(smallIcon).MayBeEmpty();
    FIELD(largeAddressedImage);
}
DESCRIBE(UIElementsConstantsHolder_SO) {
    FIELD(rarityDict);
    FIELD(carClassColorsDict);
    FIELD(carClassGradientColorsSpriteDict);
    FIELD(carClassBadgeSprites);
    // Nothing here sorts the entries: they must be authored by rising amount, or
    // GetLocalCurrencySprite picks the wrong one.
    FIELD(localCurrencyLookUp);
    FIELD(difficultyColors);
    FIELD(defaultChapterBgColor);
    FIELD(defaultChapterBackgroundColor);
    FIELD(defaultChapterBackground);
    FIELD(defaultChapterCityImage);
    FIELD(countryFlags);
    FIELD(platformIcons);
    FIELD(onlineStatusDictionary);
    FIELD(rankBadges);
    FIELD(inGameBonusTypeDict);
    FIELD(masteryStarRewardUIElements);
    FIELD(loadingBackgroundList);
    FIELD(inGameMPNotificationsDict);
    FIELD(notificationTypeSprites);
}
DESCRIBE(UpgradeUIElementsConstantsHolder_SO) {
    FIELD(performancePartUIElementDict);
    FIELD(upgradeTypeUIDict);
}
DESCRIBE(MultiplayerInGameNotification) {
    FIELD(iconSprite).MayBeEmpty();
    FIELD(titleLocalizeKey);
    FIELD(descLocalizeKey);
}

// The translation is not kept in the record. Each call asks for it again, as do the other text
// methods below.
std::string UIElementConstants::LocalizedString() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string UIElementConstantsForRarity::LocalizedString() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string UpgradeUIElementConstants::LocalizedString() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string CustomizationItemInfo::LocalizedInfo() const { return LocalizationHelper::GetTranslation(localizedKey); }
std::string InGameBonusUIElements::HeaderLocalizationKey() const {
    return LocalizationHelper::GetTranslation(headerLocalizationKey);
}
// The unit follows the measurement settings at the time of the call, so a text already on screen
// has to be asked for again when they change.
std::string InGameBonusUIElements::UnitText() const {
    return isDistanceUnit ? UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings() : std::string();
}

const Ref<UIElementsConstantsHolder_SO>& UIElementsConstantsHolder_SO::Instance() {
    return OnlyAsset<UIElementsConstantsHolder_SO>("UIElementsConstantsHolder_SO");
}

// Returns a reference into the table instead of a copy, so it must not be held longer than the
// entry exists.
const std::string& UIElementsConstantsHolder_SO::GetCountryFlag(const std::string& countryCode) const {
    const std::string* flag = countryFlags.Find(countryCode);
    // Asked for only when the code is unknown. The table must therefore contain "ROTW", or the
    // fallback itself throws.
    return flag ? *flag : countryFlags.At("ROTW");
}

// Picks the entry with the highest threshold that the amount reaches. A currency type without a
// list is an error and throws; only a too small amount gives an empty address.
std::string UIElementsConstantsHolder_SO::GetLocalCurrencySprite(LocalCurrencyType type, double amount) const {
    const List<LocalCurrencySpriteLookUp>& sprites = localCurrencyLookUp.At(type);
    // Searches from the back, so the first match is the largest. With entries from 100, 500 and
    // 1000, an amount of 700 passes over 1000 and takes 500; exactly 500 takes it too, and 50
    // finds none.
    auto found = std::find_if(sprites.rbegin(), sprites.rend(), [&](const auto& entry) { return entry.amount <= amount; });
    return found == sprites.rend() ? std::string() : found->sprite;
}

const Ref<UpgradeUIElementsConstantsHolder_SO>& UpgradeUIElementsConstantsHolder_SO::Instance() {
    return OnlyAsset<UpgradeUIElementsConstantsHolder_SO>("UpgradeUIElementsConstantsHolder_SO");
}

// The type must have an entry with at least one look in its list.
std::pair<std::string, std::string> UpgradeUIElementsConstantsHolder_SO::GetUpgradeTypeInfo(CarUpgradeType type, bool isElectric,
                                                                                            int stage) const {
    const List<UpgradeUIElementConstants>& looks = upgradeTypeUIDict.At(type);
    // An electric car takes the second look if there is one and otherwise shares the first. With a
    // single look the index is 0 for both kinds of car; with two it is 1 for electric cars and 0
    // for the others.
    const UpgradeUIElementConstants& look = looks[isElectric && looks.size() > 1 ? 1 : 0];
    // The stage counts from 0 and must be below the number of pictures of the chosen look. A
    // negative one would become a huge index in the cast, so callers must not use -1 for "no
    // stage".
    return {look.LocalizedString(), look.sprites[static_cast<size_t>(stage)]};
}
