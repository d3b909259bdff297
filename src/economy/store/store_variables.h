#pragma once

#include "economy/store/store_category.h"
#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"

class OfferSaveVariables;
class RunningOfferBase;
class SeasonPassLevelData;
class Stock_SO;
class StoreItem;

// What the store sells, and what the player has from it.
class StoreVariables_SO : public SaveableDatabaseRootOnly_Base {
public:
    static const Ref<StoreVariables_SO>& Instance();

    OrderedMap<StoreCategory, List<Ref<StoreItem>>> storeCategories;  // in the order in which they are shown

    // Shared with whoever asks for them.
    Ref<BoolVariable> isVipUserActive;  // while the subscription runs; not saved
    Ref<BoolVariable> isVipUserBought;
    Ref<BoolVariable> isNoAdsBought;
    Ref<BoolVariable> isUltimateNoAdsBought;  // what costs a video is free
    Ref<BoolVariable> isPlateTextChangeBought, isUsernameChangeBought;
    Ref<BoolVariable> isExtraCashBonusBought;
    Ref<BoolVariable> isCustomBodyColorBought, isUnlockAllDecalSlotsBought;
    bool isAnyInAppItemBought = false;
    int inAppItemBoughtCount = 0;

    List<Ref<Stock_SO>> stockItems;  // of those that run out
    Ref<::SeasonPassLevelData> SeasonPassLevelData;
    List<Ref<RunningOfferBase>> RunningOffers;
    OrderedMap<std::string, Ref<::OfferSaveVariables>> OfferSaveVariables;  // by the offer's name, over all its runs
    int PackOpenSeed = 0;                                                   // of the next pack of cards

    Ref<StoreItem> ItemNamed(std::string_view name) const;  // throws when no category has it
    void UpdatePackOpenSeedAndSetSeed();  // seeds the generator of chance with it, and draws the next; does not save
    void SetToDefaultValues() override;
};
