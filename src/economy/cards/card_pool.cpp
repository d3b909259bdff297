#include "economy/cards/card_pool.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "cars/upgrades/performance_parts.h"
#include "engine/math/random.h"

DESCRIBE(CardPool) {
    FIELD(probabilityArray);
    FIELD(cards);
}
DESCRIBE(CarCardPool) {}
DESCRIBE(PerformancePartPool) {}
DESCRIBE(CustomizationItemCardPool) {}
DESCRIBE(LocalCurrencyPool) {}
DESCRIBE(AvatarCardPool) {}
DESCRIBE(AvatarFrameCardPool) {}
DESCRIBE(DecalCardPool) {}
DESCRIBE(VirtualCardPool) { FIELD(fallBackCard).MayBeEmpty(); }

namespace {

// Only what has a weight can be drawn; the last of those takes what the weights leave of the total.
int DrawByWeight(const List<float>& weights, float total) {
    float left = Random::Range(0.f, total);
    int drawn = 0;
    for (int i = 0; i < weights.Count(); ++i) {
        if (weights[i] <= 0) continue;
        drawn = i;
        left -= weights[i];
        if (left <= 0) break;
    }
    return drawn;
}

}  // namespace

int PackOpenHelper::GetRandomIndex(const List<float>& percentages) { return DrawByWeight(percentages, 100); }

Ref<Card> PackOpenHelper::GetRandomCard(const List<Ref<Card>>& cards) {
    if (cards.empty()) return {};
    List<float> weights;
    float total = 0;
    for (const auto& card : cards) total += weights.emplace_back(card->probabilityFactor);
    return cards[DrawByWeight(weights, total)];
}

Ref<Card> CardPool::GetCard() const {
    const int subCategory = PackOpenHelper::GetRandomIndex(probabilityArray);
    if (auto card = PackOpenHelper::GetRandomCard(GetAllCardsAtArrayIndex(subCategory))) return card;
    throw std::logic_error(Format("a pool of {0} has no card in its sub-category {1}", CardType(), subCategory));
}

List<Ref<Card>> CardPool::GetAllCards() const {
    List<Ref<Card>> all = cards;
    std::ranges::stable_sort(all, {}, [this](const Ref<Card>& card) { return GetEnumOfObject(*card); });
    return all;
}

List<Ref<Card>> CardPool::GetAllCardsAtArrayIndex(int index) const {
    List<Ref<Card>> filed = cards;
    std::erase_if(filed, [&](const Ref<Card>& card) { return GetEnumOfObject(*card) != index; });
    return filed;
}

Ref<Card> VirtualCardPool::GetCard() const {
    const auto card = VirtualCard::Resolve(CardPool::GetCard());
    return card ? card : fallBackCard;
}

int SubCategoryOf(const CarCard& card) { return static_cast<int>(card.cardObject->CarClass()); }
int SubCategoryOf(const PerformancePartCard& card) { return static_cast<int>(card.cardObject->rarity); }
int SubCategoryOf(const LocalCurrencyCard& card) { return static_cast<int>(card.localCurrencyType); }
int SubCategoryOf(const VirtualCard& card) { return static_cast<int>(card.cardObject->VirtualCardType()); }
int SubCategoryOf(const AvatarCard& card) { return static_cast<int>(card.cardObject->rarity); }
int SubCategoryOf(const AvatarFrameCard& card) { return static_cast<int>(card.cardObject->rarity); }
int SubCategoryOf(const DecalCard&) { return static_cast<int>(Rarity::Common); }
int SubCategoryOf(const CustomizationItemCard& card) {
    return static_cast<int>(card.cardObject->customizationItemProperties->customizationType);
}
