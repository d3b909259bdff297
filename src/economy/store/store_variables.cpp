#include "economy/store/store_variables.h"

#include "economy/offers/running_offer.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/stock.h"
#include "engine/math/random.h"

DESCRIBE_ENUM(StoreCategory, CASH, GOLD, FUEL, MISC, PACKSTORE, FOR_YOU, FREE_REWARDS, DEALS, SEASON_BUNDLE, BLUEPRINT_STORE,
              HIDDEN);
DESCRIBE(StoreVariables_SO) {
    FIELD(storeCategories);
    FIELD(isVipUserActive);
    FIELD(isVipUserBought).Saved("vu");
    FIELD(isNoAdsBought).Saved("ads");
    FIELD(isUltimateNoAdsBought).Saved("u_ads");
    FIELD(isPlateTextChangeBought).Saved("ptc");
    FIELD(isUsernameChangeBought).Saved("uc");
    FIELD(isExtraCashBonusBought).Saved("ec");
    FIELD(isCustomBodyColorBought).Saved("cbc");
    FIELD(isUnlockAllDecalSlotsBought).Saved("uads");
    FIELD(isAnyInAppItemBought).Saved("iap");
    FIELD(inAppItemBoughtCount).Saved("iapc");
    FIELD(stockItems).Saved("stck");
    FIELD(SeasonPassLevelData).Saved("spld");
    FIELD(RunningOffers).Saved("ro").ReplaceOnRead();
    FIELD(OfferSaveVariables).Saved("osv");
    FIELD(PackOpenSeed).Saved("pos");
}

const Ref<StoreVariables_SO>& StoreVariables_SO::Instance() { return OnlyAsset<StoreVariables_SO>("StoreVariables_SO"); }

void StoreVariables_SO::UpdatePackOpenSeedAndSetSeed() {
    Random::Seed(PackOpenSeed);
    PackOpenSeed = Random::Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

void StoreVariables_SO::SetToDefaultValues() {
    for (auto flag : {&isVipUserActive, &isVipUserBought, &isNoAdsBought, &isUltimateNoAdsBought, &isPlateTextChangeBought,
                      &isUsernameChangeBought, &isExtraCashBonusBought, &isCustomBodyColorBought, &isUnlockAllDecalSlotsBought})
        (*flag)->Value = false;
    isAnyInAppItemBought = false;
    inAppItemBoughtCount = 0;
    for (const auto& stock : stockItems) stock->SetToDefaultValues();
    SeasonPassLevelData->SetToDefaultValues();
    RunningOffers.clear();
    OfferSaveVariables.Clear();
    PackOpenSeed = static_cast<int>(Time::UtcTicks() + Time::LocalOffsetTicks());
}

Ref<StoreItem> StoreVariables_SO::ItemNamed(std::string_view itemName) const {
    for (const auto& [category, items] : storeCategories)
        for (const Ref<StoreItem>& item : items)
            if (item->name == itemName) return item;
    throw std::invalid_argument(Format("the store sells no \"{0}\"", itemName));
}
