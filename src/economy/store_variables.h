#pragma once

#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"

// What the player owns from the store.
class StoreVariables_SO : public SaveableDatabaseRootOnly_Base {
public:
    static const Ref<StoreVariables_SO>& Instance();

    // Shared with whoever asks for them.
    Ref<BoolVariable> isVipUserActive;  // while the subscription runs; not saved
    Ref<BoolVariable> isVipUserBought;
    Ref<BoolVariable> isNoAdsBought, isUltimateNoAdsBought;
    Ref<BoolVariable> isPlateTextChangeBought, isUsernameChangeBought;
    Ref<BoolVariable> isExtraCashBonusBought;
    Ref<BoolVariable> isCustomBodyColorBought, isUnlockAllDecalSlotsBought;
    bool isAnyInAppItemBought = false;
    int inAppItemBoughtCount = 0;

    List<Ref<SaveableDataAsset>> stockItems;                        // those that run out
    std::optional<Json> seasonPass, runningOffers, offerVariables;  // as they were saved
    int PackOpenSeed = 0;                                           // of the next pack of cards

    void SetToDefaultValues() override;
};
