// All tuning of sparks, debris and exhaust pops. A Vector2 is a range, from x to y.
#pragma once

#include "engine/assets/asset.h"
#include "presentation/car_sound/contacts/impact_audio_profile.h"
#include "presentation/impacts/haptics/impact_haptics_settings.h"

class Material;
class PropImpactProfile_SO;
class SceneObject;

enum class ImpactFxType { Sparks, Flash, Debris, Dust, Flakes, ExhaustFlame };

using CountRange = std::array<int, 2>;  // both ends belong to it

// What a quality tier may spend.
struct TierBudget {
    int maxBursts = 0, maxScrapes = 0;  // at once
    int emitsPerFrame = 0;              // particles, of all effects together
    float debrisMultiplier = 0;         // of debris and flakes
    bool smoke = false;
    bool aiAi = false;      // what happens to other cars than the player's is shown
    float maxDistance = 0;  // m from the camera
};

// How the particles of one effect begin.
struct FxType {
    Ref<SceneObject> prefab = {};  // with a ParticleSystem; none: a plain one is built
    Ref<Material> material = {};
    float minIntensity = 0;      // of a burst
    CountRange count = {4, 20};  // at intensity 0 and 1
    Vector2 speed = {2, 8};      // m/s
    float inherit = 1;           // share of the carrier's velocity

    // The direction is a sum: of the contact's normal, up, back along the carrier's way, sideways, and of chance.
    float normalWeight = 0.6f, upWeight = 0.4f, trailWeight = 0, sideWeight = 0, spread = 0.6f;
    float flatten = 0;  // share of chance along the normal that is taken out

    Vector2 lifetime = {0.2f, 0.5f};  // s
    Vector2 size = {0.02f, 0.05f};    // m
    float sizePower = 1;              // above 1: small ones are more common
    float sizeAtFullIntensity = 1;
    float gravity = 1;
    Color tint = Color::White();
    int maxParticles = 256;
};

// What flies from a kind of surface, as factors; 0 leaves a thing out.
struct SurfaceLook {
    float sparks = 1, sparkSpeed = 1, sparkUp = 1, scrapeRate = 1;
    bool flash = true;
    float flakes = 0, debris = 0, dust = 0;
    Color dustTint = Color::White();
};

// The same for a kind of prop.
struct PropLook {
    Ref<PropImpactProfile_SO> profile = {};
    float sparks = 0, sparkSpeed = 0;
    float pieces = 0, piecesMin = 0;  // with a smaller one above 0, chance picks between them
    Color pieceA = Color::Clear(), pieceB = Color::Clear();
    float pieceBShare = 0;
    float pieceSize = 0;  // 0 counts as 1
    float dust = 0;
    Color dustTint = Color::Clear();
    float carrier = 0;  // share of the car's velocity
    bool hapticAsImpact = false;
};

// A rectangle across the car that holds pipes, in the exhaust mesh's space.
struct ExhaustZone {
    Vector3 center;
    float width = 0, height = 0;
};

// Where the pipes of one exhaust mesh are, when its bounds do not tell.
struct ExhaustAnchorSet {
    std::string car;  // a note for the author
    std::string mesh;
    int vertexCount = 0;
    int pipesPerZone = 0;  // 0: as many as fit
    List<ExhaustZone> zones;
    List<Vector4> pipes;  // middle and diameter; they go before the zones
};

class ImpactFxSettings_SO : public DataAsset {
public:
    static constexpr int TierCount = 5, TypeCount = 6;

    Ref<CarImpactAudioProfile_SO> surfaceMap;  // without it no sensor works

    float minNormalSpeedKmh = 6, fullNormalSpeedKmh = 70;
    float minDeltaVKmh = 3, fullDeltaVKmh = 35;
    float cooldown = 0.08f;  // s between two bursts of a car

    float minSlideSpeedKmh = 10, fullSlideSpeedKmh = 160;
    Vector2 scrapeRate = {25, 160};  // sparks a second
    float scrapeRateNoise = 0.45f;
    Vector2 scrapeClumpInterval = {0.12f, 0.35f};  // s
    CountRange scrapeClumpCount = {3, 14};
    float scrapeTimeout = 0.12f;  // s without an update

    float playerFollow = 0.7f, sparkFollow = 0.5f;  // how far pieces and sparks keep up with the player's car
    float headOnSparkSpeed = 0.85f;
    float aiMaxDistance = 60;  // m from the player

    float debrisBlackShare = 0.45f, debrisWhiteShare = 0.15f, debrisGlassShare = 0.15f;  // the rest is paint
    Color debrisBlack = {0.05f, 0.05f, 0.055f, 1}, debrisWhite = {0.78f, 0.78f, 0.76f, 1}, debrisGlass = {0.85f, 0.9f, 0.95f, 1};
    Color placeholderPaint = {0.7f, 0.08f, 0.06f, 1}, trafficFallbackPaint = {0.45f, 0.46f, 0.48f, 1};
    float groundProbe = 3;  // m below an impact

    List<PropLook> props;
    SurfaceLook car = {.flakes = 1}, wall = {.dust = 1}, barrier = {.dust = 1}, road = {.flash = false};

