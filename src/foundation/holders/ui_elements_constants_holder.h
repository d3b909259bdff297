// How the interface shows the things of the game: their pictures, colours and texts. Pictures under an address are loaded when
// they are shown: Assets::LoadByAddress<Sprite>(address).
#pragma once

#include "engine/math/shapes.h"
#include "foundation/helpers/in_game_notification.h"
#include "foundation/types/cars.h"
#include "foundation/types/economy.h"
#include "foundation/types/races.h"

struct UIElementConstants {
    Ref<::Sprite> Sprite;
    std::string localizedKey;
    std::string LocalizedString() const;
};

struct UIElementConstantsForRarity {
    Ref<Sprite> PerformancePartRaritySprite, SingleCarCardBGRaritySprite;
    std::string localizedKey;
    Color color = Color::White(), textColor = Color::White(), whereToGetBGColor = Color::White();
    std::string LocalizedString() const;
};

struct UpgradeUIElementConstants {
    List<std::string> sprites;  // addresses, one for each stage
    std::string localizedKey;
    std::string LocalizedString() const;
};

struct InGameBonusUIElements {
    Color iconBgColor = Color::White(), valueTextBgColor = Color::White();
    std::string headerLocalizationKey;
    Ref<Sprite> icon;
    bool isDistanceUnit = false;                // its value is a length
    std::string HeaderLocalizationKey() const;  // translated
    std::string UnitText() const;               // empty when it is no length
};

struct LocalCurrencySpriteLookUp {
    double amount = 0;   // from so much on
    std::string sprite;  // address
};

struct CustomizationItemInfo {
    std::string localizedKey;
    Ref<Sprite> icon;
    std::string LocalizedInfo() const;
};

struct RewardDisplay {
    std::string rewardDisplaySprite;  // address, or else
    Ref<Sprite> rewardDisplaySpriteNonAddressed;
    std::string header = {};  // above the rewards; empty: "Rewards"
    bool IsAvailable() const { return !rewardDisplaySprite.empty() || rewardDisplaySpriteNonAddressed; }
};

struct RaceCategorySprites {
    Ref<Sprite> MoneyGrinderSprite, CareerSprite, SeriesSprite, DailySeriesSprite;
};

struct OnlineStatusUIElements {
    ::Color Color = ::Color::White();
    std::string LocalizationKey;
};

struct RankDetails {
    std::string LocalizationKey;
    Ref<Sprite> smallIcon;
    std::string largeAddressedImage;  // address
};

class UIElementsConstantsHolder_SO : public DataAsset {
public:
    static const Ref<UIElementsConstantsHolder_SO>& Instance();

    OrderedMap<Rarity, UIElementConstantsForRarity> rarityDict;
    OrderedMap<CarClass, Color> carClassColorsDict;
    OrderedMap<CarClass, Ref<Sprite>> carClassGradientColorsSpriteDict;
    OrderedMap<CarClass, RaceCategorySprites> carClassBadgeSprites;
    OrderedMap<LocalCurrencyType, List<LocalCurrencySpriteLookUp>> localCurrencyLookUp;  // by rising amounts
    List<Color> difficultyColors;
    Color defaultChapterBgColor = Color::White(), defaultChapterBackgroundColor = Color::White();
    std::string defaultChapterBackground, defaultChapterCityImage;  // addresses
    OrderedMap<std::string, std::string> countryFlags;              // addresses by country code
    OrderedMap<int, Ref<Sprite>> platformIcons;
    OrderedMap<bool, OnlineStatusUIElements> onlineStatusDictionary;
    OrderedMap<Rank, RankDetails> rankBadges;
    OrderedMap<InGameBonusType, InGameBonusUIElements> inGameBonusTypeDict;
    InGameBonusUIElements masteryStarRewardUIElements;
    List<std::string> loadingBackgroundList;  // addresses
    OrderedMap<MultiplayerInGameNotification::NotificationType, MultiplayerInGameNotification> inGameMPNotificationsDict;
    OrderedMap<InGameNotification::Type, Ref<Sprite>> notificationTypeSprites;

    const std::string& GetCountryFlag(const std::string& countryCode) const;  // that of "ROTW" for an unknown one
    Color GetDifficultyColor(int difficulty) const { return difficultyColors[static_cast<size_t>(difficulty)]; }
    std::string GetLocalCurrencySprite(LocalCurrencyType type, double amount) const;  // empty when the amount is too small
};

class UpgradeUIElementsConstantsHolder_SO : public DataAsset {
public:
    static const Ref<UpgradeUIElementsConstantsHolder_SO>& Instance();

    OrderedMap<CarUpgradeType, UIElementConstants> performancePartUIElementDict;
    OrderedMap<CarUpgradeType, List<UpgradeUIElementConstants>> upgradeTypeUIDict;  // the second one is for electric cars

    // The translated name, and the address of the stage's picture.
    std::pair<std::string, std::string> GetUpgradeTypeInfo(CarUpgradeType type, bool isElectric, int stage) const;
};
