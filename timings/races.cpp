// What races cost, and how the computer's drivers do in them. "rivals", "rivals-by-difficulty", "police" and all that begin with
// "story" print a line for each race. RACE=ch2 keeps to a chapter of the story and RACE=career/8 to each one's last
// race, STRETCH=Hollowpine to the stretches of that name, SEEDS=1 to so many seeds; CAR=orrery, DIFFICULTY=3.5 and, in the story,
// LEVEL=3 take the place of the usual ones, and TRACE=0.5 tells of every driver each half second.
#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"
#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "measure.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "race/track/track_lists.h"
#include "race_trial.h"

namespace {

// On each stretch, with each seed. The cars get faster from stretch to stretch, and begin anew.
std::vector<RaceTrial> Trials(const char* seeds) {
    const char* const cars[] = {"wick", "fennet", "tessen", "faldra", "orrery"};
    std::vector<RaceTrial> trials;
    size_t count = 0;
    for (const Ref<Track_SO>& track : AllTracks_SO::Instance()->trackSos)
        for (int seed = 1; seed <= std::stoi(Option("SEEDS", seeds)); ++seed) {
            const std::string car = Option("CAR", cars[count++ % std::size(cars)]);
            if (track->name.starts_with(Option("STRETCH", "")))
                trials.push_back({.stretch = track->name,
                                  .seed = seed,
                                  .difficulty04 = std::stof(Option("DIFFICULTY", "1.5")),
                                  .playersCar = car,
                                  .othersCar = car});
        }
    return trials;
}

std::string Told(const RaceTrial::Car& car) {
    return Format("{0,5:0.0} s {1}/{2}/{3} hits {4,2} lanes {5,2:0}°{6}{7}", car.finishTime.value_or(0), car.trafficHits,
                  car.barrierHits, car.carHits, car.laneChanges, car.mostTurnedDeg, car.longestStand >= 3 ? " STOOD" : "",
                  car.StayedOnRoad() ? "" : Format(" OFF THE ROAD by {0:0.0} m, {1:0.0} m high", car.farthestOff, car.highest));
}

RaceTrial::Result RunAndTell(const RaceTrial& trial) {
    const RaceTrial::Result result = trial.Run();
    const bool chase = result.chase;
    const std::string what = trial.asAuthored ? trial.race : Format("{0,-16} {1,-6}", trial.stretch, trial.playersCar);
    std::string line = Format("{0} seed {1} d {2:0.0}: {3,-4} {4,5:0.0} s, player {5}", what, trial.seed, result.difficulty04,
                              result.won ? "won" : "lost", result.aheadAtFinish, Told(result.player));
    if (chase)
        line +=
            result.bustedAt ? Format(", busted at {0:0} s", *result.bustedAt) : Format(", capture {0:P0}", result.mostCapture);
    for (const RaceTrial::Car& car : result.others)
        line += " | " + Told(car) + (chase ? Format(", near {0:0} s", car.nearPlayerFor) : "");
    std::puts(line.c_str());
    std::fflush(stdout);
    return result;
}

Figure TimesRealTime(std::optional<TrafficDensity> traffic) {
    const RaceTrial::Result result = RaceTrial{.traffic = traffic}.Run();
    return {result.seconds / result.ownSeconds, "times real time"};
}

// The whole story, in the car that a player is expected to have by then. How close it ends is that of a chapter's last two races.
Figure DriveStory(const DrivingSkill& skill) {
    constexpr int kChapters = 5, kRaces = 8, kChase = 5, kLastOnes = 7;
    int races = 0, won = 0, chases = 0, escaped = 0, lastOnes = 0, lastWon = 0, leadChanges = 0;
    float apart = 0;
    for (int chapter = 1; chapter <= kChapters; ++chapter)
        for (int index = 1; index <= kRaces; ++index)
            for (int seed = 1; seed <= std::stoi(Option("SEEDS", "1")); ++seed) {
                const RaceTrial trial{
                    .race = Format("ch{0}_career/{1}", chapter, index), .asAuthored = true, .seed = seed, .skill = skill};
                if (trial.race.find(Option("RACE", "")) == std::string::npos) continue;
                const RaceTrial::Result result = RunAndTell(trial);
                ++races, won += result.won;
                if (index == kChase) ++chases, escaped += result.won;
                if (index < kLastOnes) continue;
                ++lastOnes, lastWon += result.won;
                leadChanges += result.leadChanges;
                apart += std::min(std::abs(result.aheadAtFinish), 30.f);
            }
    return {
        100.0 * won / races,
        Format("% of {0} races of the story are won, {1} of {2} chases, {3} of {4} last ones, which end {5:0.0} s apart after "
               "{6:0.0} changes of the lead",
               races, escaped, chases, lastWon, lastOnes, apart / lastOnes, float(leadChanges) / lastOnes)};
}

}  // namespace

