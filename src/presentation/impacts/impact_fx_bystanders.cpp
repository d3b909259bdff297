// The impacts of traffic and of props, which carry no sensor.
#include "engine/physics/collision.h"
#include "presentation/impacts/contact_ownership.h"
#include "presentation/impacts/impact_fx_math.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/impacts/props/impact_prop.h"
#include "presentation/impacts/props/prop_impact_events.h"
#include "vehicle_bridge/extras/impact_paint_source.h"

// Empty if there is no body, no paint source on it, or no paint known to the source; callers
// choose their own fallback.
std::optional<Color> ImpactFxSystem::TryGetPaint(const RigidBody* body) {
    if (!body) return std::nullopt;
    const Ref<IImpactFxPaintSource> source = body->Get<IImpactFxPaintSource>();
    return source ? source->TryGetImpactPaint() : std::nullopt;
}

// A prop sits on a wall surface and is told apart by its component, so ImpactContact::Of can leave
// it to PropHit.
bool ImpactFxSystem::IsProp(ImpactSurface surface, const SceneObject& other) {
    return surface == ImpactSurface::Wall && other.Get<ImpactProp>();
}

// --- traffic ---

ImpactFxReject ImpactFxSystem::TrafficContact(const Ref<RigidBody>& body, const Collision& collision, bool stay) {
    // The static entry for traffic bodies. Distance to the player is tested before the contact is
    // worked out, which spares distant cars that cost.
    if (!Instance || !body || benchDisabled) return ImpactFxReject::Disabled;
    if (!Instance->NearPlayerForAi(body->Position())) return ImpactFxReject::AiRule;
    return Instance->OnTrafficCollision(*body, collision, stay);
}

// The first touch becomes a blow, a lasting one a scrape. Both go through the record kept for the
// body.
ImpactFxReject ImpactFxSystem::OnTrafficCollision(const RigidBody& body, const Collision& collision, bool stay) {
    using Tags = ImpactContactOwnership;
    if (collision.contacts.empty() || !settings->surfaceMap) return ImpactFxReject::Disabled;
    const std::string& tag = collision.object->tag;
    // Contacts with these cars are left to the other side; showing them here as well would double
    // the effect.
    if (tag == Tags::PlayerTag || tag == Tags::AiCarTag || tag == Tags::OpponentTag) return ImpactFxReject::NotOwner;
    const std::optional<ImpactContact> contact = ImpactContact::Of(collision, body, *settings->surfaceMap);
    if (!contact || contact->surface == ImpactSurface::Road) return ImpactFxReject::Disabled;
    // Two traffic cars both report their contact, and the one with the lower id shows it. Of
    // bodies 12 and 30, body 30 steps back here.
    if (contact->surface == ImpactSurface::Car && collision.body && collision.body->Id() < body.Id())
        return ImpactFxReject::NotOwner;
    if (!stay) return TrafficImpact(body, *contact);
    // The maximum is kept per body. A slower contact of the same step returns None, as it is no
    // failure.
    return Record(body).slide.Offer(contact->slideSpeed) ? TrafficScrape(body, *contact) : ImpactFxReject::None;
}

// Builds a contact by hand from the two bodies, as there is no collision to read. The pushed car
// is the one that throws the particles.
ImpactFxReject ImpactFxSystem::PolicePlow(const Ref<RigidBody>& police, const Ref<RigidBody>& car, Vector3 point) {
    if (!Instance || !police || !car || benchDisabled) return ImpactFxReject::Disabled;
    if (!Instance->NearPlayerForAi(car->Position())) return ImpactFxReject::AiRule;
    const Vector3 center = car->WorldCenterOfMass(), away = (center - police->WorldCenterOfMass()).Flat();
    // With the centres less than 1 cm apart on the flat there is no usable direction between them,
    // so the police car's forward axis stands in.
    const Vector3 normal = away.LengthSquared() > 1e-4f ? away.Normalized() : police->transform->Forward();
    // The point is raised or lowered to the pushed car's centre of mass. The normal speed is the
    // closing speed: 20 m/s behind 5 m/s gives 15, and a car that pulls away gives 0.
    return Instance->TrafficImpact(*car, {.surface = ImpactSurface::Car,
                                          .point = {point.x, center.y, point.z},
                                          .normal = normal,
                                          .carrier = (police->Velocity() + car->Velocity()) / 2,
                                          .normalSpeed = std::max(Dot(police->Velocity() - car->Velocity(), normal), 0.f),
                                          .otherPaint = TryGetPaint(police.Get())});
}

