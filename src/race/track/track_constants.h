#pragma once

#include "foundation/scenes/reference_manager_base.h"

// The grid of a stretch.
class TrackConstants : public Component {
public:
    List<Ref<Transform>> spawnPositions;        // the first is the player's
    List<Ref<Transform>> playerSpawnPositions;  // of these the track's `playerSpawnIndex` makes one the first
    Ref<Transform> wayPointController;

    const Ref<Transform>& PlayerSpawnPosition() const { return spawnPositions[0]; }

    void Awake();
};

// What all stretches of a road share.
class TrackBaseSceneConstants : public ReferenceManager_Base {
public:
    Ref<Transform> airTimeRampHolder;  // may be empty
    List<Ref<Transform>> carSnapshotPositions;
    bool enabledCarHeadlight = false;
    List<Ref<Object>> shaderVariantCollections;
};
