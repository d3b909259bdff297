// What is thrown at once: by a blow, and by a pop of the exhaust.
#include "engine/physics/rigid_body.h"
#include "presentation/impacts/impact_fx_math.h"
#include "presentation/impacts/impact_fx_system.h"

// Each entry is the time at which a burst's longest-lived particles are gone, so slots free
// themselves as time passes. Burst writes over the earliest end.
int ImpactFxSystem::ActiveBursts() const {
    return static_cast<int>(std::ranges::count_if(burstEnds, [](double end) { return end > Time::Now(); }));
}

// Returns true only when particles were emitted. The emit budget is drawn on last, so a burst
// refused for another reason uses none of it.
bool ImpactFxSystem::Burst(ImpactFxType type, const ImpactEmission& emission, float countScale) {
    const FxType& fx = settings->Get(type);
    if (benchDisabled) return Reject(ImpactFxReject::Disabled);
    if (emission.intensity <= 0 || emission.intensity < fx.minIntensity) {
        ++stats.rejectIntensity;
        return Reject(ImpactFxReject::Intensity);
    }
    if (countScale <= 0 || (type == ImpactFxType::Dust && !budget.smoke)) return Reject(ImpactFxReject::Disabled);
    if (!InView(emission.point)) return false;
    if (ActiveBursts() >= budget.maxBursts) return Reject(ImpactFxReject::BurstBudget);

    const bool pieces = type == ImpactFxType::Debris || type == ImpactFxType::Flakes;
    // The debris multiplier thins out solid pieces alone; sparks, flash and dust keep their full
    // count.
    int count = ImpactFxMath::Count(emission.intensity, fx.count, countScale * (pieces ? budget.debrisMultiplier : 1));
    // CarBurst asks for sparks first. The cap keeps a strong blow from claiming more than its
    // share before flakes, dust and debris have asked.
    if (type == ImpactFxType::Sparks)
        count = std::min(count, CeilToInt(SparkEmitShare * static_cast<float>(budget.emitsPerFrame)));
    // The grant replaces the wish, so fewer particles than wanted can still make a burst.
    count = TakeEmits(count);
    if (count <= 0) return Reject(ImpactFxReject::EmitBudget);

    *std::ranges::min_element(burstEnds) = Time::Now() + fx.lifetime.y;
    if (pieces) particles.PlaceGround(emission.point);
    particles.Emit(type, fx, count, emission);
    Remember(type, emission.point, emission.normal, false);
    ++stats.bursts;
    LastReject = ImpactFxReject::None;
    return true;
}

// The sparks decide. If they are refused, nothing else is thrown and the spot is not remembered,
// so a later contact there can try again.
bool ImpactFxSystem::CarBurst(const CarContactFx& fx, Vector3 forward, bool dedupe) {
    const ImpactContact& contact = fx.contact;
    if (dedupe && RecentBurstNear(contact.point)) return Reject(ImpactFxReject::Duplicate);
    const SurfaceLook& look = settings->GetLook(contact.surface);
    const auto thrown = [&](Vector3 carrier, Color color) {
        return ImpactEmission{contact.point, contact.normal, carrier, fx.intensity, color};
    };

    // Sparks of a blow from the side run along the car; those of a blow from the front spray out as pieces do.
    const float headOn = InverseLerp(HeadOnStart, HeadOnFull, std::abs(Dot(contact.normal, forward)));
    // headOn is 0 while the normal stands across the car and grows to 1 as it lines up with the
    // car's forward axis, from front or rear alike. It blends the carrier from that of sparks to
    // that of pieces.
    ImpactEmission sparks = thrown(Lerp(fx.sparkCarrier, fx.pieceCarrier, headOn), Color::White());
    // With a headOnSparkSpeed of 0.6, a headOn of 0.5 scales the surface's spark speed by 0.8.
    sparks.speedScale = look.sparkSpeed * Lerp(1, settings->headOnSparkSpeed, headOn);
    sparks.upScale = look.sparkUp;
    sparks.pieceShape = headOn >= 0.5f;
    if (!Burst(ImpactFxType::Sparks, sparks, look.sparks)) return false;

    ImpactEmission painted = thrown(fx.pieceCarrier, fx.paint);
    painted.otherPaint = contact.otherPaint;
    // These extras may fail one by one without changing the result, for example when the emit
    // budget runs out halfway.
    if (look.flash) Burst(ImpactFxType::Flash, thrown(fx.sparkCarrier, Color::White()));
    if (look.flakes > 0) Burst(ImpactFxType::Flakes, painted, look.flakes);
    if (look.dust > 0) Burst(ImpactFxType::Dust, thrown(fx.pieceCarrier, look.dustTint), look.dust);
    if (look.debris > 0) Burst(ImpactFxType::Debris, painted, look.debris);
    // A ring: once all entries are used, the next spot replaces the oldest.
    burstSpots[burstSpotNext++ % burstSpots.size()] = {contact.point, Time::Now()};
    // A refused extra may have left its reason here, but the burst as a whole succeeded.
    LastReject = ImpactFxReject::None;
    return true;
}

