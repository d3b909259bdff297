#pragma once

#include "foundation/save/saveable.h"

// In which order the player's cars stand in the garage.
class Garage_SO : public SaveableDatabaseRootOnly<SaveableDataAsset> {
public:
    List<List<std::string>> garageIndexAndCarIDListList;  // pages of car ids
    void SetToDefaultValues() override;                   // one page with all unlocked cars
};
