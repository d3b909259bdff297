/*
 * Describes the fields of the impact tuning types to the engine, and picks from a settings asset
 * the entry that fits an effect, a surface, a quality tier, a prop or an exhaust mesh. A lookup by
 * effect, surface or tier has an answer for every input, while props and exhaust meshes without an
 * entry give null, so those callers must test. References and pointers lead into the asset itself
 * and last only as long as it and its lists stay unchanged. The budget is a copy, so an edited
 * tier reaches ImpactFxSystem only at its next ApplyTier.
 */
#include "presentation/impacts/impact_fx_settings.h"

#include "engine/audio/audio_clip.h"
#include "engine/render/material.h"
#include "presentation/impacts/props/prop_impact_profile.h"

DESCRIBE_ENUM(ImpactFxType, Sparks, Flash, Debris, Dust, Flakes, ExhaustFlame);
DESCRIBE(TierBudget) {
    FIELD(maxBursts);
    FIELD(maxScrapes);
    FIELD(emitsPerFrame);
    FIELD(debrisMultiplier);
    FIELD(smoke);
    FIELD(aiAi);
    FIELD(maxDistance);
}
DESCRIBE(FxType) {
    FIELD(prefab).MayBeEmpty();
    FIELD(material).MayBeEmpty();
    FIELD(minIntensity);
    FIELD(count);
    FIELD(speed);
    FIELD(inherit);
    FIELD(normalWeight);
    FIELD(upWeight);
    FIELD(trailWeight);
    FIELD(sideWeight);
    FIELD(spread);
    FIELD(flatten);
    FIELD(lifetime);
    FIELD(size);
    FIELD(sizePower);
    FIELD(sizeAtFullIntensity);
    FIELD(gravity);
    FIELD(tint);
    FIELD(maxParticles);
}
DESCRIBE(SurfaceLook) {
    FIELD(sparks);
    FIELD(sparkSpeed);
    FIELD(sparkUp);
    FIELD(scrapeRate);
    FIELD(flash);
    FIELD(flakes);
    FIELD(debris);
    FIELD(dust);
    FIELD(dustTint);
}
DESCRIBE(PropLook) {
    FIELD(profile);
    FIELD(sparks);
    FIELD(sparkSpeed);
    FIELD(pieces);
    FIELD(piecesMin);
    FIELD(pieceA);
    FIELD(pieceB);
    FIELD(pieceBShare);
    FIELD(pieceSize);
    FIELD(dust);
    FIELD(dustTint);
    FIELD(carrier);
    FIELD(hapticAsImpact);
}
DESCRIBE(ExhaustZone) {
    FIELD(center);
    FIELD(width);
    FIELD(height);
}
DESCRIBE(ExhaustAnchorSet) {
    FIELD(car);
    FIELD(mesh);
    FIELD(vertexCount);
    FIELD(pipesPerZone);
    FIELD(zones);
    FIELD(pipes);
}
DESCRIBE(ImpactFxSettings_SO) {
    FIELD(surfaceMap);
    FIELD(minNormalSpeedKmh);
    FIELD(fullNormalSpeedKmh);
    FIELD(minDeltaVKmh);
    FIELD(fullDeltaVKmh);
    FIELD(cooldown);
    FIELD(minSlideSpeedKmh);
    FIELD(fullSlideSpeedKmh);
    FIELD(scrapeRate);
    FIELD(scrapeRateNoise);
    FIELD(scrapeClumpInterval);
    FIELD(scrapeClumpCount);
    FIELD(scrapeTimeout);
    FIELD(playerFollow);
    FIELD(sparkFollow);
    FIELD(headOnSparkSpeed);
    FIELD(aiMaxDistance);
    // By default the three shares add up to 0.75, which leaves 0.25 for paint; a sum above 1 would
    // leave none.
    FIELD(debrisBlackShare);
    FIELD(debrisWhiteShare);
    FIELD(debrisGlassShare);
    FIELD(debrisBlack);
    FIELD(debrisWhite);
    FIELD(debrisGlass);
    FIELD(placeholderPaint);
    FIELD(trafficFallbackPaint);
    FIELD(groundProbe);
    FIELD(props);
    FIELD(car);
    FIELD(wall);
    FIELD(barrier);
    FIELD(road);
    FIELD(sparks);
    FIELD(scrape);
    FIELD(flash);
    FIELD(debris);
    FIELD(dust);
    FIELD(flakes);
    FIELD(exhaustEnabled);
    FIELD(upshiftChance);
    FIELD(minUpshiftGear);
    // With the defaults 0.6 and 0.15, a throttle that falls from 0.7 to 0.1 is a lift-off, one
    // from 0.5 to 0.1 is not.
    FIELD(liftArmThrottle);
    FIELD(liftReleaseThrottle);
    FIELD(liftMinRpm01);
    FIELD(liftChance);
    FIELD(exhaustMinSpeedKmh);
    FIELD(exhaustCooldown);
    FIELD(upshiftPops);
    FIELD(liftPops);
    FIELD(popInterval);
    // The factors multiply: after two pops a pipe has between 0.55 * 0.55 = 0.30 and 0.9 * 0.9 =
    // 0.81 of its strength left.
    FIELD(popFalloff);
    FIELD(pipeChance);
    FIELD(pipeDelay);
    FIELD(exhaustDirection);
    FIELD(flameReferenceDiameter);
    FIELD(exhaustSparkCount);
    FIELD(exhaustFlame);
    FIELD(exhaustGlow);
    FIELD(exhaustSparks);
    FIELD(exhaustSmokeChance);
    FIELD(exhaustSmokeTint);
    FIELD(exhaustSmokeSize);
    FIELD(exhaustPopClips);
    FIELD(exhaustPopVolume);
    FIELD(exhaustPopPitchRandomness);
    FIELD(exhaustPopMinDistance);
    FIELD(exhaustPopMaxDistance);
    FIELD(exhaustAnchors);
    FIELD(haptics);
    FIELD(fallbackTier);
    // The position in the list is the tier's number, so inserting or reordering entries changes
    // what fallbackTier points at.
    FIELD(tiers);
}

