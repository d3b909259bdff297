/*
 * Connects a computer-driven car to the rest of the game: engine calls and player events go on to
 * the RivalDriver it owns, which does the driving. Two registries shared by all such cars, race
 * rivals and chasing police, answer the questions that traffic asks. Police enter theirs on being
 * enabled or on a change of mode, rivals through JoinRaceRivals, and disabling takes a car out of
 * both. Init must have found the car before questions about its body can be answered.
 */
#include "race_ai/core/rival_ai.h"

#include "cars/spawning/dravik_proxy.h"
#include "foundation/events/car_system.h"
#include "foundation/events/race_flow.h"
#include "race_ai/core/rival_driver.h"
#include "traffic/car/traffic_car.h"

DESCRIBE_ENUM(Torvex_RivalAI::OpponentMode, Race, PoliceChase);
DESCRIBE(Torvex_RivalAI) {
    FIELD(tuning);
    FIELD(opponentMode);
    FIELD(policeBehaviorProfile).MayBeEmpty();
}

namespace {

// These lists are left undestroyed at exit, so no references are released while other static
// objects are being torn down.
[[clang::no_destroy]] List<Ref<Torvex_RivalAI>> raceRivals, activePoliceCars;

// Joining twice has no effect, so enabling and changing mode can both call this. Dead entries are
// swept out only when someone new joins, which is why readers of the lists test each entry.
void Join(List<Ref<Torvex_RivalAI>>& registry, Torvex_RivalAI* driver) {
    if (registry.Contains(driver)) return;
    std::erase_if(registry, [](const auto& one) { return !one; });
    registry.push_back(driver);
}

RaceAI::RivalDriver* FindPolicePlow(const Ref<RigidBody>& body) {
    for (const auto& police : activePoliceCars)
        if (body && police && police->Body() == body && police->Driver().plow.IsPlowing()) return &police->Driver();
    return nullptr;
}

}  // namespace

Torvex_RivalAI::Torvex_RivalAI() : driver(std::make_unique<RaceAI::RivalDriver>(*this)) {}
// Defined here because the unique_ptr needs the full type of RivalDriver to delete it, and the
// header only declares that type.
Torvex_RivalAI::~Torvex_RivalAI() = default;

void Torvex_RivalAI::Init(const Ref<CarComponentController>&, bool) { driver->car.Find(); }

void Torvex_RivalAI::OnEnableInit() {
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnPlayerCarSpawned, Bind<&Torvex_RivalAI::OnPlayerCarSpawned>(this));
    subscriptions.Add(Quenbrel::InGameSystem::Events::EventManager::OnResetPlayerCar,
                      Bind<&Torvex_RivalAI::OnPlayerCarReset>(this));
    if (IsChasing()) Join(activePoliceCars, this);
    driver->Enable();
}

void Torvex_RivalAI::OnDisableInit() {
    activePoliceCars.Remove(this);
    raceRivals.Remove(this);
    driver->Disable();
    // Undoes the subscriptions of OnEnableInit; without this, enabling the car again would have
    // each event handled twice.
    subscriptions.Clear();
}

void Torvex_RivalAI::FixedUpdate() { driver->Step(Time::PhysicsDelta()); }

void Torvex_RivalAI::OnPlayerCarSpawned(Ref<IDravikProxy> proxy) { driver->player.SetTarget(proxy->carTransform()); }

void Torvex_RivalAI::OnPlayerCarReset(Ref<Transform> car) {
    // Only a chasing car reacts, and only when the car that was reset is the one it follows.
    if (!IsChasing() || !car || car != driver->player.Target()) return;
    driver->tactics.BeginResetBraking();
    driver->respawn.OnPlayerReset();
}

void Torvex_RivalAI::SetOpponentMode(OpponentMode mode) {
    opponentMode = mode;
    if (IsChasing()) Join(activePoliceCars, this);
    else activePoliceCars.Remove(this);
    if (IsChasing()) raceRivals.Remove(this);  // or traffic would go on yielding to it
    // The driver is told last, when the mode and the registries above have already been brought up
    // to date.
    driver->OnModeChanged();
}

