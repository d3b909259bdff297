/*
 * Shows a car's contact sparks, tyre smoke, engine smoke and fire, and the bursts of things that
 * break. Start clones the templates once into resting copies, which are then moved and switched on
 * and off instead of being made anew. Update drives the wheels, the impact lights and the damage
 * smoke from the car's present state, while OnCollision and OnScrape handle contacts as they are
 * reported. Breakages arrive through global events, subscribed to only while the component is
 * enabled.
 */
#include "vehicle/effects/particles.h"

#include "engine/particles/particle_system.h"
#include "engine/physics/collision.h"
#include "engine/render/light.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/damage/damage_mechanics.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/effects/wheel_slip_particles.h"

DESCRIBE(Torvex_Particles) {
    FIELD(contactSparklePrefab).MayBeEmpty();
    FIELD(scratchSparklePrefab).MayBeEmpty();
    FIELD(wheelSparklePrefab).MayBeEmpty();
    FIELD(collisionFilter);
    FIELD(maximumContactSparkle);
    FIELD(impactExtraParticlesMax);
    FIELD(impactLights);
    FIELD(impactLightMinImpulse);
    FIELD(scrapeRampDelay);
    FIELD(scrapeRampMaxMultiplier);
    FIELD(tireSmolder);
    FIELD(maxSmolderVolume);
    FIELD(enableDamageSmoke);
    FIELD(damageSmokeAnchor).MayBeEmpty();
    FIELD(damageSmokePrefab).MayBeEmpty();
    FIELD(damageFirePrefab).MayBeEmpty();
    FIELD(blowoutBurstPrefab).MayBeEmpty();
    FIELD(detachDebrisPrefab).MayBeEmpty();
    FIELD(glassShardPrefab).MayBeEmpty();
}

namespace {

// A copy that rests until it is asked for. None of no template.
Ref<ParticleSystem> MakeSilent(const Ref<SceneObject>& original, Vector3 position, Quaternion rotation, Transform* parent) {
    if (!original) return {};
    const Ref<SceneObject> copy = Clone(original, position, rotation, parent);
    // A template may be set to play as soon as it is enabled, so each system in the copy is
    // stopped and emptied as well as told not to emit.
    for (const Ref<ParticleSystem>& system : copy->GetAllInChildren<ParticleSystem>()) {
        system->playOnEnable = system->emits = false;
        system->Stop();
        system->Clear();
    }
    return copy->GetInChildren<ParticleSystem>();
}

// With the systems below it. Particles that are in the air live on.
void SetEmitting(const Ref<ParticleSystem>& effect, bool on) {
    // Callers may ask for the same state every frame: nothing happens unless it changes, so a
    // running effect is not started over. The top system's flag stands for all those below it.
    if (!effect || effect->emits == on) return;
    for (const Ref<ParticleSystem>& system : effect->GetAllInChildren<ParticleSystem>()) {
        system->emits = on;
        on ? system->Play() : system->Stop();
    }
}

void Restart(const Ref<ParticleSystem>& effect) {
    // Switching off first matters, because SetEmitting ignores an effect that already emits and
    // the burst would not play again.
    SetEmitting(effect, false);
    SetEmitting(effect, true);
}

}  // namespace

bool Torvex_Particles::JoinCar(Torvex_CarController& car) { return car.Particles() = this, true; }

void Torvex_Particles::OnEnable() {
    Torvex_Component::OnEnable();
    // These events are shared by all cars, so each handler checks whose part it was. Every
    // subscription here needs its match in OnDisable, or a disabled component would go on being
    // called.
    Torvex_Events::OnTorvexPartDetached += Bind<&Torvex_Particles::OnPartDetachedVFX>(this);
    Torvex_Events::OnTorvexWheelDetached += Bind<&Torvex_Particles::OnWheelDetachedVFX>(this);
    Torvex_Events::OnTorvexLightBroken += Bind<&Torvex_Particles::OnLightBrokenVFX>(this);
}

