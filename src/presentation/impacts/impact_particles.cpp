/*
 * Builds a particle system for each effect type and works out the start position, velocity, size
 * and look of the particles thrown into them. Build has to come first, as the other methods use
 * the systems, spark frame, ground plane and flame slots that it makes. Emit then draws world
 * directions from a Spray, converts the result into the target's space and lets Dress add colour,
 * mesh and turning. FollowCamera supplies the frame and velocity that sparks are measured against,
 * and PlaceGround moves the one collision plane that the systems share.
 */
#include "presentation/impacts/impact_particles.h"

#include "engine/assets/content.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/physics.h"
#include "presentation/impacts/impact_fx_math.h"
#include "presentation/impacts/impact_fx_placeholders.h"

namespace {

bool IsPiece(ImpactFxType type) { return type == ImpactFxType::Debris || type == ImpactFxType::Flakes; }

// The directions in which the particles of one emission fly.
class Spray {
public:
    // Keeps a reference to the shape, so a Spray must not outlive the FxType it was made from.
    Spray(const FxType& shape, const ImpactEmission& emission, bool reversed) : shape(shape) {
        normal = emission.normal.LengthSquared() > 1e-6f ? emission.normal.Normalized() : Vector3::Up();
        if (reversed) normal = -normal;
        // A carrier slower than 0.1 m/s has no usable direction, so it leaves no trail.
        const Vector3 trail = emission.carrier.LengthSquared() > 0.01f ? -emission.carrier.Normalized() : Vector3();
        // For a nearly vertical normal this product is close to zero and cannot be normalized;
        // then there is no extra sideways scatter.
        const Vector3 across = Cross(normal, Vector3::Up());
        if (across.LengthSquared() > 1e-4f) side = across.Normalized() * shape.sideWeight;
        middle = normal * shape.normalWeight + Vector3::Up() * (shape.upWeight * emission.upScale) + trail * shape.trailWeight;
    }

    Vector3 Next() const {
        const Vector3 chance = Random::InSphere() * shape.spread;
        // Flatten takes away the part of the random offset that lies along the normal: at 0 the
        // scatter stays round, at 1 it lies wholly in the plane of the surface.
        const Vector3 sum = middle + chance - normal * (shape.flatten * Dot(normal, chance)) + side * Random::Range(-1.f, 1.f);
        return sum.LengthSquared() < 1e-6f ? Vector3::Up() : sum.Normalized();
    }

private:
    const FxType& shape;
    Vector3 normal, side, middle;
};

Color PickPaint(const ImpactEmission& emission) {
    // With a bShare of 0.25 about one piece in four takes b, the others a.
    if (emission.palette) return Random::Value() < emission.palette->bShare ? emission.palette->b : emission.palette->a;
    return emission.otherPaint && Random::Chance(0.5f) ? *emission.otherPaint : emission.color;
}

int CountOf(const Ref<ParticleSystem>& system) { return system ? static_cast<int>(system->Particles().size()) : 0; }

}  // namespace

void ImpactParticles::Build(Transform& parent, const Ref<ImpactFxSettings_SO>& given) {
    settings = given;
    sparkFrame = SceneObject::Make("SparkFrame", &parent)->transform;
    groundPlane = SceneObject::Make("DebrisGround", &parent)->transform;
    // Far below the world, so that nothing bounces on it before PlaceGround has run for the first
    // time.
    groundPlane->SetPosition({0, -10000, 0});
    // Collects the layers that count as road, one bit for each. Without a surface map the mask
    // stays 0 and PlaceGround uses its fallback height.
    for (int layer = 0; layer < 32 && settings->surfaceMap; ++layer)
        if (settings->surfaceMap->GetSurface(layer) == ImpactSurface::Road) roadMask |= 1u << layer;
    // Before the flame slots, because these are cloned from the finished flame system.
    for (ImpactFxType type : EnumValues<ImpactFxType>()) systems[static_cast<size_t>(type)] = BuildSystem(type, parent);
    BuildFlameSlots();
}

Ref<ParticleSystem> ImpactParticles::BuildSystem(ImpactFxType type, Transform& parent) {
    const FxType& fx = settings->Get(type);
    const Ref<SceneObject> object = fx.prefab ? Clone(fx.prefab, &parent) : SceneObject::Make({}, &parent);
    object->name = EnumName(type);
    object->layer = LayerNamed(FxLayerName);
    // Only the placeholder gets a system added. A prefab without one ends as a null entry, which
    // users of GetSystem must expect.
    if (!fx.prefab) ImpactFxPlaceholders::Configure(type, *object->Add<ParticleSystem>(), fx);
    const Ref<ParticleSystem> system = object->Get<ParticleSystem>();
    if (!system) return {};

    system->Clear();
    system->loop = true;
    // The system plays on but throws nothing by itself; particles come in through explicit Emit
    // calls.
    system->emits = false;
    system->space =
        type == ImpactFxType::Sparks || type == ImpactFxType::ExhaustFlame ? ParticleSpace::Custom : ParticleSpace::World;
    // For flames the parent only holds the place until BindFlameSlot puts a car there. Types in
    // world space do not use it.
    system->customSpace = type == ImpactFxType::Sparks ? sparkFrame.Get() : &parent;
    system->maxParticles = fx.maxParticles;
    system->gravity = fx.gravity;
    system->collisionPlane = groundPlane;
    system->shadowCasting = ShadowCasting::Off;
    system->receivesShadows = false;
    system->reflectionProbeUsage = ReflectionProbeUsage::Off;
    if (fx.material) system->SetSharedMaterials({fx.material});
    system->Play();
    return system;
}