void Torvex_RivalAI::SetRaceCatchUp(float catchUp, float leadSlowdownKmh) {
    // The difficulty is resolved first so that its row is in place before two of its values are
    // replaced; resolving it afterwards could write over them.
    if (!driver->difficultyResolved) driver->ResolveDifficulty();
    driver->row.catchUp = catchUp;
    driver->row.leadSlowdownKmh = leadSlowdownKmh;
}

// An assigned profile wins. Otherwise a default is made on first need and kept for this car, so
// the returned reference stays good; assigning an empty profile brings the default back into use.
const PoliceBehaviorProfileSO& Torvex_RivalAI::ActivePoliceBehavior() const {
    if (policeBehaviorProfile) return *policeBehaviorProfile;
    if (!defaultProfile) defaultProfile = New<PoliceBehaviorProfileSO>();
    return *defaultProfile;
}

void Torvex_RivalAI::SetPoliceBehaviorProfile(Ref<PoliceBehaviorProfileSO> profile) {
    policeBehaviorProfile = std::move(profile);
}
bool Torvex_RivalAI::TrySpawnNearPlayer(float leadDistance) {
    return driver->HasCar() && driver->respawn.SpawnNearPlayer(leadDistance);
}
// A negative time counts as 0. A new call replaces the end of a grace already running, so it can
// shorten it as well as lengthen it.
void Torvex_RivalAI::BeginPoliceGrace(float seconds) { driver->tactics.graceUntil = Time::Now() + std::max(0.f, seconds); }

// --- What traffic asks ---

const List<Ref<Torvex_RivalAI>>& Torvex_RivalAI::RaceRivals() { return raceRivals; }
const List<Ref<Torvex_RivalAI>>& Torvex_RivalAI::PoliceCars() { return activePoliceCars; }
void Torvex_RivalAI::JoinRaceRivals() { Join(raceRivals, this); }
Ref<RigidBody> Torvex_RivalAI::Body() const { return driver->car.body; }

bool Torvex_RivalAI::IsRaceRivalActive() {
    // A listed rival counts only while it still exists and is enabled.
    return std::ranges::any_of(raceRivals, [](const auto& rival) { return rival && rival->IsActiveAndEnabled(); });
}

bool Torvex_RivalAI::IsRaceRival(const Ref<RigidBody>& body) {
    return body && std::ranges::any_of(raceRivals, [&](const auto& rival) { return rival && rival->Body() == body; });
}

bool Torvex_RivalAI::IsPolicePlowBody(const Ref<RigidBody>& body) { return FindPolicePlow(body); }

void Torvex_RivalAI::NotePolicePlowed(const Ref<RigidBody>& body, const Ref<TrafficCar>& car) {
    // Does nothing unless the body belongs to a police car that is plowing at this moment and the
    // traffic car still exists.
    if (RaceAI::RivalDriver* police = FindPolicePlow(body); police && car) police->plow.Knock(*car);
}

bool Torvex_RivalAI::IsTrafficSpawnBlocked(Vector3 point, float trafficSpeed) {
    auto blocks = [&](const auto& one) { return one && one->IsInSpawnKeepOut(point, trafficSpeed); };
    return std::ranges::any_of(raceRivals, blocks) || std::ranges::any_of(activePoliceCars, blocks);
}

// Tells whether traffic placed at the point would appear too close before this car. A keep-out
// time of 0 or less switches the test off, as does a car that is disabled or has no body.
bool Torvex_RivalAI::IsInSpawnKeepOut(Vector3 point, float trafficSpeed) const {
    constexpr float kLeastRadius = 40, kBehind = 15;  // m
    const Ref<RigidBody>& body = driver->car.body;
    if (!body || !IsActiveAndEnabled() || tuning.raceSpawnKeepOutTime <= 0) return false;
    const Vector3 ahead = FlatDirection(body->transform->Forward()), position = body->Position();
    // Points more than 15 m behind are free. Nearer ones still fall under the radius below, so a
    // point 10 m straight behind is blocked.
    if (FlatDot(point - position, ahead) < -kBehind) return false;
    const float closing = Dot(body->Velocity(), ahead) - trafficSpeed;
    // The radius grows with the speed at which the car gains on traffic: at 50 m/s against 20 m/s
    // and a time of 4 s it is 120 m. When the car gains slowly or falls back, 40 m remain.
    return FlatDistance(point, position) < std::max(kLeastRadius, tuning.raceSpawnKeepOutTime * closing);
}