MEASURE("race") { return TimesRealTime(TrafficDensity::High); }
MEASURE("race-empty") { return TimesRealTime(std::nullopt); }
// A race runs alike in each new process: what a frame takes longer for in one of three is the machine's doing.
MEASURE("race-worst-frame") {
    std::vector<double> quickest;
    for (int run = 0; run < 3; ++run) {
        const std::vector<double> frames = InOwnProcess([] { return RaceTrial{.traffic = TrafficDensity::High}.Run().frames; });
        if (quickest.empty()) quickest = frames;
        if (frames.size() != quickest.size()) throw std::runtime_error("two races were not alike");
        std::ranges::transform(frames, quickest, quickest.begin(), std::ranges::min);
    }
    return {std::ranges::max(quickest) * 1000, "ms"};
}
// The worst frame when, ten seconds into the race, 128 cones are put in the player's way, one a frame.
MEASURE("race-cones") {
    RaceTrial trial{.traffic = TrafficDensity::High};
    int frame = 0, mostFlying = 0;
    trial.afterFrame = [&] {
        mostFlying = std::max(mostFlying, PropImpactManager::ActivePropCount());
        if (++frame < 600 || frame >= 600 + 128) return;
        const Transform& car = *ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform();
        RayHit road;
        const Ray down{car.ToWorld({static_cast<float>(frame % 3 - 1) * 0.6f, 5, 25}), -Vector3::Up()};
        if (Physics::Raycast(down, road, 20, LayerMask({"Road"}))) Clone(Assets::Load<SceneObject>("RoadCone"), road.point, {});
    };
    const double worst = trial.Run().WorstFrame();
    return {worst * 1000, Format("ms, with {0} flying at once", mostFlying)};
}
MEASURE("race-allocations") {
    const RaceTrial::Result result = RaceTrial{.traffic = TrafficDensity::High}.Run();
    return {100.0 * result.framesThatAllocate / static_cast<double>(result.frames.size()), "% of the frames allocate"};
}
MEASURE("race-load") { return {RaceTrial{.traffic = TrafficDensity::High}.Run().loadSeconds * 1000, "ms"}; }

// Hits are those of traffic, barriers and other racers.
MEASURE("rivals") {
    int all = 0, finished = 0, clean = 0, offRoad = 0, hits = 0;
    for (const RaceTrial& trial : Trials("3"))
        for (const RaceTrial::Car& rival : RunAndTell(trial).others) {
            ++all;
            finished += rival.finishTime.has_value();
            clean += rival.IsClean();
            offRoad += !rival.StayedOnRoad();
            hits += rival.trafficHits;
        }
    return {100.0 * clean / all,
            Format("% never stood for 3 s; {0} of {1} finished, {2} left the road, {3:0.0} hits of traffic each", finished, all,
                   offRoad, double(hits) / all)};
}

MEASURE("rivals-by-difficulty") {
    std::vector<double> times;
    for (const float difficulty : {0.5f, 1.5f, 2.5f, 3.5f}) {
        double sum = 0, count = 0;
        for (RaceTrial trial : Trials("1")) {
            trial.difficulty04 = difficulty;
            for (const RaceTrial::Car& rival : RunAndTell(trial).others) {
                sum += rival.finishTime.value_or(0);
                count += rival.finishTime.has_value();
            }
        }
        times.push_back(sum / count);
    }
    return {times[0], Format("s for easy ones; normal {0:0.0}, hard {1:0.0}, extreme {2:0.0}", times[1], times[2], times[3])};
}

// Against a player who stops, one in a car like theirs, and one in a clearly faster one.
MEASURE("police") {
    struct Tally {
        int caught = 0;
        double seconds = 0, near = 0;  // of all police cars

        void Add(const RaceTrial::Result& result) {
            caught += result.bustedAt.has_value();
            for (const RaceTrial::Car& car : result.others) seconds += result.seconds, near += car.nearPlayerFor;
        }
    } stopped, equal, faster;
    int trials = 0;
    for (RaceTrial trial : Trials("1")) {
        ++trials;
        trial.race = "EscapeFromPolice";
        trial.others = 2;
        trial.othersCar = "patrol_d";
        trial.playersCar = "wick";
        equal.Add(RunAndTell(trial));
        trial.playerStopsAt = 20;
        stopped.Add(RunAndTell(trial));
        trial.playerStopsAt.reset();
        trial.playersCar = "orrery";
        faster.Add(RunAndTell(trial));
    }
    return {
        double(stopped.caught),
        Format("of {0} players who stop are caught; {1} in an equal car ({2:P0} of the time within 30 m), {3} in a faster one "
               "({4:P0})",
               trials, equal.caught, equal.near / equal.seconds, faster.caught, faster.near / faster.seconds)};
}

MEASURE("story") { return DriveStory({}); }
MEASURE("story-mediocre") { return DriveStory(kMediocreDriver); }
MEASURE("story-gas-held") { return DriveStory({.onlyHoldsGas = true}); }