ParticleSystem* ImpactParticles::GetSystem(ImpactFxType type) const { return systems[static_cast<size_t>(type)].Get(); }

int ImpactParticles::LiveParticles(ImpactFxType type) const {
    // The first slot is the type's own system, so summing the slots alone counts it once.
    if (type != ImpactFxType::ExhaustFlame) return CountOf(GetSystem(type));
    int flames = 0;
    for (const Ref<ParticleSystem>& slot : flameSlots) flames += CountOf(slot);
    return flames;
}

void ImpactParticles::Clear() {
    // Goes through the common parent, so that the cloned flame slots are cleared along with the
    // systems in the array.
    for (const Ref<ParticleSystem>& system : sparkFrame->Parent()->GetAllInChildren<ParticleSystem>()) system->Clear();
}

// --- throwing ---

void ImpactParticles::Emit(ImpactFxType type, const FxType& fx, int count, const ImpactEmission& emission,
                           ParticleSystem* target) {
    if (!target) target = GetSystem(type);
    if (!target) return;
    // Pieces fly against the normal. With pieceShape only the directions come from the debris
    // recipe; speed, size and lifetime still come from fx.
    const Spray spray(emission.pieceShape ? settings->debris : fx, emission, emission.pieceShape || IsPiece(type));
    const float speedFactor = Lerp(0.6f, 1, emission.intensity) * emission.speedScale;
    const float sizeFactor = Lerp(1, fx.sizeAtFullIntensity, emission.intensity) * emission.sizeScale;
    const Transform* space = target->Space();
    const Matrix intoSpace = space ? space->World().Inverse() : Matrix();
    for (int i = 0; i < count; ++i) {
        Vector3 velocity = spray.Next() * (AnyWithin(fx.speed) * speedFactor), position = emission.point;
        // Limited before the carrier's share is added, so the limits hold for the dust's own rise
        // and sink and not for what it inherits.
        if (type == ImpactFxType::Dust) velocity.y = Clamp(velocity.y, -DustMaxSink, DustMaxRise);
        velocity += emission.carrier * fx.inherit;
        if (emission.subframe > 0) {
            const float share = Random::Value();
            // Spreads the particles over the way travelled and lets each fly for the time since
            // its birth. With a subframe of 0.02 s and a share of 0.25, it starts a quarter along
            // the way and has already flown 0.015 s.
            position = Lerp(emission.from, emission.point, share) + velocity * ((1 - share) * emission.subframe);
        }
        // The spark frame itself moves at this velocity, so it would otherwise be counted twice.
        // It comes after the subframe step, which needs the velocity in the world.
        if (type == ImpactFxType::Sparks) velocity -= frameVelocity;

        Particle particle;
        particle.position = intoSpace.Point(position);
        particle.velocity = space ? space->DirectionToLocal(velocity) : velocity;
        particle.lifetime = AnyWithin(fx.lifetime);
        // A sizePower above 1 pulls the roll towards 0: with a power of 2, a roll of 0.5 becomes
        // 0.25.
        particle.size = sizeFactor * Within(fx.size, std::pow(Random::Value(), fx.sizePower));
        Dress(particle, type, emission, *target);
        // After Dress, which overwrites the colour, so that the tint also reaches palette and
        // shard colours.
        particle.color = particle.color * fx.tint;
        target->Emit(particle);
    }
    emitted += count;
}

// Its colour, its mesh, and how it turns.
void ImpactParticles::Dress(Particle& particle, ImpactFxType type, const ImpactEmission& emission,
                            const ParticleSystem& system) const {
    particle.color = type == ImpactFxType::Flakes ? PickPaint(emission) : emission.color;
    if (type == ImpactFxType::Debris) {
        const auto [color, shard] = PickShard(emission);
        particle.color = color;
        // A system with fewer meshes than there are shards keeps its default mesh, since the index
        // could point past its list.
        if (system.meshes.Count() >= ShardCount) particle.mesh = shard;
    }
    if (IsPiece(type)) {
        particle.angles = Random::InSphere() * 180;
        // A random tumble is given only where the system does not already derive spin from speed.
        if (system.spinBySpeed == 0) particle.tumble = Random::InSphere() * 720;
    } else if (type != ImpactFxType::Sparks) {
        particle.rotation = Random::Range(0.f, 360.f);
        particle.spin = AnyWithin(system.spin);
    }
}