void Torvex_Particles::OnDisable() {
    Torvex_Component::OnDisable();
    Torvex_Events::OnTorvexPartDetached -= Bind<&Torvex_Particles::OnPartDetachedVFX>(this);
    Torvex_Events::OnTorvexWheelDetached -= Bind<&Torvex_Particles::OnWheelDetachedVFX>(this);
    Torvex_Events::OnTorvexLightBroken -= Bind<&Torvex_Particles::OnLightBrokenVFX>(this);

    // Nobody else would end these.
    StopAllScratch();
    for (WheelParticles& wheel : wheelParticles) {
        wheel.DisableParticles();
        SetEmitting(wheel.rimSparks, false);
    }
    // Only FadeImpactLights dims these, and it is called from Update, so a light caught in
    // mid-fade would otherwise stay lit.
    for (const ContactSparks& contact : contactSparks)
        if (contact.light) contact.light->SetEnabled(false);
}

// --- the start ---

void Torvex_Particles::ResetToDefaults() {
    const Ref<Torvex_Settings>& settings = Torvex_Settings::Instance();
    if (!settings) return;
    contactSparklePrefab = settings->contactParticles;
    scratchSparklePrefab = settings->scratchParticles;
    wheelSparklePrefab = settings->wheelSparkleParticles;
    // Emptied first, because FillEmptyDamageEffects replaces only what is missing and would leave
    // the old choices in place.
    damageSmokePrefab = damageFirePrefab = blowoutBurstPrefab = detachDebrisPrefab = glassShardPrefab = nullptr;
    FillEmptyDamageEffects();
}

void Torvex_Particles::FillEmptyDamageEffects() {
    const Ref<Torvex_Settings>& settings = Torvex_Settings::Instance();
    if (!settings) return;
    if (!damageSmokePrefab) damageSmokePrefab = settings->damageSmokeParticles;
    if (!damageFirePrefab) damageFirePrefab = settings->damageFireParticles;
    if (!blowoutBurstPrefab) blowoutBurstPrefab = settings->blowoutParticles;
    if (!detachDebrisPrefab) detachDebrisPrefab = settings->detachDebrisParticles;
    if (!glassShardPrefab) glassShardPrefab = settings->glassShardParticles;
}

void Torvex_Particles::Start() {
    if (!CarController()) return;
    // Has to come before any cloning, since a template still empty at that point yields no effect.
    FillEmptyDamageEffects();
    InitializeSparks();
    for (const Ref<Torvex_WheelCollider>& wheel : CarController()->AllWheelColliders())
        wheelParticles.push_back(InitializeWheel(wheel));
    if (enableDamageSmoke) InitializeDamageSmoke();
    blowoutInstance = InstantiateBurst(blowoutBurstPrefab);
    detachDebrisInstance = InstantiateBurst(detachDebrisPrefab);
    glassShardInstance = InstantiateBurst(glassShardPrefab);
}

void Torvex_Particles::InitializeSparks() {
    // Fills two separate pools, each with up to maximumContactSparkle systems. A missing template
    // leaves its pool empty, and the code that uses the pool then finds nothing to play.
    for (int i = 0; i < maximumContactSparkle; ++i) {
        if (const auto sparks = MakeSilent(scratchSparklePrefab, transform->Position(), transform->Rotation(), transform))
            scratchSparks.push_back(sparks);
        const auto sparks = MakeSilent(contactSparklePrefab, transform->Position(), transform->Rotation(), transform);
        if (!sparks) continue;
        // The light sits on the spark's own object, so moving the sparks to a contact point takes
        // it along.
        const Ref<Light> light = sparks->object->Add<Light>();
        light->SetEnabled(false);
        light->type = LightType::Point;
        light->range = 4;
        light->color = {1, 0.6f, 0.3f, 1};
        light->shadows = LightShadows::Off;
        contactSparks.push_back({sparks, light});
    }
}

