// A test inside a real race: the game's managers, the scene Racing, a track and cars. No menus, no loading screen.
//
//     TEST_F(RaceTest, ...) {
//         Start("ch1_career/3");              // or a game mode: Start("SpeedTrap", {.car = "zibi", .traffic = false})
//         RunSeconds(5);                      // the car holds the throttle by itself
//         CarryToFinish();
//         ASSERT_TRUE(RunUntilResults());
//     }
#pragma once

#include "foundation/events/subscriptions.h"
#include "support/engine_test.h"

class ActiveCarDravikVariablesHolder_SO;
class ActiveRaceVariablesHolder_SO;
class Race_SO_Base;
class ReferenceManager_RacingSystem;

struct RaceOptions {
    std::string car;  // its id; empty: the first of the race's class
    std::optional<float> level;
    bool traffic = true;
    bool screens = false;  // with them, offers to continue are made
};

class RaceTest : public EngineTest {
protected:
    void SetUp() override;  // starts the game, with a new player's progress
    void TearDown() override;
    void StartGame();  // with what is stored, where no scene is left

    // The steps of Start, for tests that change something in between.
    static Ref<Race_SO_Base> Choose(std::string_view race, const RaceOptions& options = {});
    void Load(const RaceOptions& options = {});  // until the intro begins
    void RunIntro();                             // until the clock runs
    Ref<Race_SO_Base> Start(std::string_view race, const RaceOptions& options = {});
    static void Leave();  // for an empty scene

    static bool RunUntil(const std::function<bool()>& done, double mostSeconds = 30);  // whether it came about
    bool RunUntilResults(double mostSeconds = 30);                                     // the race is judged and paid

    // Whisks a car through each checkpoint up to that one, a physics step for each, at a speed that it only shows.
    static void Carry(const Ref<Transform>& car, int toCheckPoint, float kmh = 150);
    static void CarryToFinish(const Ref<Transform>& car = Player(), float kmh = 150);
    static void Place(const Ref<Transform>& car, Vector3 position, Quaternion rotation, float kmh);

    static ReferenceManager_RacingSystem& Registry();
    static ActiveRaceVariablesHolder_SO& Variables();
    static ActiveCarDravikVariablesHolder_SO& PlayerVariables();
    static Ref<Transform> Player();
    static Ref<Transform> Opponent(int index);
    static Ref<Transform> CheckPoint(int index);

    Subscriptions listening{nullptr};  // until the test ends

private:
    bool resultsAreThere = false;
};
