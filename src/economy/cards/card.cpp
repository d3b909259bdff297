#include "economy/cards/card.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/performance_parts.h"
#include "engine/text/translations.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/global_constants_holder.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE_ENUM(CardType, CAR, PERFORMANCE_PART, CUSTOMIZATION_ITEM, LOCAL_CURRENCY, VIRTUAL_CARD, AVATAR_CARD, AVATAR_FRAME_CARD,
              DECAL_CARD);
DESCRIBE_ENUM(CarCardCountType, NORMAL, GIVE_BY_UNLOCK, GIVE_BY_STAR_UP_1, GIVE_BY_STAR_UP_2, GIVE_BY_STAR_UP_1_PLUS_UNLOCK,
              GIVE_BY_STAR_UP_2_PLUS_ONE_AND_UNLOCK);
DESCRIBE_ENUM(VirtualCardType, ACTIVE_CAR_DATABASE, ACTIVE_CAR_CUSTOMIZATION_ITEM, GARAGE_CAR_CUSTOMIZATION_ITEM);
DESCRIBE(Card) {
    FIELD(count);
    FIELD(probabilityFactor);
    FIELD(isFeaturedItem);
}
DESCRIBE(CarCard) {
    FIELD(cardObject);
    FIELD(carCardCountType);
}
DESCRIBE(PerformancePartCard) { FIELD(cardObject); }
DESCRIBE(CustomizationItemCard) {
    FIELD(cardObject);
    FIELD(car);
}
DESCRIBE(LocalCurrencyCard) {
    FIELD(cardObject);
    FIELD(localCurrencyType);
    FIELD(isLookUp);
    FIELD(_isLookUpFactor);
}
DESCRIBE(AvatarCard) { FIELD(cardObject); }
DESCRIBE(AvatarFrameCard) { FIELD(cardObject); }
DESCRIBE(DecalCard) { FIELD(cardObject); }
DESCRIBE(VirtualCard) { FIELD(cardObject); }

namespace {

std::string TranslatedName(auto enumerator) { return LocalizationHelper::GetTranslation(EnumName(enumerator)); }
CustomizationType TypeOfItem(const CustomizationItem& item) { return item.customizationItemProperties->customizationType; }
const CustomizationItemInfo& InfoOf(const CustomizationItem& item) {
    return GlobalConstantsHolder_SO::Instance()->cartItemsDict.At(TypeOfItem(item));
}

}  // namespace

std::string Card::CardTypeName() const { return TranslatedName(CardType()); }

// --- cars ---

std::string CarCard::IconAtlasedSprite() const { return cardObject->CarDefaultThumbnail(); }
std::string CarCard::CarLargeImage() const { return cardObject->CarLargeImage(); }
std::string CarCard::Name() const { return cardObject->CarManufacturerName(); }
std::string CarCard::ModelName() const { return CarSystemConstantsHolder_SO::Instance()->GetModelName(cardObject->CarModel()); }

void CarCard::OnCardEarned(const AnalyticItemSource&) {
    if (!cardObject || cardObject->IsUnlocked()) return;
    cardObject->UnlockDirect();
    Quenbrel::CarSystem::EventManager::UnlockCar(cardObject);
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
    if (auto analytics = AnalyticsManager::Instance())
        analytics->LogCarUnlocked(cardObject->id, EnumName(cardObject->CarClass()), "reward", std::nan(""), {});
}

std::string CarCard::ToText() const {
    return Format("[CarCard]:[Count:{0}]:[Id:{1}]:[Name:\"{2}-{3}\"]:[CarClass:{4}]:[Rarity:{5}]:[UnlockType:{6}]", Count(),
                  cardObject->id, ModelName(), Name(), cardObject->CarClass(), cardObject->carModelSO->rarity, carCardCountType);
}

// --- parts ---

std::string PerformancePartCard::Name() const { return TranslatedName(cardObject->relatedUpgradeType); }

std::string PerformancePartCard::ModelName() const {
    return CarSystemConstantsHolder_SO::Instance()->GetManufacturerName(cardObject->carManufacturer);
}

void PerformancePartCard::OnCardEarned(const AnalyticItemSource&) {
    cardObject->IncreaseTotalCount(Count());
    AllPerformanceParts_SO::Instance()->SaveAtEndOfTheFrame();
}

std::string PerformancePartCard::ToText() const {
    return Format("[PerformancePartCard]:[Count:{0}]:[Manufacturer:\"{1}\"]:[UpgradeType:{2}]:[Rarity:{3}]:[CarClass:{4}]", Count(),
                  ModelName(), cardObject->relatedUpgradeType, cardObject->rarity, cardObject->carClass);
}

// --- looks ---