Torvex_Particles::WheelParticles Torvex_Particles::InitializeWheel(const Ref<Torvex_WheelCollider>& wheel) {
    Transform* hub = wheel->transform;
    // The wheel's present deflated state is the starting point, so a tyre that is already flat
    // does not burst on the first frame.
    WheelParticles made{wheel, {}, MakeSilent(wheelSparklePrefab, hub->Position(), transform->Rotation(), hub), wheel->deflated};
    if (!Torvex_GroundMaterials::Instance()) return made;
    for (const Ref<GroundMaterialFrictions>& ground : Torvex_GroundMaterials::Instance()->frictions) {
        // An empty entry is added even for a ground without particles, because the position in
        // this list must equal the wheel's groundIndex.
        made.allWheelParticles.push_back({});
        if (!ground || !ground->groundParticles) continue;
        const Ref<SceneObject> copy = Clone(ground->groundParticles, hub->Position(), hub->Rotation(), hub);
        made.allWheelParticles.back() = copy->Get<Torvex_WheelSlipParticles>();
    }
    // The ground copies do not go through MakeSilent, so they are quieted here.
    made.DisableParticles();
    return made;
}

void Torvex_Particles::InitializeDamageSmoke() {
    Transform* parent = damageSmokeAnchor ? damageSmokeAnchor.Get() : CarController()->transform;
    Vector3 position = parent->Position();
    if (!damageSmokeAnchor) {
        // Without an anchor the smoke rises towards the front and top of the body. Half sizes of 2
        // m in length and 0.8 m in height put it 1.2 m forward and 0.44 m up. If no bounds are
        // found, half a metre each way is assumed.
        const Vector3 half = Torvex_GetBounds::GetBounds(*parent).value_or(Bounds{{}, Vector3::One() / 2}).extents;
        position += parent->Forward() * (0.6f * half.z) + parent->Up() * (0.55f * half.y);
    }
    damageSmokeInstance = MakeSilent(damageSmokePrefab, position, transform->Rotation(), parent);
    damageFireInstance = MakeSilent(damageFirePrefab, position, transform->Rotation(), parent);
}

Ref<ParticleSystem> Torvex_Particles::InstantiateBurst(const Ref<SceneObject>& original) {
    return MakeSilent(original, transform->Position(), {}, transform);
}

// --- each frame ---

void Torvex_Particles::Update() {
    for (WheelParticles& wheel : wheelParticles)
        if (wheel.wheelCollider) UpdateWheel(wheel);
    FadeImpactLights();
    // The car can be used without a check of its own: these instances exist only if Start found
    // one.
    if ((damageSmokeInstance || damageFireInstance) && CarController()->Damage()) UpdateDamageSmoke(*CarController());
}

void Torvex_Particles::UpdateWheel(WheelParticles& particles) {
    constexpr float kRimSparksFromRpm = 250, kFullSmolderAbove = 8;
    Torvex_WheelCollider& wheel = *particles.wheelCollider;
    const bool attached = wheel.WheelCollider() && wheel.WheelCollider()->IsEnabled();
    // Rim sparks need a flat tyre on a wheel that is still attached and turning at 250 rpm or
    // more, in either direction.
    SetEmitting(particles.rimSparks, attached && wheel.deflated && std::abs(wheel.WheelCollider()->Rpm()) >= kRimSparksFromRpm);
    // The exchange stores the new state and returns the old one, so the burst plays only on the
    // frame when the tyre goes flat.
    if (!std::exchange(particles.wasDeflated, wheel.deflated) && wheel.deflated)
        PlayBurstAt(blowoutInstance, wheel.transform->Position());

    // Smouldering grows over the 8 degrees above its threshold: 4 degrees above gives 0.5.
    const float temperature = wheel.totalWheelTemp, smolder = Clamp01((temperature - SMOLDER_TEMPERATURE) / kFullSmolderAbove);
    // A skid takes precedence and uses the real slip. A hot tyre that is not skidding borrows the
    // smoulder volume in place of slip, and otherwise all smoke of this wheel stops.
    if (attached && wheel.isSkidding) particles.EnableParticleByIndex(wheel.groundIndex, wheel.TotalSlip(), temperature);
    else if (attached && tireSmolder && smolder > 0)
        particles.EnableParticleByIndex(wheel.groundIndex, maxSmolderVolume * smolder, temperature);
    else particles.DisableParticles();
}