ImpactFxReject ImpactFxSystem::TrafficImpact(const RigidBody& body, const ImpactContact& contact) {
    const float intensity = ImpactFxMath::ImpactIntensity(contact.normalSpeed, contact.deltaV, *settings);
    // Tested before Record is called, so that a weak blow does not take the record of another car.
    if (intensity <= 0) return ImpactFxReject::Intensity;
    TrafficRecord& record = Record(body);
    if (Time::Now() < record.nextBurst) return ImpactFxReject::Cooldown;
    // CarBurst runs only if the AI rule lets the contact through. Either one leaves its reason in
    // LastReject.
    if (!AllowsAiContact(contact.point) ||
        !CarBurst(TrafficFx(record, body, contact, intensity), body.transform->Forward(), true))
        return LastReject;
    // The cooldown starts with a burst that was shown; a refused one may be tried again at the
    // next contact.
    record.nextBurst = Time::Now() + settings->cooldown;
    ++stats.externalBursts;
    return ImpactFxReject::None;
}

ImpactFxReject ImpactFxSystem::TrafficScrape(const RigidBody& body, const ImpactContact& contact) {
    const float intensity = ImpactFxMath::SlideIntensity(contact.slideSpeed, *settings);
    if (intensity <= 0) return ImpactFxReject::Intensity;
    TrafficRecord& record = Record(body);
    const CarContactFx fx = TrafficFx(record, body, contact, intensity);
    // A live stream is just fed with the new contact. The update fails once the stream has ended
    // or timed out, and a new one is begun below.
    if (ScrapeUpdate(record.scrape, fx)) return ImpactFxReject::None;
    // If the start is refused, the record gets an empty handle and the next sliding contact tries
    // again.
    if (AllowsAiContact(contact.point)) record.scrape = ScrapeBegin(body.transform, fx);
    return LastReject;
}

// A car without a record takes over the one that has been unused for longest.
ImpactFxSystem::TrafficRecord& ImpactFxSystem::Record(const RigidBody& body) {
    auto record = std::ranges::find(traffic, body.Id(), &TrafficRecord::id);
    if (record == traffic.end()) {
        // The takeover clears paint, cooldown and scrape handle of the former car. A stream it
        // still had is no longer updated and ends by its timeout.
        record = std::ranges::min_element(traffic, {}, &TrafficRecord::lastUse);
        *record = {};
        record->id = body.Id();
    }
    // Each lookup counts as use, which protects cars in steady contact from being replaced.
    record->lastUse = Time::Now();
    return *record;
}

CarContactFx ImpactFxSystem::TrafficFx(TrafficRecord& record, const RigidBody& body, const ImpactContact& contact,
                                       float intensity) const {
    // Looked up once and kept for as long as the car holds its record, with the alpha forced to
    // opaque.
    if (!record.paint) record.paint = TryGetPaint(&body).value_or(settings->trafficFallbackPaint).WithAlpha(1);
    return {contact, contact.carrier, contact.carrier, intensity, *record.paint};
}

// --- props ---

ImpactFxReject ImpactFxSystem::PropHit(const PropImpactInfo& info) {
    const PropLook* look = settings->TryGetPropLook(info.Profile);
    if (benchDisabled || !look) return ImpactFxReject::Disabled;
    const bool isPlayer = IsPlayersHit(info);
    // The player's own hits skip this rule; Burst still checks the view for them.
    if (!isPlayer && !AllowsAiContact(info.ContactPoint)) return LastReject;
    // The report is in km/h, while the intensity functions take m/s: 36 km/h is passed as 10. No
    // change of velocity is known, hence the 0.
    const float speed = info.ImpactSpeedKmh / ImpactFxMath::MsToKmh,
                intensity = ImpactFxMath::ImpactIntensity(speed, 0, *settings);
    if (intensity <= 0) return LastReject = ImpactFxReject::Intensity;
    // Comes before the bursts, so the player feels a hit even when the particle budget refuses to
    // show it.
    if (isPlayer) PlayerPropHaptics(info.Profile, speed, intensity, false);
    if (!PropBursts(*look, info, intensity, isPlayer)) return LastReject;
    ++stats.propBursts;
    return ImpactFxReject::None;
}

