#pragma once

#include "economy/cards/card_pool.h"
#include "engine/assets/asset.h"

enum class PackContentType { RandomPackContent, GuaranteedPackContent };

// One slot of a pack.
class PackContent_Base : public Object {
public:
    struct Chance {
        Ref<Card> card;
        float share = 0;  // 0 to 1
    };
    virtual Ref<Card> GetCard() const = 0;
    virtual PackContentType Type() const = 0;
    virtual List<Chance> Chances() const = 0;  // of all cards that can come out of it
    virtual std::string ToText() const = 0;    // for logs
};

class GuaranteedPackContent : public PackContent_Base {
public:
    explicit GuaranteedPackContent(Ref<Card> card = {}) : card(std::move(card)) {}

    Ref<Card> card;

    Ref<Card> GetCard() const override { return card; }
    PackContentType Type() const override { return PackContentType::GuaranteedPackContent; }
    List<Chance> Chances() const override { return {{card, 1}}; }
    std::string ToText() const override;
};

class RandomPackContent : public PackContent_Base {
public:
    RandomPackContent();  // with an empty pool for each type

    OrderedMap<CardType, Ref<CardPool>> poolDict;
    List<float> probabilityArray;  // percent, by the number of the type

    List<Ref<Card>> GetAllCards() const;  // whatever their chance
    Ref<Card> GetCard() const override;
    PackContentType Type() const override { return PackContentType::RandomPackContent; }
    List<Chance> Chances() const override;
    std::string ToText() const override;
};

class CardPack : public DataAsset {
public:
    std::string packSprite;  // an address
    List<Ref<PackContent_Base>> packContents;

    // A card for each slot. The draws come from the saved seed, which moves on; the generator of chance is left as it was.
    List<Ref<Card>> OpenPack() const;
    std::string ToText() const;  // for logs
};
