/*
 * Describes the holder's two references to the asset system and fetches the one holder asset by
 * its name, so callers need no reference to it.
 */
#include "cars/car_system_constants_holder.h"

#include "content/race_constants.h"
#include "foundation/holders/car_constants_holder.h"
#include "foundation/save/saveable.h"

DESCRIBE(CarSystemConstantsHolder_SO) {
    Field("carConstantsHolder", &CarSystemConstantsHolder_SO::carConstantsHolder);
    Field("raceConstants", &CarSystemConstantsHolder_SO::raceConstants);
}

const Ref<CarSystemConstantsHolder_SO>& CarSystemConstantsHolder_SO::Instance() {
    return OnlyAsset<CarSystemConstantsHolder_SO>("CarSystemConstantsHolder_SO");
}
