#include "race/scoring/player_collision_impact_sensor.h"

#include "career/constants/race_constants.h"
#include "engine/physics/collision.h"
#include "foundation/events/hubs.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "vehicle_bridge/parts/other_car.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(PlayerCollisionImpactSensor) {
    FIELD(stayEventCooldown);
    FIELD(debugLogs);
}

void PlayerCollisionImpactSensor::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    carRigidbody = controller->Get<RigidBody>();
    const Ref<DravikProxyControllerBase> proxy = controller->GetCarComponent<DravikProxyControllerBase>();
    if (proxy && proxy->isPlayer()) crashClassifier.emplace(RaceConstants_SO::Instance()->crash);
}

void PlayerCollisionImpactSensor::OnEnableInit() {
    if (!crashClassifier) return;
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&PlayerCollisionImpactSensor::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&PlayerCollisionImpactSensor::OnRaceEnd>(this));
}

void PlayerCollisionImpactSensor::OnDisableInit() {
    subscriptions.Clear();
    isRacing = false;
    tradingPaintContacts.clear();
}

CrashSource PlayerCollisionImpactSensor::SourceOf(const Collision& collision) {
    const CrashSettings& settings = RaceConstants_SO::Instance()->crash;
    if (PropImpactManager::IsPropCollider(*collision.collider)) return CrashSource::Prop;
    if (settings.trafficLayers.Contains(collision.object->layer)) return CrashSource::Traffic;
    return settings.vehicleLayers.Contains(collision.object->layer) ? CrashSource::Vehicle : CrashSource::Wall;
}

void PlayerCollisionImpactSensor::RaiseImpact(float impulse, const Collision& collision, bool hitProp) const {
    InGameHub::PlayerCollisionImpact(impulse, collision.relativeVelocity.Length() * 3.6f, SpeedKmhOf(*carRigidbody), hitProp);
}

void PlayerCollisionImpactSensor::OnCollisionEnterProxy(const Collision& collision) {
    if (!crashClassifier) return;
    const float impulse = collision.impulse.Length();
    const CrashSource source = SourceOf(collision);
    BeginLastingContact();
    RaiseImpact(impulse, collision, source == CrashSource::Prop);
    HandleVehicleContact(collision, impulse);

    const CrashClassifier::Verdict verdict =
        crashClassifier->Enter(impulse, carRigidbody->Mass(), source, SpeedKmhOf(*carRigidbody), Time::Now(), collision.collider);
    if (verdict.result == CrashClassifier::Result::Crash) InGameHub::PlayerCrash(verdict.info);
}

void PlayerCollisionImpactSensor::OnCollisionStayProxy(const Collision& collision) {
    if (!crashClassifier) return;
    const float impulse = collision.impulse.Length();
    const CrashSource source = SourceOf(collision);
    HandleVehicleContact(collision, impulse);
    crashClassifier->AddStayStep(impulse, source, Time::Now(), collision.collider);
    stay.impulse += impulse;
    stay.hasNonProp |= source != CrashSource::Prop;
    if (Time::Now() < stay.nextEventTime) return;

    const LastingContact told = stay;
    BeginLastingContact();
    RaiseImpact(told.impulse, collision, !told.hasNonProp);
    const CrashClassifier::Verdict verdict =
        crashClassifier->CloseStayWindow(carRigidbody->Mass(), SpeedKmhOf(*carRigidbody), Time::Now(), Time::PhysicsDelta());
    if (verdict.result == CrashClassifier::Result::Scrape) InGameHub::PlayerScrape(verdict.scrapeSeconds, verdict.info);
    if (verdict.result == CrashClassifier::Result::Crash) InGameHub::PlayerCrash(verdict.info);
}

void PlayerCollisionImpactSensor::HandleVehicleContact(const Collision& collision, float impulse) {
    const InRaceBonusSettings& settings = RaceConstants_SO::Instance()->inRaceBonus;
    const int layer = collision.object->layer;
    if (collision.contacts.empty() || !settings.vehicleContactLayers.Contains(layer)) return;

    const Ref<Transform> car = CarOf(*collision.collider);
    if (Time::Now() >= nextVehicleContactEventTime || car != lastVehicleContact) {
        lastVehicleContact = car;
        nextVehicleContactEventTime = Time::Now() + kVehicleContactSpacing;
        InGameHub::PlayerVehicleContact(car);
    }
    const bool rubs = collision.relativeVelocity.Length() >= settings.tradingPaintMinRelativeSpeed;
    if (isRacing && rubs && settings.tradingPaintLayers.Contains(layer)) HandleTradingPaint(collision, impulse, car);
}

// Every touch counts as the car's last, so one long rub scores once.
void PlayerCollisionImpactSensor::HandleTradingPaint(const Collision& collision, float impulse, const Ref<Transform>& car) {
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    const double now = Time::Now();
    std::erase_if(tradingPaintContacts,
                  [&](const auto& last) { return now - last.second >= constants.inRaceBonus.tradingPaintSameCarCooldown; });
    if (!tradingPaintContacts.insert_or_assign(car, now).second) return;

    const float deltaV = CrashClassifier::DeltaVKmh(impulse, carRigidbody->Mass());
    const float kmh = SpeedKmhOf(*carRigidbody);
    const bool serious = constants.crash.IsSerious(deltaV);
    const bool slow = kmh < constants.inRaceBonus.tradingPaintMinSpeedKmh;
    if (debugLogs)
        LogInfo(Format(
            "[TradingPaint] t={0:F2} {1} impulse={2:F0} Δv={3:F1} relVel={4:F2} speed={5:F0} crash={6} slow={7} award={8}", now,
            car->object->name, impulse, deltaV, collision.relativeVelocity.Length(), kmh, serious, slow, !serious && !slow));
    if (!serious && !slow) InGameHub::PlayerTradingPaint(car);
}
