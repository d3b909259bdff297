#include "presentation/impacts/props/prop_impact_profile.h"

#include "engine/audio/audio_clip.h"
#include "engine/math/random.h"

DESCRIBE_ENUM(PropAnchorMode, Free, TipOver);
DESCRIBE_ENUM(PropColliderShape, UseExisting, Box, Capsule);
DESCRIBE_ENUM(PropDespawnStyle, Hide, Sink);
DESCRIBE(PropImpactProfile_SO) {
    FIELD(mass);
    FIELD(linearDamping);
    FIELD(angularDamping);
    FIELD(anchorMode);
    FIELD(overrideCenterOfMass);
    FIELD(centerOfMassHeight);
    FIELD(colliderShape);
    FIELD(colliderPadding);
    FIELD(minImpactSpeedKmh);
    FIELD(referenceSpeedKmh);
    FIELD(launchSpeed);
    FIELD(upwardSpeed);
    FIELD(spinSpeed);
    FIELD(lateralBias);
    FIELD(maxLaunchSpeed);
    FIELD(maxUpwardSpeed);
    FIELD(minEscapeSideSpeed);
    FIELD(speedPenaltyRatio);
    FIELD(maxSpeedPenaltyKmh);
    FIELD(damagedVariants);
    FIELD(impactClips);
    FIELD(impactVolumeScale);
    FIELD(lifetimeSeconds);
    FIELD(despawnStyle);
    FIELD(sinkSeconds);
}
DESCRIBE(PropImpactCatalog_SO::Entry) {
    FIELD(SourcePrefab);
    FIELD(Profile);
}
DESCRIBE(PropImpactCatalog_SO) { FIELD(entries); }

Ref<SceneObject> PropImpactProfile_SO::PickDamagedVariant() const {
    for (int draw = 0; draw < damagedVariants.Count(); ++draw)
        if (const Ref<SceneObject>& variant = damagedVariants[Random::Range(0, damagedVariants.Count())]) return variant;
    return {};
}
