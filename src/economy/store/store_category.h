#pragma once

// The pages of the store. The numbers stand in content.
enum class StoreCategory {
    CASH,
    GOLD,
    FUEL,
    MISC,
    PACKSTORE,
    FOR_YOU,
    FREE_REWARDS,
    DEALS,
    SEASON_BUNDLE,
    BLUEPRINT_STORE,
    HIDDEN = 1000
};
