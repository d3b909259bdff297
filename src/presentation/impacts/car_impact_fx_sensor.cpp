#include "presentation/impacts/car_impact_fx_sensor.h"

#include "cars/looks/car_customization_manager.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/custom_color.h"
#include "engine/physics/collision.h"
#include "presentation/impacts/contact_ownership.h"
#include "presentation/impacts/impact_fx_math.h"
#include "presentation/impacts/props/impact_prop.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CarImpactFxSensor) { FIELD(settings); }

std::optional<Bounds> ImpactFxSystem::TryLocalBodyBounds(const Transform& root) {
    std::optional<Bounds> all;
    for (const Ref<Collider>& collider : root.GetAllInChildren<Collider>()) {
        if (collider->IsTrigger() || !collider->IsEnabled()) continue;
        Bounds own;
        if (const Ref<BoxCollider> box = collider.As<BoxCollider>()) own = {box->Center(), box->Size() / 2};
        else if (const Ref<MeshCollider> hull = collider.As<MeshCollider>(); hull && hull->Mesh())
            own = hull->Mesh()->GetBounds();
        else continue;
        const Bounds moved = Moved(own, root.World().Inverse() * collider->transform->World());
        if (all) all->Include(moved);
        else all = moved;
    }
    return all;
}

void CarImpactFxSensor::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    if (!settings || !settings->surfaceMap) return SetEnabled(false);
    proxy = controller->GetCarComponent<DravikProxyControllerBase>();
    isPlayer = proxy && proxy->isPlayer();
    body = controller->Get<RigidBody>();
    anchor = controller->transform;
    customization = controller->GetInChildren<CarCustomizationManager>(true);
    system = ImpactFxSystem::Ensure(settings, controller->object->GetScene());
    if (settings->exhaustEnabled) pipes = ExhaustPipes::Resolve(*anchor, *settings);
    if (isPlayer) {
        ImpactFxSystem::Player = anchor;
        ImpactFxSystem::PlayerBody = ImpactFxSystem::TryLocalBodyBounds(*anchor);
    }
}

void CarImpactFxSensor::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    if (system) system->ScrapeEnd(scrape);
    scrape = {};
    ClearPops();
    exhaust.Reset();
}

bool CarImpactFxSensor::Fail(ImpactFxReject reason) {
    LastReject = reason;
    return false;
}

// --- contacts ---

void CarImpactFxSensor::OnCollisionEnterProxy(const Collision& collision) {
    if (!Listens(collision)) return;
    if (isPlayer) PropContact(collision);
    if (const auto contact = OwnContact(collision); contact && contact->surface != ImpactSurface::Road) HandleImpact(*contact);
}

void CarImpactFxSensor::OnCollisionStayProxy(const Collision& collision) {
    if (!Listens(collision)) return;
    if (const auto contact = OwnContact(collision); contact && slide.Offer(contact->slideSpeed)) HandleScrape(*contact);
}

bool CarImpactFxSensor::Listens(const Collision& collision) const {
    return system && body && !collision.contacts.empty() && !ImpactFxSystem::BenchDisabled();
}

std::optional<ImpactContact> CarImpactFxSensor::OwnContact(const Collision& collision) const {
    if (!ImpactContactOwnership::ShouldOwn(isPlayer, anchor->object->Id(), *collision.object)) return std::nullopt;
    return ImpactContact::Of(collision, *body, *settings->surfaceMap);
}

void CarImpactFxSensor::PropContact(const Collision& collision) {
    const Ref<ImpactProp> prop =
        collision.body ? collision.body->Get<ImpactProp>() : collision.collider->GetInParents<ImpactProp>();
    const float speed = collision.relativeVelocity.Length();
    if (prop) system->PlayerPropHaptics(prop->profile, speed, ImpactFxMath::ImpactIntensity(speed, 0, *settings), true);
}

CarContactFx CarImpactFxSensor::FxOf(const ImpactContact& contact, float intensity) {
    const Vector3 own = isPlayer && body ? body->PointVelocity(contact.point) : contact.carrier;
    return {contact, Lerp(contact.carrier, own, settings->sparkFollow), Lerp(contact.carrier, own, settings->playerFollow),
            intensity, PaintColor()};
}

bool CarImpactFxSensor::HandleImpact(const ImpactContact& contact) {
    if (!system || ImpactFxSystem::BenchDisabled()) return Fail(ImpactFxReject::Disabled);
    const float intensity = ImpactFxMath::ImpactIntensity(contact.normalSpeed, contact.deltaV, *settings);
    if (intensity <= 0) return Fail(ImpactFxReject::Intensity);
    if (Haptics()) Haptics()->Impact(settings->haptics.ImpactIntensity(contact.normalSpeed, contact.deltaV, *settings));
    if (Time::Now() < nextBurstTime) return Fail(ImpactFxReject::Cooldown);
    if (!isPlayer && !system->AllowsAiContact(contact.point)) return Fail(system->LastReject);
    if (!system->CarBurst(FxOf(contact, intensity), anchor->Forward(), !isPlayer)) return Fail(system->LastReject);
    nextBurstTime = Time::Now() + settings->cooldown;
    LastReject = ImpactFxReject::None;
    return true;
}

