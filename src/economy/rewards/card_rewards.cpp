#include "economy/rewards/card_rewards.h"

#include "economy/cards/card_pack.h"
#include "engine/storage/encoding.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(CardReward) { FIELD(card); }
DESCRIBE(CardPackReward) { FIELD(cardPack); }
[[maybe_unused]] static const Kinds& cardRewardKinds =
    Kinds::Of<Reward_Base>().By({"l"}).Add<CardReward>({0}).Add<CardPackReward>({1});

namespace {

bool IsCardOfCar(const Ref<Card>& card, const Ref<CarDatabase_SO>& car) {
    const auto carCard = card.As<CarCard>();
    return carCard && carCard->cardObject == car;
}

}  // namespace

List<Ref<Object>> CardReward::GiveReward(const AnalyticItemSource& source) {
    const auto given = VirtualCard::Resolve(card);
    if (!given) return {};
    given->OnCardEarned(source);
    return {given};
}

bool CardReward::CheckCarRewardIsExist(const Ref<CarDatabase_SO>& car) const { return IsCardOfCar(card, car); }
std::string CardReward::ToText() const { return Reward_Base::ToText() + ":[Card]:" + card->ToText(); }

List<Ref<Object>> CardPackReward::GiveReward(const AnalyticItemSource& source) {
    List<Ref<Object>> given;
    for (const auto& drawn : cardPack->OpenPack())
        for (const auto& card : New<CardReward>(drawn)->GiveReward(source)) given.push_back(card);
    return given;
}

List<Ref<Object>> CardPackReward::GetGuaranteedRewards() const {
    List<Ref<Object>> cards;
    for (const auto& [card, isCertain] : GetPossibleCards())
        if (isCertain) cards.push_back(card);
    return cards;
}

List<CardType> CardPackReward::GetGuaranteedRewardTypes() const {
    List<CardType> types;
    for (const auto& slot : cardPack->packContents)
        if (const auto random = slot.As<RandomPackContent>(); !random || random->probabilityArray.Contains(100.f))
            types.push_back(slot->GetCard()->CardType());
    return types;
}

bool CardPackReward::CheckCarRewardIsExist(const Ref<CarDatabase_SO>& car) const {
    return std::ranges::any_of(GetPossibleCards(), [&](const std::pair<Ref<Object>, bool>& possible) {
        return !possible.second && IsCardOfCar(possible.first.As<Card>(), car);
    });
}

List<std::pair<Ref<Object>, bool>> CardPackReward::GetPossibleCards() const {
    List<std::pair<Ref<Object>, bool>> cards;
    for (const auto& slot : cardPack->packContents) {
        const auto random = slot.As<RandomPackContent>();
        for (const auto& card : random ? random->GetAllCards() : List<Ref<Card>>{slot->GetCard()})
            cards.emplace_back(card, !random);
    }
    return cards;
}

std::string CardPackReward::Name() const { return LocalizationHelper::GetTranslation("PACK"); }
std::string CardPackReward::ToText() const { return Format("{0}:[PackName:\"{1}\"]", Reward_Base::ToText(), cardPack->name); }

double FuelIn(const Ref<Reward_Base>& reward) {
    const auto ofCard = reward.As<CardReward>();
    const auto amount = ofCard ? ofCard->card.As<LocalCurrencyCard>() : nullptr;
    return amount && amount->localCurrencyType == LocalCurrencyType::FUEL ? amount->CardObject() : 0;
}

std::string RewardJsonHelper::SerializeObjectWithBase64(const Object& value) { return ToBase64(ToJson(value, Dialect::Save)); }
Json RewardJsonHelper::Decode(std::string_view text) { return Json::Parse(FromBase64(text)); }
