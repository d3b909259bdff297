// Rivals wear looks drawn from a pool, and no two of a race the same colour.
#pragma once

#include "cars/looks/customization_group.h"
#include "foundation/types/races.h"

class CarDatabase_SO;

class AISelectedCustomizationItems_SO : public DataAsset {
public:
    static const Ref<AISelectedCustomizationItems_SO>& Instance();

    OrderedMap<CustomizationType, List<Ref<CustomizationItemProperties>>> exclusiveItems;
    Ref<CustomizationCatalogue> catalogue;  // the pools can be named by ids of its options:
    OrderedMap<CustomizationType, List<std::string>> exclusiveIds;

    List<Ref<CustomizationItem>> GetItems(CustomizationType type) const;  // new ones; empty without a pool
    const List<Ref<CustomizationItem>>& SelectedBodyColors() const { return selectedBodyColors; }
    void AddSelectedBodyColor(const Ref<CustomizationItem>& item) { selectedBodyColors.push_back(item); }
    void ResetSelectedBodyColors() { selectedBodyColors.clear(); }  // before each race
    void OnLoaded() override;

private:
    List<Ref<CustomizationItem>> selectedBodyColors;
};

class RandomCustomizationHelper {
public:
    // Rewrites the groups of a race copy, with one draw for each type that has a pool.
    static void RandomizeCustomization(const Ref<CarDatabase_SO>& aiCar);
};
