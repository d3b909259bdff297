/*
 * Describes the position lists of a track's scenes and, when a stretch wakes, puts the spawn
 * position chosen by the active race's track in the first place of the grid.
 */
#include "race/track/track_constants.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"

DESCRIBE(TrackConstants) {
    FIELD(spawnPositions);
    FIELD(playerSpawnPositions);
    FIELD(wayPointController);
}
DESCRIBE(TrackBaseSceneConstants) {
    FIELD(airTimeRampHolder).MayBeEmpty();
    FIELD(carSnapshotPositions);
    FIELD(enabledCarHeadlight);
    FIELD(shaderVariantCollections);
}

void TrackConstants::Awake() {
    const Ref<Track_SO>& track = ActiveRaceVariablesHolder_SO::Instance()->trackSo;
    if (!track || spawnPositions.empty() || playerSpawnPositions.empty()) return;
    // The index wraps round the list: with 3 positions, both 4 and -4 give position 1.
    spawnPositions[0] = playerSpawnPositions[std::abs(track->playerSpawnIndex) % playerSpawnPositions.Count()];
}
