// The step "drive" of the scripted player: a driver who has nothing but the pad's stick, triggers and nitro button.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "engine/app/loop.h"
#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "engine/scripted_player/hands.h"
#include "engine/scripted_player/script.h"
#include "engine/time/clock.h"
#include "race/scoring/near_miss_detector.h"
#include "scripted_driver/road_ahead.h"
#include "scripted_driver/scripted_driver.h"
#include "scripted_driver/weaving.h"
#include "traffic/lanes/flat_geometry.h"

namespace {

constexpr float kLookAround = 260;  // m
constexpr float kBendPull = 8;      // m/s² that it takes in a bend
constexpr float kStickDeadZone = 0.125f;

struct Pad {
    float stick = 0, gas = 0, brake = 0;
    bool nitro = false;

    void Hold() const {
        Hands::Move("<Gamepad>/leftStick",
                    {stick == 0 ? 0 : std::copysign(Lerp(kStickDeadZone, 1, std::abs(stick)), stick), 0, 0});
        Hands::Move("<Gamepad>/rightTrigger", {gas, 0, 0});
        Hands::Move("<Gamepad>/leftTrigger", {brake, 0, 0});
        Hands::Move("<Gamepad>/buttonSouth", {nitro ? 1.f : 0.f, 0, 0});
    }
};

ScriptedDriver::Temper driversTemper = ScriptedDriver::Temper::AsTheRaceAsks;
DrivingSkill skill;

std::optional<ClosePass> SoughtPass(const RigidBody& car) {
    const bool scores = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace->GameMode() == GameMode::RiskScore;
    if (!scores || driversTemper == ScriptedDriver::Temper::Careful) return std::nullopt;
    return ClosePass{car.GetInChildren<NearMissDetector>()->maxNearMissSideDistance,
                     RaceConstants_SO::Instance()->inRaceBonus.nearMissMinSpeedKmh / 3.6f};
}

class Drive {
public:
    Drive(Ref<RigidBody> car, RoadAhead road) : car(std::move(car)), road(std::move(road)) {
        place = this->road.PlaceOf(this->car->Position());
        plan.lateral = place.lateral;
    }
    bool Drives(const Ref<RigidBody>& other) const { return car == other; }

    Pad Step() {
        if (skill.onlyHoldsGas) return {.gas = 1};
        place = road.PlaceOf(car->Position(), place.along);
        speed = FlatDot(car->Velocity(), place.forward);
        drift = FlatDot(car->Velocity(), RightOf(place.forward));
        if (Time::Now() >= nextPlan && !LooksAway()) Plan();
        for (; !decided.empty() && decided.front().from <= Time::Now(); decided.pop_front()) plan = decided.front().plan;
        Pad pad{Steering()};
        pad.gas = plan.pedal == Pedal::Gas ? Clamp01((bendSpeed - speed) * 0.5f + 0.5f) : 0;
        pad.brake = plan.pedal == Pedal::Brake ? 1 : Clamp01((speed - bendSpeed - 1) * 0.3f);
        pad.nitro = Time::Now() > heldBackAt + 1 && bendSpeed > speed + 10;
        if (pad.gas < 1) heldBackAt = Time::Now();
        BackOutWhenStuck(pad);
        return pad;
    }

private:
    void Plan() {
        if (Time::Now() > heldBackAt + 0.3) pull = Lerp(pull, Clamp((speed - plannedAtSpeed) / skill.thinksEach, 0.5f, 9), 0.2f);
        nextPlan = Time::Now() + skill.thinksEach;
        plannedAtSpeed = speed;
        const float aim = (decided.empty() ? plan : decided.back().plan).lateral;
        decided.push_back({Time::Now() + skill.reaction,
                           PlanWeaving({place.lateral, drift, speed, aim, pull}, road.lanes, OtherCars(), SoughtPass(*car))});
        bendSpeed = INFINITY;
        for (float ahead = 0; ahead < kLookAround; ahead += 20) {
            const float there = kBendPull / std::max(std::abs(road.CurvatureAt(place.along + ahead)), 1e-5f);
            bendSpeed = std::min(bendSpeed, std::sqrt(there + 2 * 6 * ahead));
        }
    }

    bool LooksAway() {
        if (skill.lapse <= 0) return false;
        if (Time::Now() > nextLapse + skill.lapse)
            nextLapse = Time::Now() + skill.lapseEach * (1 + 0.4 * std::sin(Time::Now() * 7.3));
        return Time::Now() >= nextLapse;
    }