std::pair<Color, int> ImpactParticles::PickShard(const ImpactEmission& emission) const {
    const int plastic = Random::Chance(0.5f) ? ShardPlasticA : ShardPlasticB;
    if (emission.palette) return {PickPaint(emission), plastic};
    // One roll is used up share by share. With shares of 0.2 black, 0.3 white and 0.1 glass, a
    // roll of 0.45 falls to 0.25 and then to -0.05, which is white; 0.55 ends at 0.05, which is
    // glass. What remains is painted.
    float roll = Random::Value();
    if ((roll -= settings->debrisBlackShare) < 0) return {settings->debrisBlack, plastic};
    if ((roll -= settings->debrisWhiteShare) < 0) return {settings->debrisWhite, plastic};
    if (roll < settings->debrisGlassShare) return {settings->debrisGlass, ShardGlass};
    return {PickPaint(emission), ShardPaint};
}

void ImpactParticles::PlaceGround(Vector3 point) {
    constexpr float kLift = 0.3f;
    // The first point of a frame wins. The exchange stores the current frame even when it returns
    // here.
    if (std::exchange(groundFrame, Time::Frame()) == Time::Frame()) return;
    RayHit hit;
    // Starts a little above the point, so that a point slightly under the road still finds it; the
    // probe is longer by the same lift.
    const Ray down{point + Vector3::Up() * kLift, -Vector3::Up()};
    if (roadMask != 0 && Physics::Raycast(down, hit, settings->groundProbe + kLift, roadMask))
        groundPlane->SetPose(hit.point, Quaternion::FromTo(Vector3::Up(), hit.normal));
    else
        groundPlane->SetPose(point - Vector3::Up() * GroundFallbackDrop, {});
}

void ImpactParticles::FollowCamera(Vector3 position, float seconds) {
    ParticleSystem* sparks = GetSystem(ImpactFxType::Sparks);
    if (!sparks) return;
    // Without a previous position, at the start or after ForgetCamera, the camera counts as
    // standing still.
    const Vector3 velocity = framePrev ? (position - *framePrev) / seconds : Vector3();
    // After a jump the old smoothed velocity stays, while the frame still moves to the new place.
    // The exponential makes the smoothing independent of the frame rate: a step of 0.02 s covers
    // about 26% of the difference.
    if (velocity.Length() <= MaxFrameSpeed)
        frameVelocity = Lerp(frameVelocity, velocity, 1 - std::exp(-FrameVelocitySharpness * seconds));
    framePrev = position;
    sparkFrame->SetPosition(position);
    // The air stands still in the world, not in the frame: this gives back a part of its drag.
    sparks->force = frameVelocity * -(sparks->drag * (1 - settings->sparkFollow));
}

// --- flames ---

void ImpactParticles::BuildFlameSlots() {
    // Slot 0 is the type's own system and not a copy. If that is null, all slots stay null and
    // FlameSlot returns null.
    const Ref<ParticleSystem> first = flameSlots[0] = GetSystem(ImpactFxType::ExhaustFlame);
    for (size_t slot = 1; first && slot < flameSlots.size(); ++slot) {
        flameSlots[slot] = Clone(first, first->transform->Parent());
        flameSlots[slot]->object->name = first->object->name + " " + std::to_string(slot);
        flameSlots[slot]->Play();
    }
}

ParticleSystem* ImpactParticles::FlameSlot(const Ref<Transform>& car, bool isPlayer) {
    if (!flameSlots[0]) return nullptr;
    if (isPlayer) return BindFlameSlot(0, car);
    // A car that already holds a slot keeps it, so that its burning flames are not cut off. Only
    // then is a slot taken that has no car or no live flames.
    for (size_t slot = 1; slot < flameSlots.size(); ++slot)
        if (flameSlots[slot]->customSpace == car) return flameSlots[slot].Get();
    for (size_t slot = 1; slot < flameSlots.size(); ++slot)
        if (!flameSlots[slot]->customSpace || CountOf(flameSlots[slot]) == 0) return BindFlameSlot(slot, car);
    return nullptr;
}

ParticleSystem* ImpactParticles::BindFlameSlot(size_t slot, const Ref<Transform>& car) {
    ParticleSystem& flames = *flameSlots[slot];
    // Flames are stored relative to their car, so those left from the previous one would jump to
    // the new car.
    if (std::exchange(flames.customSpace, car) != car) flames.Clear();
    return &flames;
}

// --- warming up ---

int ImpactParticles::WarmupEmit(Vector3 point, Vector3 right) {
    int served = 0;
    for (size_t type = 0; type < systems.size(); ++type) {
        if (!systems[type]) continue;
        // The row starts 0.75 m to the left and takes 0.3 m per type, so type 1 lies at -0.45 m. A
        // type without a system leaves its gap.
        const Vector3 place = point + right * (0.3f * static_cast<float>(type) - 0.75f);
        Particle particle;
        particle.position = systems[type]->Space() ? systems[type]->Space()->ToLocal(place) : place;
        particle.lifetime = 2;
        particle.size = 0.3f;
        systems[type]->Emit(particle);
        ++served;
    }
    return served;
}

std::string ImpactParticles::WarmupState() const {
    std::string state;
    for (const Ref<ParticleSystem>& system : systems)
        if (system) state += " " + system->object->name + "=" + std::to_string(CountOf(system));
    return state;
}
