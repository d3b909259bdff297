// What the player gets: cards, packs, fuel and the rest, each with a kind of its own.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/helpers/reference_or_words.h"

class CarDatabase_SO;
enum class CardType;

class Reward_Base : public Object {
public:
    // As content names one in short: "500 cash", "car Fennet", "pack StylePack", "part Part_D_Brakes_Rare", "avatar 3", "frame 2",
    // "decal flames_1", "Rim 4 on Wick", or the name of a class. Throws std::invalid_argument for what names none.
    static Ref<Reward_Base> FromWords(std::string_view words);

    // Grants it, and answers the cards that came out.
    virtual List<Ref<Object>> GiveReward(const AnalyticItemSource& source) = 0;
    virtual List<Ref<Object>> GetGuaranteedRewards() const = 0;
    virtual List<CardType> GetGuaranteedRewardTypes() const = 0;
    virtual bool CheckCarRewardIsExist(const Ref<CarDatabase_SO>& car) const = 0;  // whether it can give that car
    virtual List<std::pair<Ref<Object>, bool>> GetPossibleCards() const = 0;       // true: for certain
    virtual std::string Name() const = 0;
    virtual ::RewardType RewardType() const = 0;
    virtual std::string ToText() const;  // for logs
};

// Grants one of several rewards: a failure is logged and gives no answer, so that the others can still be granted.
std::optional<List<Ref<Object>>> TryGiveReward(const Ref<Reward_Base>& reward, const AnalyticItemSource& source);

template <>
struct ValueTypeOf<Ref<Reward_Base>> { using Type = ReferenceOrWords<Reward_Base>; };

// A reward that may come.
class PotentialReward : public Object {
public:
    PotentialReward() = default;
    PotentialReward(Ref<Reward_Base> reward, float probability, bool claimed)
        : reward(std::move(reward)), Probability(probability), IsClaimedBefore(claimed) {}

    Ref<Reward_Base> reward;
    float Probability = 0;  // in percent
    bool IsClaimedBefore = false;

    const Ref<Reward_Base>& Reward() const { return reward; }
    bool IsRewardReady() const;  // draws anew each time; never when it was claimed before
};
