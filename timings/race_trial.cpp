#include "race_trial.h"

#include <ctime>

#include "../tests/support/bare_race.h"
#include "allocations.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/assets/content.h"
#include "engine/math/random.h"
#include "engine/physics/collision.h"
#include "race/core/race_shortcut.h"
#include "race/objectives/objectives.h"
#include "race/track/finish_line.h"
#include "race_ai/core/rival_driver.h"
#include "roads/course/stretch.h"
#include "scripted_driver/scripted_driver.h"

namespace {

double ReadClock() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

double SecondsToReadClock() {
    constexpr int kTimes = 1000;
    const double began = ReadClock();
    for (int i = 0; i < kTimes; ++i) ReadClock();
    return (ReadClock() - began) / kTimes;
}

}  // namespace

// Reading the clock takes a microsecond, and a frame reads it several times. That is no work of the game.
double ProcessorSeconds() {
    static const double toRead = SecondsToReadClock();
    static double spentReading = 0;
    return ReadClock() - (spentReading += toRead);
}

void StartGameOnce() {
    static bool started = false;
    if (std::exchange(started, true)) return;
    for (StartMoment moment : {StartMoment::ResetStatics, StartMoment::BeforeFirstScene, StartMoment::AfterFirstScene})
        AtStart::Run(moment);
    BareRace::StartGame();
}

std::string Option(const char* name, const char* otherwise) { return std::getenv(name) ? std::getenv(name) : otherwise; }

void ChooseAsAuthored(const Ref<Race_SO_Base>& race) {
    ProgressionModel_SO& model = *ProgressionModel_SO::Instance();
    const RaceEntry& entry = model.GetEntry(race);
    const ProgressionChapterPower& chapter = model.chapters[entry.Chapter];
    const float expected = std::round(Lerp(chapter.StartLevel, chapter.EndLevel, entry.Progress));
    const float level = std::stof(Option("LEVEL", std::to_string(expected).c_str()));
    RaceShortcut::Choose(race, RaceShortcut::FindCar(*race, chapter.ReferenceCar->id, level));
}

namespace {

Spent SpentByAll() { return {ProcessorSeconds(), Allocations()}; }
Spent spentByDriver, gameBeforeDriver;
const Loop::Part beforeDriver(
    Phase::Input, [] { gameBeforeDriver = Spent::ByGame(); }, ScriptedDriver::kOrder - 1);
const Loop::Part afterDriver(
    Phase::Input, [] { spentByDriver = SpentByAll() - gameBeforeDriver; }, ScriptedDriver::kOrder + 1);

// On the root of each car.
class TrialWitness : public Component {
public:
    RaceTrial::Car record;
    const RaceAI::Lane* ruler = nullptr;  // the race's lane, from the grid
    RaceAI::Band lanes;                   // their middles, from that one
    float finish = 0, along = 0;          // m
    double began = 0;

    void FixedUpdate() {
        if (record.finishTime) return;
        const Vector3 position = transform->Position();
        record.isNumber &= std::isfinite(position.LengthSquared());
        const auto place = ruler->Nearest(position, {}, 100);
        if (!place) {
            record.farthestOff = 100;
            return;
        }
        const float lateral = place->LateralOf(position);
        RaceAI::CountWhile(Get<RigidBody>()->Velocity().Length() < 1.5f, standsFor, Time::PhysicsDelta());
        record.longestStand = std::max(record.longestStand, standsFor);
        record.farthestOff = std::max(record.farthestOff, lanes.DistanceTo(lateral));
        record.highest = std::max(record.highest, position.y - place->point.y);
        record.mostTurnedDeg = std::max(record.mostTurnedDeg, std::abs(RaceAI::FlatAngle(transform->Forward(), place->forward)));
        if (std::abs(lateral - settledAt) > Road::kLaneWidth - 0.5f) {
            settledAt = std::round(lateral / Road::kLaneWidth) * Road::kLaneWidth;
            ++record.laneChanges;
        }
        if (Distance(position, ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform()->Position()) < 30)
            record.nearPlayerFor += Time::PhysicsDelta();
        along = place->distance;
        if (along >= finish) record.finishTime = static_cast<float>(Time::Now() - began);
    }

