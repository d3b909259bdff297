// The rewards that give cards.
#pragma once

#include "economy/cards/card.h"
#include "foundation/currency/reward.h"

class CardPack;

class CardReward : public Reward_Base {
public:
    explicit CardReward(Ref<Card> card = {}) : card(std::move(card)) {}

    Ref<Card> card;

    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    List<Ref<Object>> GetGuaranteedRewards() const override { return {card}; }
    List<CardType> GetGuaranteedRewardTypes() const override { return {}; }
    bool CheckCarRewardIsExist(const Ref<CarDatabase_SO>& car) const override;
    List<std::pair<Ref<Object>, bool>> GetPossibleCards() const override { return {{card, true}}; }
    std::string Name() const override { return card->Name(); }
    ::RewardType RewardType() const override { return ::RewardType::CardReward; }
    std::string ToText() const override;
};

class CardPackReward : public Reward_Base {
public:
    explicit CardPackReward(Ref<CardPack> pack = {}) : cardPack(std::move(pack)) {}

    Ref<CardPack> cardPack;

    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    List<Ref<Object>> GetGuaranteedRewards() const override;
    List<CardType> GetGuaranteedRewardTypes() const override;
    bool CheckCarRewardIsExist(const Ref<CarDatabase_SO>& car) const override;  // in a random slot
    List<std::pair<Ref<Object>, bool>> GetPossibleCards() const override;
    std::string Name() const override;
    ::RewardType RewardType() const override { return ::RewardType::PackReward; }
    std::string ToText() const override;
};

double FuelIn(const Ref<Reward_Base>& reward);  // 0 for one that gives anything else

// Things in the form in which they are saved, as Base64.
class RewardJsonHelper {
public:
    static std::string SerializeObjectWithBase64(const Object& value);
    template <class T>
    static Ref<T> DeSerializeObjectWithBase64(std::string_view text) {
        Ref<T> value;
        Reading by{Dialect::Save};
        TypeOf<Ref<T>>().Read(&value, Decode(text), by);
        return value;
    }

private:
    static Json Decode(std::string_view text);
};