    FxType sparks = {.count = {6, 40}, .speed = {3, 11}, .normalWeight = 0.1f, .upWeight = 0.5f, .trailWeight = 0.3f,
                     .spread = 0.8f, .flatten = 0.85f, .lifetime = {0.18f, 0.55f}, .size = {0.025f, 0.05f},
                     .sizeAtFullIntensity = 1.3f, .gravity = 1.4f, .maxParticles = 512};
    FxType scrape = {.count = {1, 1}, .speed = {2, 7}, .inherit = 0.9f, .normalWeight = 0.1f, .upWeight = 0.45f,
                     .trailWeight = 0.8f, .spread = 0.55f, .flatten = 0.8f, .lifetime = {0.15f, 0.45f}, .size = {0.02f, 0.045f},
                     .sizeAtFullIntensity = 1.25f, .gravity = 1.4f, .maxParticles = 512};
    FxType flash = {.minIntensity = 0.35f, .count = {1, 1}, .speed = {0, 0}, .normalWeight = 0, .upWeight = 0, .spread = 0,
                    .lifetime = {0.07f, 0.09f}, .size = {0.6f, 0.6f}, .sizeAtFullIntensity = 2.4f, .gravity = 0,
                    .tint = {1, 0.8f, 0.55f, 1}, .maxParticles = 16};
    FxType debris = {.minIntensity = 0.3f, .count = {3, 18}, .speed = {1.5f, 6}, .upWeight = 0.6f, .spread = 0.8f,
                     .lifetime = {0.9f, 1.6f}, .size = {0.04f, 0.12f}, .gravity = 2.2f, .maxParticles = 128};
    FxType dust = {.minIntensity = 0.2f, .count = {1, 5}, .speed = {0.5f, 1.8f}, .inherit = 0.6f, .normalWeight = 0.5f,
                   .upWeight = 0.5f, .lifetime = {0.6f, 1.1f}, .size = {0.5f, 1.1f}, .sizeAtFullIntensity = 1.6f,
                   .gravity = -0.05f, .tint = {0.62f, 0.58f, 0.52f, 0.45f}, .maxParticles = 48};
    FxType flakes = {.minIntensity = 0.15f, .count = {1, 6}, .speed = {1, 4}, .inherit = 0.8f, .normalWeight = 0.2f,
                     .upWeight = 0.6f, .trailWeight = 0.3f, .spread = 0.7f, .flatten = 0.5f, .lifetime = {0.6f, 1.2f},
                     .size = {0.015f, 0.04f}, .sizeAtFullIntensity = 1.2f, .gravity = 0.9f, .maxParticles = 64};

    bool exhaustEnabled = true;
    float upshiftChance = 0.6f;
    int minUpshiftGear = 1;                                     // counted from 0
    float liftArmThrottle = 0.6f, liftReleaseThrottle = 0.15f;  // from above the one to below the other is a lift-off
    float liftMinRpm01 = 0.75f;
    float liftChance = 0.55f;
    float exhaustMinSpeedKmh = 40;
    Vector2 exhaustCooldown = {0.8f, 1.8f};  // s between two sequences
    CountRange upshiftPops = {1, 3}, liftPops = {2, 4};
    Vector2 popInterval = {0.04f, 0.09f};  // s
    Vector2 popFalloff = {0.55f, 0.9f};    // what a pop leaves of its pipe's strength
    float pipeChance = 0.75f;              // that a further pipe joins
    Vector2 pipeDelay = {0.015f, 0.09f};   // s
    Vector3 exhaustDirection = {0, -0.06f, -1};
    float flameReferenceDiameter = 0.09f;  // m
    CountRange exhaustSparkCount = {0, 6};
    FxType exhaustFlame = {.count = {2, 4}, .speed = {0.1f, 2}, .normalWeight = 1, .upWeight = 0.04f, .spread = 0.15f,
                           .lifetime = {0.12f, 0.3f}, .size = {0.22f, 0.45f}, .sizeAtFullIntensity = 1.2f, .gravity = -0.1f,
                           .maxParticles = 128};
    FxType exhaustGlow = {.count = {0, 0}, .speed = {0, 0}, .normalWeight = 1, .upWeight = 0, .spread = 0,
                          .lifetime = {0.08f, 0.14f}, .size = {0.35f, 0.55f}, .sizeAtFullIntensity = 1.2f, .gravity = 0,
                          .tint = {1, 0.55f, 0.2f, 0.35f}, .maxParticles = 64};
    FxType exhaustSparks = {.count = {0, 4}, .speed = {3, 8}, .normalWeight = 1, .upWeight = 0.35f, .spread = 0.5f,
                            .lifetime = {0.15f, 0.35f}, .size = {0.015f, 0.03f}, .sizeAtFullIntensity = 1.1f, .gravity = 1.4f,
                            .maxParticles = 512};
    float exhaustSmokeChance = 0.5f;
    Color exhaustSmokeTint = {0.36f, 0.35f, 0.34f, 0.75f};
    float exhaustSmokeSize = 0.35f;
    List<Ref<AudioClip>> exhaustPopClips;
    float exhaustPopVolume = 0.35f, exhaustPopPitchRandomness = 0.12f;
    float exhaustPopMinDistance = 8, exhaustPopMaxDistance = 80;  // m
    List<ExhaustAnchorSet> exhaustAnchors;

    ImpactHapticsSettings haptics;

    int fallbackTier = 2;
    List<TierBudget> tiers = {{4, 1, 24, 0.25f, false, false, 60},
                              {6, 2, 40, 0.5f, false, false, 80},
                              {8, 2, 64, 0.75f, true, true, 100},
                              {10, 3, 96, 1, true, true, 120},
                              {12, 4, 128, 1, true, true, 150}};

    const FxType& Get(ImpactFxType type) const;
    const SurfaceLook& GetLook(ImpactSurface surface) const;
    TierBudget GetBudget(int tier) const;  // a negative one is the fallback
    // Null when there is none.
    const PropLook* TryGetPropLook(const Ref<PropImpactProfile_SO>& profile) const;
    const ExhaustAnchorSet* TryGetExhaustAnchors(std::string_view meshName, int vertexCount) const;
};
