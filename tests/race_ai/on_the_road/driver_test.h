// A race on the road's first straight, with a player who is held where a test wants him.
#pragma once

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/physics/physics.h"
#include "race_ai/core/rival_driver.h"
#include "roads/course/stretch.h"
#include "support/race_test.h"
#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"

class DriverTest : public RaceTest {
protected:
    void StartOn(std::string_view mode, bool traffic = false) {
        const auto race = Choose(mode).As<Race_SO>();
        const Ref<Track_SO> authored = race->Track();
        race->ChangeTrack(stretch = Assets::Load<Stretch>("CinderLong0"));
        Variables().SelectSinglePlayerRace(race);
        Load({.traffic = traffic});
        race->ChangeTrack(authored);
        RunIntro();
    }
    static Ref<Torvex_RivalAI> AI(int index = 0) { return Opponent(index)->GetInChildren<Torvex_RivalAI>(); }
    static RaceAI::RivalDriver& Driver(int index = 0) { return AI(index)->Driver(); }
    static float Kmh(const Ref<Transform>& car) { return car->Get<RigidBody>()->Velocity().Length() * 3.6f; }

    void Put(const Ref<Transform>& car, float metres, int lane, float kmh, float turnedDeg = 0) const {
        const Vector3 place = stretch->OnLane(metres, lane);
        const Quaternion along = Quaternion::LookRotation(stretch->OnLane(metres + 1, lane) - place);
        Place(car, place + Vector3::Up() * 0.05f, along * Quaternion::Euler(0, turnedDeg, 0), kmh);
    }
    // The player goes on along his lane at that speed, whatever happens.
    void RunWithPlayerAt(
        float kmh, double seconds, const std::function<void()>& eachFrame = [] {}) {
        for (const double end = Time::Now() + seconds; Time::Now() < end; RunFrames()) {
            Put(Player(), playerAt += kmh / 3.6f * Time::Delta(), Stretch::kRaceLane, kmh);
            eachFrame();
        }
    }
    // The driver takes the lane on which it has been put.
    void PutDriver(int index, float metres, int lane, float kmh, float turnedDeg = 0) const {
        Put(Opponent(index), metres, lane, kmh);
        RaceAI::RivalDriver& driver = Driver(index);
        driver.start.startTime = -60;  // the launch is long over
        driver.car.Locate();
        driver.gap.Clear();
        driver.lanes.LocateStartingLane();
        Put(Opponent(index), metres, lane, kmh, turnedDeg);
    }
    // The nearest car of the traffic that drives the race's way well ahead of the first opponent.
    static Ref<TrafficCar> TrafficAhead() {
        Ref<TrafficCar> nearest;
        float least = FLT_MAX;
        for (const Ref<TrafficCar>& car : Scenes::FindFirst<TrafficController>()->ActiveTrafficCars()) {
            const float ahead = Opponent(0)->ToLocal(car->transform->Position()).z;
            if (ahead > 60 && ahead < least && Dot(car->transform->Forward(), Opponent(0)->Forward()) > 0)
                std::tie(nearest, least) = std::pair(car, ahead);
        }
        return nearest;
    }
    static bool PassesThrough(const TrafficCar& car) {
        return Physics::IsPairIgnored(*Driver().car.Solids()[0], *car.Get<Collider>());
    }

    Ref<Stretch> stretch;
    float playerAt = 170;  // m from the grid
};