Ref<CustomizationItem> CustomizationItemCard::CardObject() const {
    if (const auto* group = car->customizationGroupDict.Find(TypeOfItem(*cardObject)))
        for (const auto& item : (*group)->itemList)
            if (item->Equals(cardObject)) return item;
    return {};
}

Ref<Sprite> CustomizationItemCard::Icon() const { return InfoOf(*cardObject).icon; }
std::string CustomizationItemCard::Name() const { return InfoOf(*cardObject).LocalizedInfo(); }
std::string CustomizationItemCard::ModelName() const { return car->GetDisplayName(); }

void CustomizationItemCard::OnCardEarned(const AnalyticItemSource&) {
    CardObject()->lockStatus = LockStatus::Unlocked;
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
}

std::string CustomizationItemCard::ToText() const {
    return Format("[CustomizationItemCard]:[Id:{0}]:[CarId:{1}]:[CarName:\"{2}-{3}\"]:[CustomizationType:{4}]:"
                  "[CustomizationName:\"{5}\"]",
                  cardObject->ID(), car->id, ModelName(), Name(), TypeOfItem(*cardObject),
                  cardObject->customizationItemProperties->name);
}

std::string DecalCard::Name() const { return LocalizationHelper::GetTranslation("CUSTOMIZATION/DECAL"); }
std::string DecalCard::CardTypeName() const { return TranslatedName(::CardType::CUSTOMIZATION_ITEM); }

void DecalCard::OnCardEarned(const AnalyticItemSource&) {
    cardObject->lockStatus = LockStatus::Unlocked;
    All_Decals_SO::Instance()->SaveAtEndOfTheFrame();
}

std::string DecalCard::ToText() const {
    return Format("[DecalCard]:[Id:{0}]:[Id:{0}]:[DecalType:{1}]", cardObject->id, cardObject->decalType);
}

// --- currencies ---

double LocalCurrencyCard::CardObject() const { return isLookUp ? RoundHalfEven(_isLookUpFactor * 1000.f) : cardObject; }

std::string LocalCurrencyCard::IconAtlasedSprite() const {
    return UIElementsConstantsHolder_SO::Instance()->GetLocalCurrencySprite(localCurrencyType, CardObject());
}

std::string LocalCurrencyCard::Name() const { return CurrencyStringConverter::ToCurrencyWithIcon(CardObject(), localCurrencyType); }
std::string LocalCurrencyCard::CardTypeName() const { return TranslatedName(localCurrencyType); }

void LocalCurrencyCard::OnCardEarned(const AnalyticItemSource& source) {
    LocalCurrencyManager_SO::Instance()->Add(localCurrencyType, CardObject() * Count(), source);
}

std::string LocalCurrencyCard::ToText() const {
    return Format("[LocalCurrencyCard]:[Count:{0}]:[CurrencyType:{1}]:[Amount:{2}]:[TotalAmount:{3}]", Count(), localCurrencyType,
                  CardObject(), CardObject() * Count());
}

// --- the player's picture ---

std::string AvatarCard::Name() const { return cardObject->itemName; }
std::string AvatarCard::CardTypeName() const { return LocalizationHelper::GetTranslation("AVATAR/AVATAR"); }
std::string AvatarCard::ToText() const { return Format("[AvatarCard]:[Id:{0}][Name:\"{1}\"]", cardObject->id, Name()); }

void AvatarCard::OnCardEarned(const AnalyticItemSource&) {
    cardObject->LockStatus = LockStatus::Unlocked;
    AllUserProfileAvatars_SO::Instance()->SaveAtEndOfTheFrame();
}

std::string AvatarFrameCard::Name() const { return Translations::OfName("FRAME NAME", cardObject->itemName); }
std::string AvatarFrameCard::CardTypeName() const { return LocalizationHelper::GetTranslation("AVATAR/AVATAR FRAME"); }
std::string AvatarFrameCard::ToText() const { return Format("[AvatarFrameCard]:[Id:{0}][Name:\"{1}\"]", cardObject->id, Name()); }

void AvatarFrameCard::OnCardEarned(const AnalyticItemSource&) {
    cardObject->LockStatus = LockStatus::Unlocked;
    AllUserProfileAvatarFrames_SO::Instance()->SaveAtEndOfTheFrame();
}

// --- placeholders ---

Ref<Card> VirtualCard::Resolve(const Ref<Card>& card) {
    const auto placeholder = card.As<VirtualCard>();
    return placeholder ? placeholder->cardObject->GetDynamicCard() : card;
}

std::string VirtualCard::ToText() const {
    const auto dynamic = cardObject->GetDynamicCard();
    return Format("[VirtualCard]:[VirtualCardType:{0}]:[Count:{1}]:{2}", cardObject->VirtualCardType(), Count(),
                  dynamic ? dynamic->ToText() : "");
}