bool CarImpactFxSensor::HandleScrape(const ImpactContact& contact) {
    if (!system || ImpactFxSystem::BenchDisabled()) return Fail(ImpactFxReject::Disabled);
    const float intensity = ImpactFxMath::SlideIntensity(contact.slideSpeed, *settings);
    if (intensity <= 0) return Fail(ImpactFxReject::Intensity);
    if (Haptics()) Haptics()->Scrape(intensity);
    const CarContactFx fx = FxOf(contact, intensity);
    if (system->ScrapeUpdate(scrape, fx)) return true;
    if (!isPlayer && !system->AllowsAiContact(contact.point)) return Fail(system->LastReject);
    scrape = system->ScrapeBegin(anchor, fx);
    return scrape.IsValid() || Fail(system->LastReject);
}

Color CarImpactFxSensor::PaintColor() {
    if (!paint) paint = TryReadPaint(customization.Get());
    return paint.value_or(settings->placeholderPaint);
}

std::optional<Color> CarImpactFxSensor::TryReadPaint(const CarCustomizationManager* customization) {
    if (!customization || !customization->bodyColor || !customization->bodyColor->LastAppliedItem) return std::nullopt;
    const CustomizationItem& item = *customization->bodyColor->LastAppliedItem;
    if (const auto mixed = item.PropertiesAs<CustomColorCustomizationItemProperties>())
        return mixed->mainColor.GetRGBColor().WithAlpha(1);
    const auto preset = item.PropertiesAs<ColorCustomizationItemProperties>();
    if (preset && preset->colorAndMaterial.colorSO) return preset->GetColor().WithAlpha(1);
    return std::nullopt;
}

// --- the exhaust ---

void CarImpactFxSensor::Update() {
    if (pipes.empty() || !proxy || !system || ImpactFxSystem::BenchDisabled()) return;
    for (int pipe = 0; pipe < PipeCount(); ++pipe)
        if (const PipeSequence& sequence = sequences[static_cast<size_t>(pipe)];
            sequence.pops > 0 && Time::Now() >= sequence.next)
            NextPop(pipe);

    if (maxRpm <= 0) maxRpm = proxy->Dravik_MaxEngineRPM();
    const ExhaustTrigger::Driving driving{proxy->Dravik_GearboxGear(), proxy->ThrottleInputNow(),
                                          maxRpm > 0 ? proxy->EngineRPMNow() / maxRpm : 0, proxy->Dravik_Speed()};
    const float chanceRoll = ForceExhaustChance ? 0 : Random::Value();
    const ExhaustPopKind kind = exhaust.Step(*settings, Time::Now(), driving, chanceRoll, Random::Value());
    if (kind != ExhaustPopKind::None) Backfire(kind);
}

bool CarImpactFxSensor::Backfire(ExhaustPopKind kind) {
    if (pipes.empty() || kind == ExhaustPopKind::None || !system || ImpactFxSystem::BenchDisabled())
        return Fail(ImpactFxReject::Disabled);
    const auto [fewest, most] = kind == ExhaustPopKind::Upshift ? settings->upshiftPops : settings->liftPops;
    const int lead = Random::Range(0, PipeCount());
    for (int pipe = 0; pipe < PipeCount(); ++pipe) {
        const bool joins = pipe == lead || Random::Chance(settings->pipeChance);
        sequences[static_cast<size_t>(pipe)] = {joins ? Random::Range(fewest, most + 1) : 0,
                                                Time::Now() + AnyWithin(settings->pipeDelay), Random::Range(0.8f, 1.f)};
    }
    popSound = true;
    LastExhaust = kind;
    ++ExhaustSequences;
    return NextPop(lead);
}

bool CarImpactFxSensor::NextPop(int pipe) {
    PipeSequence& sequence = sequences[static_cast<size_t>(pipe)];
    const float strength = std::exchange(sequence.strength, sequence.strength * AnyWithin(settings->popFalloff));
    --sequence.pops;
    sequence.next = Time::Now() + AnyWithin(settings->popInterval);
    if (Haptics()) Haptics()->Exhaust(strength);
    if (system->ExhaustPop(anchor, body.Get(), pipes[pipe], strength, isPlayer, popSound)) {
        popSound = false;
        return true;
    }
    if (!isPlayer) ClearPops();
    return Fail(system->LastReject);
}
