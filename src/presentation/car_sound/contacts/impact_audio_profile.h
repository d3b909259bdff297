#pragma once

#include "engine/assets/asset.h"
#include "engine/assets/layer_set.h"

class AudioClip;
class AudioMixerGroup;

enum class ImpactSurface { None, Car, Wall, Barrier, Road };
enum class ImpactTier { Light, Medium, Heavy };

// What a car has touched, by the other thing's layer, and how that sounds. Speeds are m/s along the contact's normal.
class CarImpactAudioProfile_SO : public DataAsset {
public:
    using Clips = List<Ref<AudioClip>>;
    struct TierClips {
        Clips light, medium, heavy;
        const Clips& Get(ImpactTier tier) const;
    };

    bool crashEnabled = true;
    bool scrapeEnabled = true;
    LayerSet carLayers = {1u << 14 | 1u << 20};
    LayerSet barrierLayers = {1u << 22};
    LayerSet wallLayers = {1u << 0 | 1u << 18 | 1u << 21};
    LayerSet roadLayers = {1u << 19};

    TierClips carClips, wallClips, barrierClips;  // those for cars stand in for a bank that is empty
    float lightMinSpeed = 1.5f;
    float mediumMinSpeed = 5;
    float heavyMinSpeed = 11;
    float fullVolumeSpeed = 20;
    float minVolumeScale = 0.35f;  // at lightMinSpeed

    Clips metalScrapeClips, concreteScrapeClips;  // loops
    Ref<AudioMixerGroup> mixerGroup;

    ImpactSurface GetSurface(int layer) const;
    std::optional<ImpactTier> TryGetTier(float normalSpeed) const;  // none: too soft to be heard
    float GetCrashVolumeScale(float normalSpeed) const;
    const TierClips& GetBank(ImpactSurface surface) const;
    bool HasAnyScrapeClip() const { return !metalScrapeClips.empty() || !concreteScrapeClips.empty(); }

    // By chance, and not `avoid` where there is another. None when there is no clip at all.
    Ref<AudioClip> PickCrashClip(ImpactSurface surface, ImpactTier tier, const Ref<AudioClip>& avoid) const;
    Ref<AudioClip> PickScrapeClip(ImpactSurface surface, const Ref<AudioClip>& avoid) const;
    static Ref<AudioClip> PickClip(const Clips& clips, const Ref<AudioClip>& avoid);
    static const Clips* FindCrashClips(const TierClips& bank, ImpactTier tier);  // of the nearest tier that has any
};