// Both limits must hold: a hit at the same place after the window, or at the same time further
// off, is a new one.
bool ImpactFxSystem::RecentBurstNear(Vector3 point) const {
    return std::ranges::any_of(burstSpots, [&](const BurstSpot& spot) {
        return Time::Now() - spot.time <= DuplicateWindow && Distance(spot.point, point) < DuplicateRadius;
    });
}

// The pipe holds a position in the car's space in x, y and z, and its diameter in w. The flame is
// required; glow, sparks and smoke are added as far as budget and chance allow.
bool ImpactFxSystem::ExhaustPop(const Ref<Transform>& car, const RigidBody* body, Vector4 pipe, float strength, bool isPlayer,
                                bool sound) {
    const ImpactFxSettings_SO& tuning = *settings;
    if (!tuning.exhaustEnabled || !car || benchDisabled) return Reject(ImpactFxReject::Disabled);
    const Vector3 local{pipe.x, pipe.y, pipe.z}, point = car->ToWorld(local);
    if (!(isPlayer ? InView(point) : AllowsAiContact(point))) return false;
    // The slot is found before any emits are taken, so a pop without a free flame costs no budget.
    ParticleSystem* slot = particles.FlameSlot(car, isPlayer);
    if (!slot) return Reject(ImpactFxReject::BurstBudget);
    const int flames = TakeEmits(ImpactFxMath::Count(strength, tuning.exhaustFlame.count, 1));
    if (flames <= 0) return Reject(ImpactFxReject::EmitBudget);

    // A direction of almost zero length cannot be normalized, so the flame then points straight
    // back.
    const bool hasDirection = tuning.exhaustDirection.LengthSquared() > 1e-6f;
    const Vector3 direction = hasDirection ? car->DirectionToWorld(tuning.exhaustDirection).Normalized() : -car->Forward();
    ImpactEmission out{
        .point = point, .normal = direction, .intensity = strength, .sizeScale = pipe.w / tuning.flameReferenceDiameter};
    // The flame is emitted before the carrier is set; what follows gets the velocity of the car at
    // the pipe.
    particles.Emit(ImpactFxType::ExhaustFlame, tuning.exhaustFlame, flames, out, slot);

    out.carrier = body ? body->PointVelocity(point) : Vector3();
    if (tuning.exhaustGlow.count[1] > 0) particles.Emit(ImpactFxType::Flash, tuning.exhaustGlow, TakeEmits(1), out);

    // Flame and glow scale with the pipe's diameter, sparks do not.
    out.sizeScale = 1;
    const auto [fewest, most] = tuning.exhaustSparkCount;
    // With 2 to 5 sparks and a product of 0.5 this gives 2 + floor(4 * 0.5) = 4. A product of
    // exactly 1 would give 6, which the min below brings back to 5.
    const int sparks = fewest + FloorToInt(static_cast<float>(most + 1 - fewest) * Clamp01(Random::Value() * strength));
    particles.Emit(ImpactFxType::Sparks, tuning.exhaustSparks, TakeEmits(std::min(sparks, most)), out);

    if (budget.smoke && Random::Value() < tuning.exhaustSmokeChance)
        particles.Emit(ImpactFxType::Dust, tuning.dust, TakeEmits(1),
                       {.point = point + direction * 0.2f,
                        .normal = direction,
                        .carrier = out.carrier,
                        .intensity = 0.2f,
                        .color = tuning.exhaustSmokeTint,
                        .speedScale = 0.5f,
                        .upScale = 0.6f,
                        .sizeScale = tuning.exhaustSmokeSize});
    // Reached only after a flame was emitted, so a refused pop is silent as well.
    if (sound) popVoices.PlayPop(tuning, *transform, car, local, strength);
    Remember(ImpactFxType::ExhaustFlame, point, direction, false);
    ++stats.exhaustPops;
    LastReject = ImpactFxReject::None;
    return true;
}
