// A real race without menus and picture: the scripted driver in the player's car, and a record of what the others did.
#pragma once

#include "career/catalogue/race_types.h"
#include "scripted_driver/scripted_driver.h"

double ProcessorSeconds();  // of this thread

// What the game has spent so far. The scripted driver stands for a person, so his thinking is no part of it.
struct Spent {
    double seconds = 0;
    uint64_t allocations = 0;

    static Spent ByGame();
    Spent operator-(const Spent& other) const { return {seconds - other.seconds, allocations - other.allocations}; }
};

void StartGameOnce();       // its managers, for all measurements

class Race_SO_Base;
// As the career has it, in the car that the player is expected to have by then.
void ChooseAsAuthored(const Ref<Race_SO_Base>& race);
std::string Option(const char* name, const char* otherwise);  // of the environment

struct RaceTrial {
    std::string race = "StandardStreetRace";  // as RaceShortcut finds it
    bool asAuthored = false;                  // otherwise it gets the stretch, traffic, difficulty and cars below
    std::string stretch = "GullwashShort0";
    std::optional<TrafficDensity> traffic = TrafficDensity::Medium;
    int seed = 1;
    float difficulty04 = 1.5f;
    std::string playersCar = "wick", othersCar = "wick";
    int others = 4;
    DrivingSkill skill;                  // of him who drives the player's car
    std::optional<float> playerStopsAt;  // s after the start
    std::function<void()> afterFrame;    // from the start on

    struct Car {
        std::optional<float> finishTime;  // s
        float longestStand = 0;           // s
        float farthestOff = 0;            // m beyond the middle of the outer lanes
        float highest = 0;                // m above its lane
        float mostTurnedDeg = 0;          // away from the road
        int trafficHits = 0, barrierHits = 0, carHits = 0;
        int laneChanges = 0;
        bool isNumber = true;
        float nearPlayerFor = 0;  // s within 30 m

        bool IsClean() const { return finishTime && longestStand < 3; }
        bool StayedOnRoad() const { return isNumber && farthestOff < 6 && highest < 1.5f; }
    };
    struct Result {
        bool chase = false, won = false;
        Car player;
        int leadChanges = 0;      // between the player and the best of the others
        float aheadAtFinish = 0;  // s by which the player beat him
        float difficulty04 = 0;
        std::vector<Car> others;
        std::optional<float> bustedAt;                           // s
        float mostCapture = 0;                                   // 1 is a bust
        float seconds = 0;                       // of the game, from the start
        double ownSeconds = 0, loadSeconds = 0;  // of the processor, without the scripted driver
        std::vector<double> frames;              // the same for each frame
        int framesThatAllocate = 0;

        double WorstFrame() const { return std::ranges::max(frames); }
    };
    Result Run() const;
};
