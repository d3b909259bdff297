#include "content/progression/driver_constants.h"

#include "cars/catalogue/profile_avatars.h"
#include "content/catalogue/race.h"
#include "content/catalogue/race_series.h"
#include "foundation/helpers/random_helper.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(DriverConstantData) {
    FIELD(driverName);
    FIELD(UserProfileAvatar);
    FIELD(UserProfileAvatarFrame);
}
DESCRIBE(DriverConstants_SO) { FIELD(list); }

DriverConstantData DriverConstants_SO::GetRandomDriverNameWithSeed(const Ref<Race_SO_Base>& race, int driverIndex) const {
    const auto& series = race->raceCategoryListHolder;
    const bool changes = IsRepeatedCategory(series->raceCategory);
    const int played = changes ? GlobalVariablesHolder_SO::Instance()->GetGameModeRacePlayCount(race->GameMode()) : 0;
    RandomHelper::SetRandomSeedForDriverName(125 * (played - 1) + 1254 * driverIndex + 12 * race->raceIndex +
                                             123 * static_cast<int>(series->carClass) +
                                             1234 * static_cast<int>(series->raceCategory));
    return list[Random::Range(0, list.Count())];
}