// A cold tyre gives little smoke, however it slips.
void Torvex_Particles::WheelParticles::EnableParticleByIndex(int index, float totalSlip, float totalTemp) {
    // Heat runs from 0 at 20 degrees to 1 at 125. At 72.5 it is 0.5, so a slip of 0.8 emits with a
    // volume of 0.4.
    const float heat = InverseLerp(20, 125, totalTemp);
    // Every other ground is switched off in the same pass, so smoke does not linger when the wheel
    // rolls onto a new surface. An index that matches no entry silences them all.
    for (int ground = 0; ground < allWheelParticles.Count(); ++ground) {
        if (!allWheelParticles[ground]) continue;
        if (ground == index) allWheelParticles[ground]->Emit(true, heat * totalSlip, heat);
        else allWheelParticles[ground]->Emit(false, 0);
    }
}

void Torvex_Particles::FadeImpactLights() {
    for (const ContactSparks& contact : contactSparks) {
        if (!contact.light || !contact.light->IsEnabled()) continue;
        const float faded = static_cast<float>(Time::Now() - contact.litAt) / impactLightFadeSeconds;
        // Fades from the intensity stored at the hit and not from the current one, which keeps the
        // fade linear whatever the frame rate.
        contact.light->intensity = Lerp(contact.baseIntensity, 0, faded);
        contact.light->SetEnabled(faded < 1);
    }
}

void Torvex_Particles::UpdateDamageSmoke(Torvex_CarController& car) {
    constexpr float kSmokesBelow = 0.7f;
    const Ref<Torvex_DamageMechanics>& mechanics = car.DamageMechanics();
    SetEmitting(damageFireInstance, mechanics && mechanics->IsActiveAndEnabled() && mechanics->IsOnFire());
    if (!damageSmokeInstance) return;
    // Without damage mechanics, zone 0 stands in for the engine.
    float health = car.Damage()->GetZoneHealth(mechanics ? mechanics->engineZone : 0);
    // Heat alone can cause smoke: full heat caps health at 0.5, and an undamaged engine starts to
    // smoke once its heat passes 0.6.
    if (mechanics) health = std::min(health, 1 - mechanics->EngineHeat01() / 2);
    SetEmitting(damageSmokeInstance, health < kSmokesBelow);
    // At a health of 0.35 harm is 0.5, which gives a rate of 17, a grey of 0.46 and an opacity of
    // 0.475.
    const float harm = InverseLerp(kSmokesBelow, 0, health), grey = Lerp(0.8f, 0.12f, harm);
    damageSmokeInstance->rate = Lerp(6, 28, harm);
    damageSmokeInstance->SetStartColor({grey, grey, grey, Lerp(0.35f, 0.6f, harm)});
}

// --- contacts ---

