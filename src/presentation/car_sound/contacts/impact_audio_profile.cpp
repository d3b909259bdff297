/*
 * Answers the questions of the crash and scrape sounds: which surface a layer is, how hard a speed
 * hits, how loud that is and which clip fits. It remembers nothing about what was played; callers
 * pass their last clip as the one to avoid. Missing clips are replaced by the nearest choice that
 * exists.
 */
#include "presentation/car_sound/contacts/impact_audio_profile.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/math/random.h"

DESCRIBE_ENUM(ImpactSurface, None, Car, Wall, Barrier, Road);
DESCRIBE_ENUM(ImpactTier, Light, Medium, Heavy);

DESCRIBE(CarImpactAudioProfile_SO::TierClips) {
    FIELD(light);
    FIELD(medium);
    FIELD(heavy);
}

DESCRIBE(CarImpactAudioProfile_SO) {
    FIELD(crashEnabled);
    FIELD(scrapeEnabled);
    FIELD(carLayers);
    FIELD(barrierLayers);
    FIELD(wallLayers);
    FIELD(roadLayers);
    FIELD(carClips);
    FIELD(wallClips);
    FIELD(barrierClips);
    FIELD(lightMinSpeed);
    FIELD(mediumMinSpeed);
    FIELD(heavyMinSpeed);
    FIELD(fullVolumeSpeed);
    FIELD(minVolumeScale);
    FIELD(metalScrapeClips);
    FIELD(concreteScrapeClips);
    FIELD(mixerGroup).MayBeEmpty();
}

const CarImpactAudioProfile_SO::Clips& CarImpactAudioProfile_SO::TierClips::Get(ImpactTier tier) const {
    if (tier == ImpactTier::Heavy) return heavy;
    return tier == ImpactTier::Medium ? medium : light;
}

// The first match wins: a layer in both carLayers and wallLayers is a car. A layer in no set gives
// None, for which neither sound plays.
ImpactSurface CarImpactAudioProfile_SO::GetSurface(int layer) const {
    if (carLayers.Contains(layer)) return ImpactSurface::Car;
    if (barrierLayers.Contains(layer)) return ImpactSurface::Barrier;
    if (wallLayers.Contains(layer)) return ImpactSurface::Wall;
    return roadLayers.Contains(layer) ? ImpactSurface::Road : ImpactSurface::None;
}

// Each bound belongs to the tier above it. By default 1.4 m/s gives none, 1.5 Light, 5 Medium and
// 11 Heavy.
std::optional<ImpactTier> CarImpactAudioProfile_SO::TryGetTier(float normalSpeed) const {
    if (normalSpeed < lightMinSpeed) return {};
    if (normalSpeed >= heavyMinSpeed) return ImpactTier::Heavy;
    return normalSpeed >= mediumMinSpeed ? ImpactTier::Medium : ImpactTier::Light;
}

float CarImpactAudioProfile_SO::GetCrashVolumeScale(float normalSpeed) const {
    return Remap(normalSpeed, lightMinSpeed, fullVolumeSpeed, minVolumeScale, 1);
}

const CarImpactAudioProfile_SO::TierClips& CarImpactAudioProfile_SO::GetBank(ImpactSurface surface) const {
    if (surface == ImpactSurface::Barrier) return barrierClips;
    // Whatever is neither barrier nor wall takes the car's bank.
    return surface == ImpactSurface::Wall ? wallClips : carClips;
}

const CarImpactAudioProfile_SO::Clips* CarImpactAudioProfile_SO::FindCrashClips(const TierClips& bank, ImpactTier tier) {
    // The wanted tier comes first, then the softer neighbour before the louder one. Heavy tries
    // Heavy, Medium, Light; Medium tries Medium, Light, Heavy.
    for (const int away : {0, -1, 1, -2, 2}) {
        const auto other = static_cast<ImpactTier>(static_cast<int>(tier) + away);
        // The range must be tested before Get, which would return the light clips for a value
        // outside the enum. The test relies on the order Light, Medium, Heavy.
        if (other >= ImpactTier::Light && other <= ImpactTier::Heavy && !bank.Get(other).empty()) return &bank.Get(other);
    }
    return nullptr;
}

Ref<AudioClip> CarImpactAudioProfile_SO::PickCrashClip(ImpactSurface surface, ImpactTier tier,
                                                       const Ref<AudioClip>& avoid) const {
    const Clips* clips = FindCrashClips(GetBank(surface), tier);
    // The car's clips are tried only when the whole bank is empty: a wall bank with nothing but
    // light clips plays those even for a heavy hit.
    if (!clips) clips = FindCrashClips(carClips, tier);
    return clips ? PickClip(*clips, avoid) : nullptr;
}

Ref<AudioClip> CarImpactAudioProfile_SO::PickScrapeClip(ImpactSurface surface, const Ref<AudioClip>& avoid) const {
    const bool isMetal = surface == ImpactSurface::Car || surface == ImpactSurface::Barrier;
    // Each kind of surface falls back on the other's loops when its own list is empty.
    const bool takesMetal = isMetal ? !metalScrapeClips.empty() : concreteScrapeClips.empty();
    return PickClip(takesMetal ? metalScrapeClips : concreteScrapeClips, avoid);
}

Ref<AudioClip> CarImpactAudioProfile_SO::PickClip(const Clips& clips, const Ref<AudioClip>& avoid) {
    if (clips.empty()) return {};
    const int drawn = Random::Range(0, clips.Count());
    // If the draw hits the clip to avoid, the next one is taken, with wrapping: of three clips, 2
    // becomes 0. A single clip gives (0 + 1) % 1 = 0 and repeats.
    return clips[clips[drawn] == avoid ? (drawn + 1) % clips.Count() : drawn];
}
