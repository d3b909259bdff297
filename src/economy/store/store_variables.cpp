#include "economy/store/store_variables.h"

#include "foundation/currency/stock.h"

DESCRIBE(StoreVariables_SO) {
    Field("isVipUserActive", &StoreVariables_SO::isVipUserActive);
    Field("isVipUserBought", &StoreVariables_SO::isVipUserBought).Saved("vu");
    Field("isNoAdsBought", &StoreVariables_SO::isNoAdsBought).Saved("ads");
    Field("isUltimateNoAdsBought", &StoreVariables_SO::isUltimateNoAdsBought).Saved("u_ads");
    Field("isPlateTextChangeBought", &StoreVariables_SO::isPlateTextChangeBought).Saved("ptc");
    Field("isUsernameChangeBought", &StoreVariables_SO::isUsernameChangeBought).Saved("uc");
    Field("isExtraCashBonusBought", &StoreVariables_SO::isExtraCashBonusBought).Saved("ec");
    Field("isCustomBodyColorBought", &StoreVariables_SO::isCustomBodyColorBought).Saved("cbc");
    Field("isUnlockAllDecalSlotsBought", &StoreVariables_SO::isUnlockAllDecalSlotsBought).Saved("uads");
    Field("isAnyInAppItemBought", &StoreVariables_SO::isAnyInAppItemBought).Saved("iap");
    Field("inAppItemBoughtCount", &StoreVariables_SO::inAppItemBoughtCount).Saved("iapc");
    Field("stockItems", &StoreVariables_SO::stockItems).Saved("stck");
    Field("PackOpenSeed", &StoreVariables_SO::PackOpenSeed).Saved("pos");
}

const Ref<StoreVariables_SO>& StoreVariables_SO::Instance() { return OnlyAsset<StoreVariables_SO>("StoreVariables_SO"); }

void StoreVariables_SO::SetToDefaultValues() {
    for (auto flag : {&isVipUserActive, &isVipUserBought, &isNoAdsBought, &isUltimateNoAdsBought, &isPlateTextChangeBought,
                      &isUsernameChangeBought, &isExtraCashBonusBought, &isCustomBodyColorBought, &isUnlockAllDecalSlotsBought})
        (*flag)->Value = false;
    isAnyInAppItemBought = false;
    inAppItemBoughtCount = 0;
    for (const auto& stock : stockItems) stock->SetToDefaultValues();
    PackOpenSeed = static_cast<int>(Time::UtcTicks() + Time::LocalOffsetTicks());
}
