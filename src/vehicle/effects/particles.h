#pragma once

#include "engine/assets/layer_set.h"
#include "vehicle/core/component.h"

class Light;
class ParticleSystem;
class Torvex_DetachablePart;
class Torvex_Light;
class Torvex_WheelCollider;
class Torvex_WheelSlipParticles;

// The particles of a simulated car: tyre smoke, sparks, and what shows its damage. All are made at the start, and only switched
// afterwards. An effect without a template is left out.
class Torvex_Particles : public Torvex_Component {
public:
    static constexpr float impactLightFadeSeconds = 0.15f;
    static constexpr float SMOLDER_TEMPERATURE = 117;  // °C

    Ref<SceneObject> contactSparklePrefab, scratchSparklePrefab, wheelSparklePrefab;  // blows, scrapes, the rim of a flat tyre
    LayerSet collisionFilter = {~0u};
    int maximumContactSparkle = 5;  // systems for blows, and as many for scrapes
    int impactExtraParticlesMax = 60;
    bool impactLights = true;
    float impactLightMinImpulse = 2;    // in units of 7500 N·s
    float scrapeRampDelay = 1;          // s of scraping before the sparks grow
    float scrapeRampMaxMultiplier = 3;  // three seconds later

    bool tireSmolder = true;  // hot tyres smoke without slipping
    float maxSmolderVolume = 0.4f;

    bool enableDamageSmoke = false;
    Ref<Transform> damageSmokeAnchor;  // none: over the bonnet
    // Those that are left empty are the settings'.
    Ref<SceneObject> damageSmokePrefab, damageFirePrefab, blowoutBurstPrefab, detachDebrisPrefab, glassShardPrefab;

    struct WheelParticles {
        Ref<Torvex_WheelCollider> wheelCollider;
        List<Ref<Torvex_WheelSlipParticles>> allWheelParticles;  // by the ground's index
        Ref<ParticleSystem> rimSparks;
        bool wasDeflated = false;

        void EnableParticleByIndex(int index, float totalSlip, float totalTemp);
        void DisableParticles() { EnableParticleByIndex(-1, 0, 0); }
    };
    List<WheelParticles> wheelParticles;

    void ResetToDefaults();  // every template is the settings'

    // The car tells of its contacts.
    void OnCollision(const Collision& collision);
    void OnScrape(const Collision& collision);
    void StopAllScratch();

    void Start();
    void Update();
    void OnEnable() override;
    void OnDisable() override;

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    struct ContactSparks {
        Ref<ParticleSystem> sparks;
        Ref<Light> light;
        double litAt = 0;
        float baseIntensity = 0;
    };
    using Car = Ref<Torvex_CarController>;

    void FillEmptyDamageEffects();
    void InitializeSparks();
    WheelParticles InitializeWheel(const Ref<Torvex_WheelCollider>& wheel);
    void InitializeDamageSmoke();
    Ref<ParticleSystem> InstantiateBurst(const Ref<SceneObject>& original);

    void UpdateWheel(WheelParticles& wheel);
    void FadeImpactLights();
    void UpdateDamageSmoke(Torvex_CarController& car);

    void OnPartDetachedVFX(Car car, const Ref<Torvex_DetachablePart>& part);
    void OnWheelDetachedVFX(Car car, const Ref<Torvex_WheelCollider>& wheel);
    void OnLightBrokenVFX(Car car, const Ref<Torvex_Light>& light);
    static void PlayBurstAt(const Ref<ParticleSystem>& burst, Vector3 position);

    List<ContactSparks> contactSparks;
    List<Ref<ParticleSystem>> scratchSparks;
    Ref<ParticleSystem> damageSmokeInstance, damageFireInstance, blowoutInstance, detachDebrisInstance, glassShardInstance;
    float scrapeTime = 0;  // s
};
