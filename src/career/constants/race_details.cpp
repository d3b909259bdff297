/*
 * Ties the plain structs of menu texts and pictures to the field description system, one FIELD for
 * each member a struct adds, with no logic of its own.
 */
#include "career/constants/race_details.h"

#include "engine/ui/sprite.h"

DESCRIBE(CategoryDetail) {
    FIELD(categoryNameKey);
    FIELD(categoryInfoKey);
    FIELD(categoryObjectiveDetailKey);
    FIELD(categoryIconProvider);
    FIELD(categoryCornerIconProvider);
}
// Only the field added to CategoryDetail is listed here, as with the two structs below that derive
// from RaceModeIdentity.
DESCRIBE(WeeklyCategoryDetail) { FIELD(weekCoverImage); }
DESCRIBE(RaceModeIdentity) {
    FIELD(nameKey);
    FIELD(infoKey);
    FIELD(inGameCustomHeaderKey);
    FIELD(inGameHealthBarIcon);
    FIELD(inGameHealthBarBG);
    FIELD(iconProvider);
    FIELD(iconBigProvider);
    FIELD(iconRaceCardProvider);
}
DESCRIBE(GameModeDetail) {
    FIELD(coolImage);
    FIELD(coolImageBig);
    FIELD(coolImageNight);
    FIELD(coolImageBigNight);
}
DESCRIBE(DeliveryIdentityDetail) { FIELD(raceCardBgColor); }
DESCRIBE(RaceTypeDetails) {
    FIELD(icon).MayBeEmpty();
    FIELD(localizationKey);
}
DESCRIBE(CarEventDetails) { FIELD(weeklyCarEventThumbnail); }