// Dust, and a value outside the enum, take the default branch. scrape, exhaustGlow and
// exhaustSparks have no ImpactFxType and are read straight from the asset.
const FxType& ImpactFxSettings_SO::Get(ImpactFxType type) const {
    switch (type) {
        case ImpactFxType::Sparks: return sparks;
        case ImpactFxType::Flash: return flash;
        case ImpactFxType::Debris: return debris;
        case ImpactFxType::Flakes: return flakes;
        case ImpactFxType::ExhaustFlame: return exhaustFlame;
        default: return dust;
    }
}

const SurfaceLook& ImpactFxSettings_SO::GetLook(ImpactSurface surface) const {
    switch (surface) {
        case ImpactSurface::Car: return car;
        case ImpactSurface::Barrier: return barrier;
        case ImpactSurface::Road: return road;
        default: return wall;
    }
}

// With the five default tiers, -1 becomes fallbackTier 2, and 9 is clamped to 4. The clamp comes
// after the fallback, so it covers a bad fallbackTier too. An empty list gives an all-zero budget,
// from which TakeEmits grants nothing.
TierBudget ImpactFxSettings_SO::GetBudget(int tier) const {
    return tiers.empty() ? TierBudget() : tiers[Clamp(tier < 0 ? fallbackTier : tier, 0, tiers.Count() - 1)];
}

// The test for a null profile keeps it from matching an entry whose own profile was left empty. Of
// two entries for one profile the first wins.
const PropLook* ImpactFxSettings_SO::TryGetPropLook(const Ref<PropImpactProfile_SO>& profile) const {
    for (const PropLook& look : props)
        if (profile && look.profile == profile) return &look;
    return nullptr;
}

// Name and vertex count must both fit, so a mesh that keeps its name but changes its vertex count
// finds no anchors. The car field plays no part.
const ExhaustAnchorSet* ImpactFxSettings_SO::TryGetExhaustAnchors(std::string_view meshName, int vertexCount) const {
    for (const ExhaustAnchorSet& set : exhaustAnchors)
        if (set.vertexCount == vertexCount && set.mesh == meshName) return &set;
    return nullptr;
}
