// A pack in short: its random slots draw from whatever the catalogues of parts, decals, avatars and frames hold.
//
//     { "kind": "PackPlan", "sure": ["2500 cash"], "slots": [{ "count": 2, "types": { "DECAL_CARD": 100 } }] }
#include "cars/catalogue/profile_avatars.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/performance_parts.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/card_rewards.h"
#include "engine/assets/recipe.h"

struct PackSlotPlan {
    int count = 1;
    OrderedMap<CardType, float> types;    // percent
    List<float> rarities{60, 28, 10, 2};  // percent; those of which a type has no card go to the others
    std::optional<CarClass> partClass;    // none: any
};

class PackPlan : public Recipe {
public:
    std::string packSprite;
    List<Ref<Reward_Base>> sure;  // cards
    List<PackSlotPlan> slots;

protected:
    Ref<Object> Make() override;
};

DESCRIBE(PackSlotPlan) {
    FIELD(count);
    FIELD(types);
    FIELD(rarities);
    FIELD(partClass);
}
DESCRIBE(PackPlan) {
    FIELD(packSprite);
    FIELD(sure);
    FIELD(slots);
}

namespace {

template <class Kind, class Thing, class Fits>
List<Ref<Card>> CardsOfThose(const List<Ref<Thing>>& things, Fits fits) {
    List<Ref<Card>> cards;
    for (const auto& thing : things)
        if (fits(*thing)) cards.push_back(New<Kind>(thing));
    return cards;
}

List<Ref<Card>> CardsOfType(CardType type, const PackSlotPlan& slot) {
    // Bosses give their faces only to who beats them, and everybody may choose the common ones.
    const auto isFaceToWin = [](const UserProfileAvatar& face) {
        return face.rarity != Rarity::Common && face.category != AvatarCategories::Boss;
    };
    const auto isFrameToWin = [](const UserProfileAvatarFrame& frame) { return frame.id != "0"; };
    const auto isOfClass = [&](const PerformancePart& part) { return part.carClass == slot.partClass.value_or(part.carClass); };
    switch (type) {
        case CardType::PERFORMANCE_PART:
            return CardsOfThose<PerformancePartCard>(AllPerformanceParts_SO::Instance()->items, isOfClass);
        case CardType::AVATAR_CARD: return CardsOfThose<AvatarCard>(AllUserProfileAvatars_SO::Instance()->items, isFaceToWin);
        case CardType::AVATAR_FRAME_CARD:
            return CardsOfThose<AvatarFrameCard>(AllUserProfileAvatarFrames_SO::Instance()->items, isFrameToWin);
        case CardType::DECAL_CARD:
            return CardsOfThose<DecalCard>(All_Decals_SO::Instance()->items, [](const Decal_SO&) { return true; });
        default: throw ContentError(Format("a pack's plan cannot draw cards of the type {0}", type));
    }
}

// Tells whether any was left.
bool ScaleToHundred(List<float>& percentages) {
    float sum = 0;
    for (float percent : percentages) sum += percent;
    for (float& percent : percentages) percent *= sum > 0 ? 100 / sum : 0;
    return sum > 0;
}

Ref<PackContent_Base> MakeSlot(const PackSlotPlan& plan) {
    auto slot = New<RandomPackContent>();
    slot->probabilityArray.resize(EnumValues<CardType>().size());
    for (const auto& [type, percent] : plan.types) {
        CardPool& pool = *slot->poolDict.At(type);
        pool.cards = CardsOfType(type, plan);
        pool.probabilityArray = plan.rarities;
        for (int rarity = 0; rarity < plan.rarities.Count(); ++rarity)
            if (pool.GetAllCardsAtArrayIndex(rarity).empty()) pool.probabilityArray[rarity] = 0;
        if (ScaleToHundred(pool.probabilityArray)) slot->probabilityArray[static_cast<size_t>(type)] = percent;
    }
    return ScaleToHundred(slot->probabilityArray) ? slot : nullptr;
}

}  // namespace

Ref<Object> PackPlan::Make() {
    auto pack = New<CardPack>();
    pack->name = name;
    pack->packSprite = packSprite;
    for (const auto& reward : sure) pack->packContents.push_back(New<GuaranteedPackContent>(reward.As<CardReward>()->card));
    for (const PackSlotPlan& plan : slots)
        if (const auto slot = MakeSlot(plan))
            pack->packContents.insert(pack->packContents.end(), static_cast<size_t>(plan.count), slot);
    return pack;
}
