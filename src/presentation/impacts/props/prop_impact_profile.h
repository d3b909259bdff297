#pragma once

#include "engine/assets/asset.h"

class AudioClip;
class SceneObject;

enum class PropAnchorMode { Free, TipOver };
enum class PropColliderShape { UseExisting, Box, Capsule };
enum class PropDespawnStyle { Hide, Sink };

// How one kind of prop takes a hit.
class PropImpactProfile_SO : public DataAsset {
public:
    float mass = 8;  // kg
    float linearDamping = 1, angularDamping = 0.5f;
    PropAnchorMode anchorMode = PropAnchorMode::Free;
    bool overrideCenterOfMass = false;  // of free ones
    float centerOfMassHeight = 0.3f;    // m
    PropColliderShape colliderShape = PropColliderShape::UseExisting;  // these two are notes for whoever makes its template
    float colliderPadding = 1;

    float minImpactSpeedKmh = 8;    // below it, it only topples
    float referenceSpeedKmh = 120;  // from here on the next three hold in full
    float launchSpeed = 5;          // m/s
    float upwardSpeed = 2;          // m/s
    float spinSpeed = 10;           // rad/s
    float lateralBias = 0.35f;      // 0: it flies the way the car goes, 1: straight away from it
    float maxLaunchSpeed = 12, maxUpwardSpeed = 30, minEscapeSideSpeed = 0;  // m/s

    float speedPenaltyRatio = 0.02f;  // share of the car's speed that a hit takes
    float maxSpeedPenaltyKmh = 8;

    List<Ref<SceneObject>> damagedVariants;
    List<Ref<AudioClip>> impactClips;
    float impactVolumeScale = 1;

    float lifetimeSeconds = 6;  // after the hit
    PropDespawnStyle despawnStyle = PropDespawnStyle::Sink;
    float sinkSeconds = 0.7f;

    bool HasDamagedVariants() const { return !damagedVariants.empty(); }
    Ref<SceneObject> PickDamagedVariant() const;  // the list may have gaps
};

// Which template has which profile: for authors, no race reads it.
class PropImpactCatalog_SO : public DataAsset {
public:
    struct Entry {
        Ref<SceneObject> SourcePrefab;
        Ref<PropImpactProfile_SO> Profile;
    };
    List<Entry> entries;
};
