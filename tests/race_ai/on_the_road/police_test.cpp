#include "career/constants/race_constants.h"
#include "driver_test.h"
#include "foundation/events/race_flow.h"

namespace {

class Police : public DriverTest {
protected:
    // The first car has that profile and has left its grace behind; the others are out of the way.
    void ChaseWith(const char* profile, bool traffic = false) {
        StartOn("EscapeFromPolice", traffic);
        for (int i = 1; i < Variables().OpponentCars.Count(); ++i) Opponent(i)->object->SetActive(false);
        AI()->SetPoliceBehaviorProfile(Assets::Load<PoliceBehaviorProfileSO>(profile));
        Driver().start.startTime = -60;
    }
};

TEST_F(Police, ARearCarClosesInAndRams) {
    ChaseWith("PoliceRear");
    PutDriver(0, playerAt - 70, 0, 110);
    float nearest = FLT_MAX;
    RunWithPlayerAt(110, 12, [&] { nearest = std::min(nearest, Driver().player.offset.Length()); });
    EXPECT_LT(nearest, Driver().player.HalfLengths() + 0.5f);
}

TEST_F(Police, AGraceKeepsItAtADistance) {
    ChaseWith("PoliceRear");
    AI()->BeginPoliceGrace(20);
    PutDriver(0, playerAt - 30, 1, 110);
    RunWithPlayerAt(110, 8, [] { ASSERT_FALSE(Driver().tactics.ramming); });
    EXPECT_NEAR(Driver().player.lead, 10, 3);
}

TEST_F(Police, AFrontCarPassesCutsInAndBrakes) {
    ChaseWith("PoliceFront");
    PutDriver(0, playerAt - 20, 1, 110);
    bool braked = false;
    RunWithPlayerAt(110, 16, [&] { braked |= Driver().tactics.blocking && Driver().chaseSpeed.brakesHard; });
    EXPECT_TRUE(braked);
    EXPECT_LT(std::abs(Driver().player.aside), 1.5);
}

TEST_F(Police, BacksUpToAPlayerWhoStands) {
    ChaseWith("PoliceRear");
    PutDriver(0, playerAt + 60, 0, 0);
    RunWithPlayerAt(0, 8);
    EXPECT_LT(-Driver().player.lead, 35);
    EXPECT_LT(std::abs(Player()->ToLocal(Opponent(0)->Position()).x), 2) << "traffic would come to stand behind it";
}

TEST_F(Police, GetsWithinReachOfAPlayerWhoStands) {
    ChaseWith("PoliceRear");
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    AI()->SetPoliceBehaviorProfile(
        Assets::Load<PoliceBehaviorProfileSO>("PoliceRear")->CreateScaled(constants.policeDifficulty, constants.policeCommon, 0));
    Driver().player.halfLength = 3.3f;  // a long car: the reach is from middle to middle
    for (const auto& [ahead, lane] : {std::pair(7.f, 1), {-7.8f, 0}}) {
        PutDriver(0, playerAt + ahead, lane, 0);
        const auto isInReach = [&] {
            Put(Player(), playerAt, 0, 0);
            return Distance(Player()->Position(), Opponent(0)->Position()) <= constants.policeCommon.perimeterDistance &&
                   Kmh(Opponent(0)) < 2;
        };
        EXPECT_TRUE(RunUntil(isInReach, 20)) << "from " << ahead << " m ahead, in lane " << lane;
    }
}

TEST_F(Police, BrakesWhenThePlayerIsReset) {
    ChaseWith("PoliceRear");
    Quenbrel::InGameSystem::Events::EventManager::ResetPlayerCar(Player());
    RunSeconds(1.8);
    EXPECT_LT(Kmh(Opponent(0)), 10);
}

TEST_F(Police, ComesBackWhenLostButNotInSight) {
    ChaseWith("PoliceRear");
    playerAt = 450;
    PutDriver(0, 20, 1, 0);
    RunWithPlayerAt(100, 1.2);
    EXPECT_NEAR(Driver().player.lead, 25, 10);
    EXPECT_NEAR(Kmh(Opponent(0)), 100, 35);

    for (const auto& [lead, afterwards] : {std::pair(-60.f, -25.f), {60.f, 60.f}}) {
        const Vector3 onItsRoof = stretch->OnLane(playerAt + lead, 0) + Vector3::Up() * 1.5f;
        Place(Opponent(0), onItsRoof, Player()->Rotation() * Quaternion::Euler(0, 0, 180), 0);
        RunWithPlayerAt(0, 2.8);
        EXPECT_NEAR(-Driver().player.lead, afterwards, 5);
    }
}

TEST_F(Police, IsPutWhereTheChaseAsksAlsoWhileDisabled) {
    ChaseWith("PoliceFront");
    AI()->SetEnabled(false);
    for (const auto& [lead, kmh] : {std::pair(-30.f, 120.f), {50.f, 50.f}}) {
        Put(Player(), 300, 1, 120);
        ASSERT_TRUE(AI()->TrySpawnNearPlayer(lead));
        EXPECT_NEAR(Player()->ToLocal(Opponent(0)->Position()).z, lead, 1);
        EXPECT_NEAR(Kmh(Opponent(0)), kmh, 1);
    }
    EXPECT_FALSE(AI()->TrySpawnNearPlayer(-5000));
}

TEST_F(Police, PlowsThroughTrafficBetweenItAndThePlayer) {
    ChaseWith("PoliceRear", true);
    RunSeconds(1);
    const Ref<TrafficCar> car = TrafficAhead();
    ASSERT_TRUE(car);
    const float kmh = car->CurrentSpeed() * 3.6f + 70;
    Place(Player(), car->transform->ToWorld({0, 0.05f, 14}), car->transform->Rotation(), kmh);
    Place(Opponent(0), car->transform->ToWorld({0, 0.05f, -car->HalfLength - 5}), car->transform->Rotation(), kmh);
    ASSERT_TRUE(RunUntil([&] { return car->IsCrashed(); }, 0.5));
    EXPECT_TRUE(PassesThrough(*car));
    RunSeconds(0.7);
    EXPECT_FALSE(PassesThrough(*car));
    EXPECT_GT(Kmh(Opponent(0)), kmh - 35);
}

TEST_F(Police, PushesOnlyWhileThatIsSwitchedOn) {
    ChaseWith("PoliceRear");
    const auto crowding = New<PoliceBehaviorProfileSO>();
    crowding->enableSideCrowding = true;
    crowding->common.crowdForce = 60;
    AI()->SetPoliceBehaviorProfile(crowding);
    for (const bool on : {false, true}) {
        Torvex_RivalAI::PoliceImpactForcesEnabled = on;
        PutDriver(0, playerAt, 0, 110);
        RunWithPlayerAt(110, 0.5);
        EXPECT_EQ(std::abs(Driver().player.aside) < 3, on);
    }
    Torvex_RivalAI::PoliceImpactForcesEnabled = false;
}

}  // namespace