void Torvex_Particles::OnCollision(const Collision& collision) {
    constexpr float kLeastSpeed = 5, kHardest = 10;
    if (!IsEnabled() || collision.contacts.empty() || collision.relativeVelocity.Length() < kLeastSpeed) return;
    // Sparks that are still playing are left alone, so a hit that finds the whole pool busy shows
    // nothing.
    const auto idle =
        std::ranges::find_if(contactSparks, [](const ContactSparks& one) { return one.sparks && !one.sparks->IsPlaying(); });
    if (!collisionFilter.Contains(collision.object->layer) || idle == contactSparks.end()) return;
    // An impulse of 15000 gives a strength of 2, and from 75000 on it stays at 10. The emission
    // rate below uses the uncapped impulse, here 30.
    const float impulse = collision.impulse.Length(), strength = std::min(impulse / 7500, kHardest);
    idle->sparks->transform->SetPosition(collision.contacts[0].point);
    idle->sparks->rate = impulse / 500;
    Restart(idle->sparks);
    // Extra particles begin above a strength of 0.5. A strength of 2 gives 1.5 / 9.5, about 0.16,
    // so a maximum of 20 adds 3.
    idle->sparks->Emit(RoundToInt(InverseLerp(0.5f, kHardest, strength) * static_cast<float>(impactExtraParticlesMax)));
    if (!impactLights || !idle->light || strength < impactLightMinImpulse) return;
    // Strengths from 2 to 10 map to intensities from 1.5 to 4, so 6 gives 2.75. The stored copy
    // and the time below are what FadeImpactLights works from.
    idle->light->intensity = idle->baseIntensity = Remap(strength, 2, kHardest, 1.5f, 4);
    idle->light->SetEnabled(true);
    idle->litAt = Time::Now();
}

void Torvex_Particles::OnScrape(const Collision& collision) {
    constexpr float kLeastSpeed = 0.75f, kRampSeconds = 3;
    if (!IsEnabled()) return;
    const float speed = collision.relativeVelocity.Length();
    // Losing contact, slowing down or touching a filtered layer ends the scrape and also resets
    // its ramp.
    if (collision.contacts.empty() || speed < kLeastSpeed || !collisionFilter.Contains(collision.object->layer))
        return StopAllScratch();
    scrapeTime += Time::Delta();
    // With a delay of 1 s and a maximum of 3, sparks are doubled after 2.5 s of scraping. A
    // maximum set below 1 counts as 1, so a long scrape does not thin them out.
    const float multiplier = Lerp(1, std::max(scrapeRampMaxMultiplier, 1.f), (scrapeTime - scrapeRampDelay) / kRampSeconds);
    // Each system takes the contact of the same position. With two contacts and five systems the
    // last three are switched off, and contacts beyond the pool get no sparks.
    for (size_t i = 0; i < scratchSparks.size(); ++i) {
        const bool touches = i < collision.contacts.size();
        if (touches && scratchSparks[i]) {
            scratchSparks[i]->transform->SetPosition(collision.contacts[i].point);
            scratchSparks[i]->rate = speed * multiplier;
        }
        SetEmitting(scratchSparks[i], touches);
    }
}

void Torvex_Particles::StopAllScratch() {
    scrapeTime = 0;
    for (const Ref<ParticleSystem>& sparks : scratchSparks) SetEmitting(sparks, false);
}

// --- what breaks ---

void Torvex_Particles::PlayBurstAt(const Ref<ParticleSystem>& burst, Vector3 position) {
    if (!burst) return;
    // A single copy serves every burst of its kind, so a second one soon after the first moves it
    // and starts it again.
    burst->transform->SetPosition(position);
    Restart(burst);
}

// Detached parts and wheels share one debris copy. The car is compared first, so another car's
// loss does not throw debris here.
void Torvex_Particles::OnPartDetachedVFX(Car car, const Ref<Torvex_DetachablePart>& part) {
    if (car == CarController() && part) PlayBurstAt(detachDebrisInstance, part->transform->Position());
}

void Torvex_Particles::OnWheelDetachedVFX(Car car, const Ref<Torvex_WheelCollider>& wheel) {
    if (car == CarController() && wheel) PlayBurstAt(detachDebrisInstance, wheel->transform->Position());
}

void Torvex_Particles::OnLightBrokenVFX(Car car, const Ref<Torvex_Light>& light) {
    if (car == CarController() && light) PlayBurstAt(glassShardInstance, light->transform->Position());
}
