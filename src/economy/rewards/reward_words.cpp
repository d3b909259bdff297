// Rewards from the few words in which content names them.
#include <sstream>

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/performance_parts.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/card_rewards.h"
#include "foundation/currency/currency.h"

namespace {

template <class Kind, class Thing>
Ref<Card> CardIfThere(const Ref<Thing>& thing) {
    return thing ? New<Kind>(thing) : nullptr;
}

Ref<Card> CarCardOf(const std::string& name) {
    const auto card = CardIfThere<CarCard>(Assets::Load<CarDatabase_SO>(name)).As<CarCard>();
    if (card) card->carCardCountType = CarCardCountType::GIVE_BY_UNLOCK;
    return card;
}

Ref<Card> OptionCardOf(CustomizationType type, const std::string& id, const std::string& carName) {
    const auto car = Assets::Load<CarDatabase_SO>(carName);
    const auto* group = car ? car->customizationGroupDict.Find(type) : nullptr;
    const auto item = group ? (*group)->GetCustomizationItemById(id) : nullptr;
    return item ? New<CustomizationItemCard>(car, item) : nullptr;
}

Ref<Card> CardFromWords(std::string_view words) {
    std::string kind, id, on, car;
    std::istringstream{std::string(words)} >> kind >> id >> on >> car;
    if (kind == "car") return CarCardOf(id);
    if (kind == "part") return CardIfThere<PerformancePartCard>(AllPerformanceParts_SO::Instance()->FindItemById(id));
    if (kind == "avatar") return CardIfThere<AvatarCard>(AllUserProfileAvatars_SO::Instance()->FindItemById(id));
    if (kind == "frame") return CardIfThere<AvatarFrameCard>(AllUserProfileAvatarFrames_SO::Instance()->FindItemById(id));
    if (kind == "decal") return CardIfThere<DecalCard>(All_Decals_SO::Instance()->FindItemById(id));
    if (const auto type = EnumValue<CustomizationType>(kind)) return OptionCardOf(*type, id, car);
    if (!std::isdigit(static_cast<unsigned char>(kind[0]))) return {};
    const auto amount = Currency::FromWords(words).As<LocalCurrencyBase>();
    return New<LocalCurrencyCard>(amount->price, amount->LocalCurrencyType());
}

}  // namespace

Ref<Reward_Base> Reward_Base::FromWords(std::string_view words) {
    constexpr std::string_view kPack = "pack ";
    if (words.starts_with(kPack)) {
        if (const auto pack = Assets::Load<CardPack>(words.substr(kPack.size()))) return New<CardPackReward>(pack);
    } else if (const ClassTable* kind = ClassTable::ByName(words); kind && kind->IsA(typeid(Reward_Base))) {
        return kind->Make().As<Reward_Base>();
    } else if (const auto card = CardFromWords(words)) {
        return New<CardReward>(card);
    }
    throw std::invalid_argument(Format("\"{0}\" is no reward", words));
}
