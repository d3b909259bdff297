// What rewards hand out: so many of something. Earning a card changes the player's progress at once.
#pragma once

#include <variant>

#include "engine/core/object.h"
#include "foundation/currency/analytic_item.h"

class CarDatabase_SO;
class CustomizationItem;
class Decal_SO;
class PerformancePart;
class Sprite;
class UserProfileAvatar;
class UserProfileAvatarFrame;

enum class CardType {
    CAR,
    PERFORMANCE_PART,
    CUSTOMIZATION_ITEM,
    LOCAL_CURRENCY,
    VIRTUAL_CARD,
    AVATAR_CARD,
    AVATAR_FRAME_CARD,
    DECAL_CARD
};
// What a car's card announces on the screen.
enum class CarCardCountType {
    NORMAL,
    GIVE_BY_UNLOCK,
    GIVE_BY_STAR_UP_1,
    GIVE_BY_STAR_UP_2,
    GIVE_BY_STAR_UP_1_PLUS_UNLOCK,
    GIVE_BY_STAR_UP_2_PLUS_ONE_AND_UNLOCK
};
enum class VirtualCardType { ACTIVE_CAR_DATABASE, ACTIVE_CAR_CUSTOMIZATION_ITEM, GARAGE_CAR_CUSTOMIZATION_ITEM };

class Card : public Object {
public:
    using Subject = std::variant<Ref<Object>, double>;  // a thing, or an amount

    int count = 1;
    float probabilityFactor = 1;  // its weight in a draw
    bool isFeaturedItem = false;

    void SetValues(int amount, float weight) {
        count = amount;
        probabilityFactor = weight;
    }

    virtual ::CardType CardType() const = 0;
    virtual std::string Name() const = 0;
    virtual std::string ModelName() const { return {}; }
    virtual std::string CardTypeName() const;
    virtual int Count() const { return count; }
    virtual Subject CardObjectRaw() const = 0;
    virtual void OnCardEarned(const AnalyticItemSource& source) = 0;
    virtual std::string ToText() const = 0;  // for logs
};

template <class T>
class CardOf : public Card {
public:
    explicit CardOf(Ref<T> thing = {}) : cardObject(std::move(thing)) {}

    Ref<T> cardObject;

    virtual Ref<T> CardObject() const { return cardObject; }
    Subject CardObjectRaw() const override { return Ref<Object>(CardObject().Any()); }
};

// Unlocks the car; one that is owned already gives nothing.
class CarCard : public CardOf<CarDatabase_SO> {
public:
    using CardOf::CardOf;
    CarCardCountType carCardCountType = CarCardCountType::NORMAL;

    std::string IconAtlasedSprite() const;  // addresses
    std::string CarLargeImage() const;
    ::CardType CardType() const override { return ::CardType::CAR; }
    std::string Name() const override;  // the maker's
    std::string ModelName() const override;
    int Count() const override { return 1; }
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

class PerformancePartCard : public CardOf<PerformancePart> {
public:
    using CardOf::CardOf;

    ::CardType CardType() const override { return ::CardType::PERFORMANCE_PART; }
    std::string Name() const override;       // of its line of upgrades
    std::string ModelName() const override;  // the maker's name
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

class CustomizationItemCard : public CardOf<CustomizationItem> {
public:
    CustomizationItemCard() = default;
    CustomizationItemCard(Ref<CarDatabase_SO> car, Ref<CustomizationItem> item) : CardOf(std::move(item)), car(std::move(car)) {}

    Ref<CarDatabase_SO> car;

    Ref<CustomizationItem> CardObject() const override;  // the car's own item that equals the stored one
    Ref<Sprite> Icon() const;
    ::CardType CardType() const override { return ::CardType::CUSTOMIZATION_ITEM; }
    std::string Name() const override;       // of the type of customization
    std::string ModelName() const override;  // the car's name
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

class LocalCurrencyCard : public Card {
public:
    LocalCurrencyCard() = default;
    LocalCurrencyCard(double amount, LocalCurrencyType type) : cardObject(amount), localCurrencyType(type) {}

    double cardObject = 100;  // the amount of one card
    LocalCurrencyType localCurrencyType = LocalCurrencyType::CASH;
    bool isLookUp = false;  // the amount is a thousand times the factor instead
    float _isLookUpFactor = 1;

    double CardObject() const;
    std::string IconAtlasedSprite() const;  // an address
    ::CardType CardType() const override { return ::CardType::LOCAL_CURRENCY; }
    std::string Name() const override;  // icon and amount
    std::string CardTypeName() const override;
    Subject CardObjectRaw() const override { return CardObject(); }
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

class AvatarCard : public CardOf<UserProfileAvatar> {
public:
    using CardOf::CardOf;

    ::CardType CardType() const override { return ::CardType::AVATAR_CARD; }
    std::string Name() const override;
    std::string CardTypeName() const override;
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

class AvatarFrameCard : public CardOf<UserProfileAvatarFrame> {
public:
    using CardOf::CardOf;

    ::CardType CardType() const override { return ::CardType::AVATAR_FRAME_CARD; }
    std::string Name() const override;
    std::string CardTypeName() const override;
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

class DecalCard : public CardOf<Decal_SO> {
public:
    using CardOf::CardOf;

    ::CardType CardType() const override { return ::CardType::DECAL_CARD; }
    std::string Name() const override;
    std::string CardTypeName() const override;
    void OnCardEarned(const AnalyticItemSource& source) override;
    std::string ToText() const override;
};

// Names, when it is asked, the card that it stands for at that moment.
class VirtualCardObjectBase : public Object {
public:
    virtual ::VirtualCardType VirtualCardType() const = 0;
    virtual Ref<Card> GetDynamicCard() const = 0;  // may be empty
};

class VirtualCard : public CardOf<VirtualCardObjectBase> {
public:
    using CardOf::CardOf;

    static Ref<Card> Resolve(const Ref<Card>& card);  // what a virtual card stands for; any other as it is

    ::CardType CardType() const override { return ::CardType::VIRTUAL_CARD; }
    std::string Name() const override { return {}; }
    void OnCardEarned(const AnalyticItemSource&) override {}
    std::string ToText() const override;
};