    void OnCollisionEnter(const Collision& collision) {
        static const uint32_t traffic = LayerMask({"Traffic"}), barrier = LayerMask({"Barrier"}),
                              car = LayerMask({"Torvex_Vehicle"});
        const uint32_t layer = 1u << collision.collider->object->layer;
        if (record.finishTime || !(layer & (traffic | barrier | car)) || Time::Now() - std::exchange(lastHit, Time::Now()) < 1)
            return;
        ++(layer == traffic ? record.trafficHits : layer == barrier ? record.barrierHits : record.carHits);
    }

private:
    float settledAt = 0, standsFor = 0;
    double lastHit = -1;
};

Ref<CarDatabase_SO> CarOfId(const Race_SO_Base& race, const std::string& id) {
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->extraCars)
        if (car->id == id) return car;
    return RaceShortcut::FindCar(race, id, 0);
}

// Moved to the trial's stretch and given its cars and traffic.
void ChooseForTrial(const Ref<Race_SO>& race, const RaceTrial& trial) {
    race->ChangeTrack(Assets::Load<Stretch>(trial.stretch));
    RaceShortcut::Choose(race, CarOfId(*race, trial.playersCar));
    ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    List<Ref<AICarHolder>> others;
    for (int i = 0; i < trial.others; ++i) {
        others.push_back(New<AICarHolder>());
        others.back()->driver = variables.OpponentCars[0]->driver;
        others.back()->carDatabase = CarOfId(*race, trial.othersCar)->CloneForRace();
        others.back()->CarPlayerType = CarPlayerType::AI;
    }
    variables.FillCarListByAI(others);
    TrafficController::NextRaceDensityOverride = trial.traffic;
}

// While it exists, all four rows of a table are the one of a difficulty.
template <class Table>
class FixedDifficulty {
public:
    FixedDifficulty(Table& table, std::optional<float> difficulty04) : table(table), authored(table) {
        if (difficulty04) table.easy = table.normal = table.hard = table.extreme = authored.Evaluate(*difficulty04);
    }
    ~FixedDifficulty() { table = authored; }

private:
    Table &table, authored;
};

RaceAI::Lane RulerOf(const Stretch& stretch) {
    List<Vector3> points;
    for (float metres = 0; metres < stretch.length + 500; metres += 8) points.push_back(stretch.OnLane(metres));
    return RaceAI::Lane(points);
}

// Who leads, and how often that has changed. A nose ahead is no lead.
class LeadWatch {
public:
    int changes = 0;

    void Look(const TrialWitness& player, const List<Ref<TrialWitness>>& others) {
        if (player.record.finishTime) return;
        float best = -INFINITY;
        for (const Ref<TrialWitness>& one : others) best = std::max(best, one->along);
        const float ahead = player.along - best;
        if (std::abs(ahead) < 3 || (ahead > 0) == playerLeads) return;
        changes += playerLeads.has_value();
        playerLeads = ahead > 0;
    }

private:
    std::optional<bool> playerLeads;
};

// Such a race ends at its last trap, in front of the finish.
bool WinsByTraps(const SpeedTrapObjective& traps) {
    return traps.AllTrapsPassed() && traps.CurrentAverageKmh() >= traps.TargetAverageSpeedKmh();
}

void Trace(float seconds, const List<Ref<Torvex_RivalAI>>& drivers) {
    std::string line = Format("{0,6:0.0} player {1,3:0}", seconds, drivers[0]->Driver().player.speedKmh);
    for (const Ref<Torvex_RivalAI>& one : drivers) {
        const RaceAI::RivalDriver& driver = one->Driver();
        line += Format(" | lead {0,4:0} aside {1,4:0.0} {2,3:0}>{3,3:0} km/h at {4,4:0.0}>{5,4:0.0} turned {6,3:0}",
                       -driver.player.lead, driver.player.aside, driver.car.SpeedKmh(), std::min(driver.speed.targetKmh, 999.f),
                       driver.lanes.Ahead().LateralOf(driver.car.position), driver.gap.lateral, driver.lanes.headingErrorDeg);
    }
    std::puts(line.c_str());
}

}  // namespace

Spent Spent::ByGame() { return SpentByAll() - spentByDriver; }

