// Cards of one type to draw from: first a sub-category by its chance, then one of its cards by their weights.
#pragma once

#include "economy/cards/card.h"
#include "engine/core/list.h"

class PackOpenHelper {
public:
    // The first with a chance whose running sum reaches a draw from 0 to 100. Where they sum up to less, the last such.
    static int GetRandomIndex(const List<float>& percentages);
    static Ref<Card> GetRandomCard(const List<Ref<Card>>& cards);  // empty when there are none
};

class CardPool : public Object {
public:
    List<float> probabilityArray;  // percent, by the number of the sub-category
    List<Ref<Card>> cards;         // each belongs to the sub-category that GetEnumOfObject tells

    virtual ::CardType CardType() const = 0;
    virtual int GetEnumOfObject(const Card& card) const = 0;
    virtual Ref<Card> GetCard() const;  // throws when the sub-category that is drawn has none
    List<Ref<Card>> GetAllCards() const;
    List<Ref<Card>> GetAllCardsAtArrayIndex(int index) const;
};

template <CardType type, class Kind>
class CardPoolOf : public CardPool {
public:
    ::CardType CardType() const override { return type; }
    int GetEnumOfObject(const Card& card) const override { return SubCategoryOf(dynamic_cast<const Kind&>(card)); }
};

int SubCategoryOf(const CarCard& card);                // the car's class
int SubCategoryOf(const PerformancePartCard& card);    // its rarity
int SubCategoryOf(const CustomizationItemCard& card);  // its type
int SubCategoryOf(const LocalCurrencyCard& card);      // its currency
int SubCategoryOf(const VirtualCard& card);            // its type
int SubCategoryOf(const AvatarCard& card);             // its rarity
int SubCategoryOf(const AvatarFrameCard& card);        // its rarity
int SubCategoryOf(const DecalCard& card);              // all are common

class CarCardPool : public CardPoolOf<CardType::CAR, CarCard> {};
class PerformancePartPool : public CardPoolOf<CardType::PERFORMANCE_PART, PerformancePartCard> {};
class CustomizationItemCardPool : public CardPoolOf<CardType::CUSTOMIZATION_ITEM, CustomizationItemCard> {};
class LocalCurrencyPool : public CardPoolOf<CardType::LOCAL_CURRENCY, LocalCurrencyCard> {};
class AvatarCardPool : public CardPoolOf<CardType::AVATAR_CARD, AvatarCard> {};
class AvatarFrameCardPool : public CardPoolOf<CardType::AVATAR_FRAME_CARD, AvatarFrameCard> {};
class DecalCardPool : public CardPoolOf<CardType::DECAL_CARD, DecalCard> {};

class VirtualCardPool : public CardPoolOf<CardType::VIRTUAL_CARD, VirtualCard> {
public:
    Ref<Card> fallBackCard;  // when the drawn one stands for none
    Ref<Card> GetCard() const override;
};