    std::vector<OtherCar> OtherCars() const {
        static const uint32_t vehicles = LayerMask({"Traffic", "Torvex_Vehicle"});
        std::array<Ref<Collider>, 192> found;
        const int count = Physics::OverlapBox(car->Position(), Vector3::One() * kLookAround, {}, found, vehicles);
        std::vector<OtherCar> others;
        for (const Ref<Collider>& collider : std::span(found).first(static_cast<size_t>(count))) {
            const RigidBody* body = collider->AttachedBody();
            const Ref<BoxCollider> box = collider.As<BoxCollider>();
            if (!body || body == car.Get() || !box) continue;
            const RoadAhead::Place at = road.PlaceOf(box->GetBounds().center, place.along);
            if (at.along > place.along + skill.sight) continue;
            if (at.along < place.along - 30 || at.lateral < road.lanes.front() - 3 || at.lateral > road.lanes.back() + 4)
                continue;
            const Vector3 half = box->Size() * box->transform->Scale() / 2, right = RightOf(at.forward);
            const float along = std::abs(FlatDot(body->transform->Forward(), at.forward)),
                        across = std::sqrt(std::max(1 - along * along, 0.f));
            others.push_back({at.along - place.along, at.lateral, half.z * along + half.x * across,
                              half.x * along + half.z * across, FlatDot(body->Velocity(), at.forward),
                              FlatDot(body->Velocity(), right)});
        }
        return others;
    }

    // It wants a drift towards its line, and for that a rate of turn; the stick moves until the car turns so.
    float Steering() {
        const float pace = std::max(speed, 8.f);
        const float mostDrift = std::min(skill.mostDrift, pace * 0.3f);
        const float wantedDrift = Clamp((plan.lateral + Straying() - place.lateral) * 1.8f, -mostDrift, mostDrift);
        const Vector3 nose = car->Rotation() * Vector3::Forward();
        const float noseDrift = std::atan2(FlatDot(nose, RightOf(place.forward)), FlatDot(nose, place.forward)) * pace;
        const float sidePull = Clamp((wantedDrift - (drift + noseDrift) / 2) * 3.5f, -8, 8);
        const float wantedTurn = sidePull / pace + road.CurvatureAt(place.along + pace * 0.2f) * speed;
        const float missing = (wantedTurn - car->AngularVelocity().y) * pace;  // m/s²
        trim = Clamp(trim * (1 - Time::Delta()) + missing * 0.08f * Time::Delta(), -0.4f, 0.4f);
        return Clamp(wantedTurn * pace * 0.055f + missing * 0.03f + trim, -1, 1);
    }

    static float Straying() {
        const double now = Time::Now();
        return skill.wander * static_cast<float>(0.6 * std::sin(now * 1.7) + 0.4 * std::sin(now * 0.63));
    }

    void BackOutWhenStuck(Pad& pad) {
        if (car->Velocity().Length() > 1.5f) movedAt = Time::Now();
        if (Time::Now() > movedAt + 1.5) backUntil = (movedAt = Time::Now()) + 1.5;
        if (Time::Now() < backUntil) pad = {-pad.stick, 0, 1};
    }

    struct Decision {
        double from;  // when his hands follow it
        WeavingPlan plan;
    };

    Ref<RigidBody> car;
    RoadAhead road;
    RoadAhead::Place place;
    float speed = 0, drift = 0;  // m/s along the road and to the right
    WeavingPlan plan;
    std::deque<Decision> decided;
    float bendSpeed = INFINITY;  // m/s
    float pull = 3;              // m/s², as it has lately been at full throttle
    float plannedAtSpeed = 0;    // m/s
    float trim = 0;              // of the stick
    double nextPlan = 0, nextLapse = 0, heldBackAt = 0, movedAt = Time::Now(), backUntil = 0;
};

bool atTheWheel = false, holdsPad = false;
[[clang::no_destroy]] std::optional<Drive> drive;

Ref<RigidBody> CarInRunningRace() {
    const ActiveRaceVariablesHolder_SO& race = *ActiveRaceVariablesHolder_SO::Instance();
    const Ref<Transform> player = race.PlayerTransform();
    return player && race.isRaceStarted->Value && !race.isRaceEnded->Value && Time::Scale() > 0 ? player->Get<RigidBody>()
                                                                                                : nullptr;
}

void WorkThePad() {
    const Ref<RigidBody> car = atTheWheel ? CarInRunningRace() : nullptr;
    if (car && !(drive && drive->Drives(car))) {
        drive.reset();
        if (auto road = RoadAhead::Find(car->Position(), car->transform->Forward())) drive.emplace(car, std::move(*road));
    }
    if (car && drive) drive->Step().Hold();
    else if (holdsPad) Pad().Hold();
    holdsPad = car && drive;
}

const Loop::Part workThePad(Phase::Input, WorkThePad, ScriptedDriver::kOrder);
const ScriptStep::Kind driveStep("drive", [](ScriptStep& step) -> Routine {
    ScriptedDriver::TakeWheel(step.Value().AsBool());
    co_return;
});

}  // namespace

void ScriptedDriver::TakeWheel(bool on, Temper temper, const DrivingSkill& driversSkill) {
    atTheWheel = on;
    driversTemper = temper;
    skill = driversSkill;
}
