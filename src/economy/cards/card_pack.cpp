#include "economy/cards/card_pack.h"

#include "economy/store/store_variables.h"
#include "foundation/helpers/random_helper.h"

DESCRIBE(GuaranteedPackContent) { FIELD(card); }
DESCRIBE(RandomPackContent) {
    FIELD(poolDict);
    FIELD(probabilityArray);
}
DESCRIBE(CardPack) {
    FIELD(packSprite);
    FIELD(packContents);
}

namespace {

float ShareAt(const List<float>& percentages, int index) { return index < percentages.Count() ? percentages[index] / 100 : 0; }

}  // namespace

std::string GuaranteedPackContent::ToText() const { return "[GuaranteedPackContent]:" + card->ToText(); }

RandomPackContent::RandomPackContent() {
    const List<Ref<CardPool>> pools{New<CarCardPool>(),       New<CustomizationItemCardPool>(), New<PerformancePartPool>(),
                                    New<LocalCurrencyPool>(), New<VirtualCardPool>(),           New<AvatarCardPool>(),
                                    New<AvatarFrameCardPool>(), New<DecalCardPool>()};
    for (const auto& pool : pools) poolDict[pool->CardType()] = pool;
}

Ref<Card> RandomPackContent::GetCard() const {
    return poolDict.At(static_cast<CardType>(PackOpenHelper::GetRandomIndex(probabilityArray)))->GetCard();
}

List<Ref<Card>> RandomPackContent::GetAllCards() const {
    List<Ref<Card>> all;
    for (const auto& [type, pool] : poolDict)
        for (const auto& card : pool->GetAllCards()) all.push_back(card);
    return all;
}

List<PackContent_Base::Chance> RandomPackContent::Chances() const {
    List<Chance> chances;
    for (const auto& [type, pool] : poolDict)
        for (int subCategory = 0; subCategory < pool->probabilityArray.Count(); ++subCategory) {
            const float share = ShareAt(probabilityArray, static_cast<int>(type)) * ShareAt(pool->probabilityArray, subCategory);
            const auto cards = pool->GetAllCardsAtArrayIndex(subCategory);
            float weights = 0;
            for (const auto& card : cards) weights += card->probabilityFactor;
            for (const auto& card : cards)
                if (share > 0 && card->probabilityFactor > 0) chances.push_back({card, share * card->probabilityFactor / weights});
        }
    return chances;
}

std::string RandomPackContent::ToText() const {
    std::string cards;
    for (const auto& [card, share] : Chances())
        cards += Format("[CardStart]:[CardProbability:{0:F2}]:{1}:[CardEnd]", share * 100, card->ToText());
    return "[RandomPackContent]:[CardsStart]:" + cards + ":[CardsEnd]";
}

List<Ref<Card>> CardPack::OpenPack() const {
    const BorrowedRandom borrowed;
    StoreVariables_SO::Instance()->UpdatePackOpenSeedAndSetSeed();
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();  // or the next start would draw the same cards again
    List<Ref<Card>> cards;
    for (const auto& slot : packContents) cards.push_back(slot->GetCard());
    return cards;
}

std::string CardPack::ToText() const {
    std::string slots;
    for (const auto& slot : packContents) slots += "[PackContentStart]" + slot->ToText() + "[PackContentEnd]";
    return Format("[CardPack]:[CardPackName:\"{0}\"]:[ContentCount:{1}]:{2}", name, packContents.Count(), slots);
}