bool ImpactFxSystem::IsPlayersHit(const PropImpactInfo& info) {
    if (info.IsPlayer) return true;
    // A hit not marked as the player's still counts if the car's body sits on the player's
    // transform. The warning is logged once.
    if (!info.CarRigidbody || info.CarRigidbody->transform != Player.Get()) return false;
    if (!std::exchange(propPlayerFlagWarned, true))
        LogWarning("[Haptics] PropHit from the player car arrived with IsPlayer=false (counted as player).");
    return true;
}

bool ImpactFxSystem::PropBursts(const PropLook& look, const PropImpactInfo& info, float intensity, bool isPlayer) {
    const RigidBody* car = info.CarRigidbody.Get();
    const Vector3 velocity = car ? car->Velocity() : Vector3(), carrier = velocity * look.carrier;
    // Pieces are thrown against the car's direction of travel, or upwards if it moves at less than
    // 0.1 m/s on the flat.
    const Vector3 normal = velocity.Flat().LengthSquared() > 0.01f ? -velocity.Flat().Normalized() : Vector3::Up();
    const auto thrown = [&](float follow, Color color) {
        // For the player the carrier is drawn towards the car's velocity at the contact. At 20
        // m/s, with a look carrier of 0.5 and a follow of 0.5, it goes from 10 to 15 m/s.
        const Vector3 followed = isPlayer && car ? Lerp(carrier, car->PointVelocity(info.ContactPoint), follow) : carrier;
        return ImpactEmission{info.ContactPoint, normal, followed, intensity, color};
    };

    // One shown burst is enough for success, and a refused one does not stop the others from being
    // tried.
    bool shown = false;
    if (look.sparks > 0) {
        ImpactEmission sparks = thrown(settings->sparkFollow, Color::White());
        sparks.speedScale = look.sparkSpeed;
        sparks.pieceShape = true;
        shown |= Burst(ImpactFxType::Sparks, sparks, look.sparks);
    }
    if (look.pieces > 0) {
        ImpactEmission pieces = thrown(settings->playerFollow, look.pieceA);
        pieces.palette = {look.pieceA, look.pieceB, look.pieceBShare};
        pieces.sizeScale = look.pieceSize > 0 ? look.pieceSize : 1;
        const bool varies = look.piecesMin > 0 && look.piecesMin < look.pieces;
        // Squaring the random value favours small numbers of pieces: between 1 and 3, a value of
        // 0.5 gives 1.5 rather than 2.
        const float countScale = varies ? Lerp(look.piecesMin, look.pieces, std::pow(Random::Value(), 2.f)) : look.pieces;
        shown |= Burst(ImpactFxType::Debris, pieces, countScale);
    }
    if (look.dust > 0) shown |= Burst(ImpactFxType::Dust, thrown(settings->playerFollow, look.dustTint), look.dust);
    return shown;
}

void ImpactFxSystem::PlayerPropHaptics(const Ref<PropImpactProfile_SO>& profile, float speedMs, float intensity,
                                       bool fromSensor) {
    if (!haptics || !haptics->Active()) return;
    // Each path owns one bit, 1 for the sensor and 2 for PropHit. The bit is set on the first
    // touch, so each path is logged once.
    if (const int path = fromSensor ? 1 : 2; !(std::exchange(propPathsSeen, propPathsSeen | path) & path))
        LogInfo(Format("[Haptics] first player prop touch via {0} intensity={1:F2}", fromSensor ? "sensor contact" : "PropHit",
                       intensity));
    const PropLook* look = settings->TryGetPropLook(profile);
    // A prop that should feel like a crash is measured again against the haptics' own full speeds;
    // the intensity passed in is used for ordinary props alone.
    if (look && look->hapticAsImpact) haptics->Impact(settings->haptics.ImpactIntensity(speedMs, 0, *settings));
    else haptics->Prop(intensity);
}