RaceTrial::Result RaceTrial::Run() const {
    constexpr float kLongestRace = 300;  // s
    static const float traceEach = std::getenv("TRACE") ? std::stof(std::getenv("TRACE")) : 0;
    StartGameOnce();
    Random::Seed(seed);
    const auto race = RaceShortcut::FindRace(this->race).As<Race_SO>();
    const bool chase = race->GameMode() == GameMode::EscapeFromPolice;
    const Ref<Track_SO> authoredTrack = race->Track();
    if (asAuthored) ChooseAsAuthored(race);
    else ChooseForTrial(race, *this);
    const Ref<Stretch> track = race->Track().As<Stretch>();
    RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    const FixedDifficulty rivals(constants.rivalDifficulty, asAuthored ? std::nullopt : std::optional(difficulty04));
    const FixedDifficulty police(constants.policeDifficulty, asAuthored ? std::nullopt : std::optional(difficulty04));

    Result result{.chase = chase};
    const double loadBegan = ProcessorSeconds();
    BareRace::Load(traffic.has_value(), false);
    result.loadSeconds = ProcessorSeconds() - loadBegan;
    FinishLineSwitch::DisableInScene();  // the race would end with the player's finish
    ScriptedDriver::TakeWheel(true, ScriptedDriver::Temper::AsTheRaceAsks, skill);
    BareRace::RunIntro();

    const RaceAI::Lane ruler = RulerOf(*track);
    const double began = Time::Now();
    auto watch = [&](SceneObject& car) {
        const Ref<TrialWitness> witness = car.Add<TrialWitness>();
        witness->ruler = &ruler;
        witness->lanes = RaceAI::Band{Road::LaneOffset(0), Road::LaneOffset(track->road->lanes - 1)}.Shifted(
            -Road::LaneOffset(Stretch::kRaceLane));
        witness->finish = ruler.Nearest(track->OnLane(track->length), {})->distance;
        witness->began = began;
        return witness;
    };
    const ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const Ref<TrialWitness> player = watch(*variables.PlayerTransform()->object);
    List<Ref<Torvex_RivalAI>> drivers = chase ? Torvex_RivalAI::PoliceCars() : Torvex_RivalAI::RaceRivals();
    List<Ref<TrialWitness>> witnesses;
    for (const Ref<Torvex_RivalAI>& driver : drivers) witnesses.push_back(watch(*driver->Body()->object));

    const auto escape = race->GetObjectiveByType<EscapeFromPoliceObjective>();
    auto isOver = [&] {
        const bool allAreIn = std::ranges::all_of(witnesses, [](const auto& one) { return one->record.finishTime.has_value(); });
        return variables.isRaceEnded->Value || result.seconds > kLongestRace ||
               (player->record.finishTime && (chase || allAreIn));
    };
    LeadWatch lead;
    for (float nextTrace = 0; !isOver();) {
        const Spent before = Spent::ByGame();
        Loop::RunFrame();
        const Spent took = Spent::ByGame() - before;
        if (afterFrame) afterFrame();
        lead.Look(*player, witnesses);
        result.ownSeconds += took.seconds;
        result.frames.push_back(took.seconds);
        result.framesThatAllocate += took.allocations > 0;
        result.seconds = static_cast<float>(Time::Now() - began);
        if (escape) result.mostCapture = std::max(result.mostCapture, escape->CaptureNormalized());
        if (result.mostCapture >= 1 && !result.bustedAt) result.bustedAt = result.seconds;
        if (playerStopsAt && result.seconds > *playerStopsAt) {
            RigidBody& body = *player->Get<RigidBody>();
            ScriptedDriver::TakeWheel(false);
            body.SetVelocity(MoveTowards(body.Velocity(), {0, body.Velocity().y, 0}, 12 * Time::Delta()));
        }
        if (traceEach > 0 && !drivers.empty() && result.seconds >= nextTrace) {
            nextTrace += traceEach;
            Trace(result.seconds, drivers);
        }
    }
    result.player = player->record;
    result.difficulty04 = asAuthored && !drivers.empty() ? drivers[0]->Driver().difficulty04 : difficulty04;
    result.leadChanges = lead.changes;
    float best = kLongestRace;  // of the rivals
    for (const Ref<TrialWitness>& witness : witnesses) {
        result.others.push_back(witness->record);
        best = std::min(best, witness->record.finishTime.value_or(kLongestRace));
    }
    if (!chase && !witnesses.empty()) result.aheadAtFinish = best - result.player.finishTime.value_or(kLongestRace);
    const auto traps = race->GetObjectiveByType<SpeedTrapObjective>();
    result.won = traps ? WinsByTraps(*traps) : result.player.finishTime && !result.bustedAt && result.aheadAtFinish >= 0;
    ScriptedDriver::TakeWheel(false);
    BareRace::Leave();
    race->ChangeTrack(authoredTrack);
    return result;
}
