#include "cars/looks/random_looks.h"

#include "cars/catalogue/car_database.h"
#include "engine/math/random.h"

using RivalPools = AISelectedCustomizationItems_SO;

DESCRIBE(AISelectedCustomizationItems_SO) {
    FIELD(exclusiveItems);
    FIELD(catalogue).MayBeEmpty();
    FIELD(exclusiveIds);
}

namespace {

List<Ref<CustomizationItem>> CandidatesFor(CustomizationType type, const RivalPools& pools) {
    List<Ref<CustomizationItem>> candidates = pools.GetItems(type);
    if (type != CustomizationType::BodyColor) return candidates;
    for (const auto& taken : pools.SelectedBodyColors())
        std::erase_if(candidates, [&](const auto& item) { return item->Equals(taken); });
    return candidates;
}

}  // namespace

const Ref<RivalPools>& RivalPools::Instance() { return OnlyAsset<RivalPools>("AISelectedCustomizationItems_SO"); }

void RivalPools::OnLoaded() {
    for (const auto& [type, ids] : exclusiveIds)
        for (const auto& option : catalogue->options.At(type))
            if (ids.Contains(option->id)) exclusiveItems[type].push_back(option);
}

List<Ref<CustomizationItem>> RivalPools::GetItems(CustomizationType type) const {
    List<Ref<CustomizationItem>> items;
    if (const auto* pool = exclusiveItems.Find(type))
        for (const auto& option : *pool) items.push_back(New<CustomizationItem>(option));
    return items;
}

void RandomCustomizationHelper::RandomizeCustomization(const Ref<CarDatabase_SO>& aiCar) {
    RivalPools& pools = *RivalPools::Instance();
    for (CustomizationType type : EnumValues<CustomizationType>()) {
        if (!aiCar->customizationGroupDict.Contains(type)) continue;
        CustomizationGroup& group = *aiCar->customizationGroupDict.At(type);
        const List<Ref<CustomizationItem>> candidates = CandidatesFor(type, pools);
        if (group.useDefaultValueOnAi || candidates.empty()) {
            group.savedItemId = group.DefaultItemId();
            continue;
        }
        const Ref<CustomizationItem> drawn = candidates[static_cast<size_t>(Random::Range(0, candidates.Count()))];
        group.itemList = {drawn};
        group.savedItemId = drawn->ID();
        if (type == CustomizationType::BodyColor) pools.AddSelectedBodyColor(drawn);
    }
}
