/*
 * Picks a name and face for a rival by seeding the random generator from the race and his slot, so
 * that the same race gives the same rivals.
 */
#include "career/progression/driver_constants.h"

#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "cars/catalogue/profile_avatars.h"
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
    // In repeated series each further race played moves the seed by 125; elsewhere that part stays
    // the same.
    const int played = changes ? GlobalVariablesHolder_SO::Instance()->GetGameModeRacePlayCount(race->GameMode()) : 0;
    const int seed = 125 * (played - 1) + 12 * race->raceIndex + 123 * static_cast<int>(series->carClass) +
                     1234 * static_cast<int>(series->raceCategory);
    // Whoever draws the name of a rival before him takes the next free one.
    List<int> taken;
    // Earlier slots are drawn again on each call, as nothing is remembered between calls.
    for (int driver = 0; driver <= driverIndex; ++driver) {
        RandomHelper::SetRandomSeedForDriverName(seed + 1254 * driver);
        // A taken entry moves on and wraps round: in a list of 3, a taken 2 becomes 0. Once all
        // are taken, repeats are allowed.
        int drawn = Random::Range(0, list.Count());
        while (taken.Contains(drawn) && taken.Count() < list.Count()) drawn = (drawn + 1) % list.Count();
        taken.push_back(drawn);
    }
    return list[taken.back()];
}
