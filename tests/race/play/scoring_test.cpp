#include "content/catalogue/race.h"
#include "content/constants/race_constants.h"
#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "race/core/active_race_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/police/emergency_lane_police_controller.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "race/scoring/near_miss_detector.h"
#include "race/scoring/risk_score_controller.h"
#include "scripted_driver/scripted_driver.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

class ScoringTest : public RaceTest {
protected:
    void StartAlone(std::string_view mode) {
        Start(mode, {.traffic = false});
        listening.Add(InGameHub::OnPlayerCrash, [this](CrashInfo crash) { crashes += !crash.IsMergedFollowUp; });
    }

    static int Points(InGameBonusType type) {
        for (const auto& bonus : Registry().inRaceBonusManager->raceBonusControllerBases)
            if (bonus->BonusType() == type) return bonus->TotalPoints;
        return -1;
    }

    // A car of two colliders, in the frame of the start: the grid stands on a straight.
    static Ref<SceneObject> OtherCar(Vector3 place, float kmh) {
        const Ref<SceneObject> car = SceneObject::Make("Other Car");
        car->layer = LayerNamed("Traffic");
        car->transform->SetPose(CheckPoint(0)->ToWorld(place), CheckPoint(0)->Rotation());
        for (const float z : {-1.1f, 1.1f}) {
            const Ref<BoxCollider> half = car->Add<BoxCollider>();
            half->SetSize({1.8f, 1.2f, 2.2f});
            half->SetCenter({0, 0.8f, z});
        }
        const Ref<RigidBody> body = car->Add<RigidBody>();
        body->SetMass(1400);
        body->SetUsesGravity(false);
        body->SetVelocity(car->transform->Forward() * (kmh / 3.6f));
        return car;
    }
    static void Launch(float kmh) { Place(Player(), CheckPoint(0)->Position(), CheckPoint(0)->Rotation(), kmh); }

    static const InRaceBonusSettings& Tuning() { return RaceConstants_SO::Instance()->inRaceBonus; }

    int crashes = 0;
};

TEST_F(ScoringTest, APassCountsOnceIfItIsCloseFastAndClean) {
    const struct {
        const char* what;
        float gap, kmh;  // m between the middles
        int nearMisses, crashes;
    } passes[] = {{"close on the right", 2.4f, 150, 1, 0},
                  {"close on the left", -2.4f, 150, 1, 0},
                  {"very fast", 2.4f, 280, 1, 0},
                  {"a lane away", 3.6f, 150, 0, 0},
                  {"slow", 2.4f, 70, 0, 0},
                  {"into its back", 0.6f, 150, 0, 1}};
    StartAlone("TimeTrial");
    for (const auto& pass : passes) {
        const int before = Points(InGameBonusType::NearMiss);
        crashes = 0;
        Launch(pass.kmh);
        const Ref<SceneObject> other = OtherCar({pass.gap, 0, 12}, 20);
        RunSeconds(pass.crashes ? 0.6 : 1.3);
        EXPECT_EQ(Points(InGameBonusType::NearMiss) - before, pass.nearMisses * Tuning().nearMissPoints) << pass.what;
        EXPECT_EQ(crashes, pass.crashes) << pass.what;
        DestroyNow(other);
    }
}

TEST_F(ScoringTest, DraftingNeedsACarStraightAheadForAWhile) {
    StartAlone("TimeTrial");
    const auto follow = [](float aside, double seconds) {
        const Ref<SceneObject> other = OtherCar({aside, 0, 12}, 0);
        RunUntil(
            [&] {
                return other->transform->SetPose(Player()->ToWorld({aside, 0, 12}), Player()->Rotation()), false;
            },
            seconds);
        DestroyNow(other);
        RunSeconds(0.4);
        return Points(InGameBonusType::Drafting);
    };
    EXPECT_EQ(follow(3.5f, 1.5), 0);
    EXPECT_EQ(follow(0, 0.6), 0);
    Launch(120);
    EXPECT_NEAR(follow(0, 2), 1.1 * Tuning().draftPointsPerSecond, 0.25 * Tuning().draftPointsPerSecond);
    EXPECT_FALSE(PlayerVariables().isDrafting->Value);
}

TEST_F(ScoringTest, AnEmptyRoadBringsNoCrashAndNoSlipstreamOfTheRaceBefore) {
    StartAlone("TimeTrial");
    PlayerVariables().isDrafting->Value = true;
    Start("TimeTrial", {.traffic = false});
    RunSeconds(3);
    EXPECT_EQ(Points(InGameBonusType::Drafting), 0);
    EXPECT_EQ(crashes, 0);
}

TEST_F(ScoringTest, ACombosMultiplierGrowsAndACrashOrAPauseEndsIt) {
    StartAlone("RiskScore");
    const RiskScoreController& risk = *RiskScoreController::Instance();
    const auto nearMissWorth = [&] {
        const float before = risk.TotalScore();
        InGameHub::PlayerNearMiss({}, {}, 150);
        return (risk.TotalScore() - before) / static_cast<float>(Tuning().nearMissPoints);
    };
    for (const float multiplier : {1, 2, 3, 4, 5, 5}) EXPECT_EQ(nearMissWorth(), multiplier);

    const float score = risk.TotalScore();
    InGameHub::PlayerCrash({.DeltaVKmh = 30, .PlayerSpeedKmh = 100});
    EXPECT_EQ(risk.TotalScore(), score);
    EXPECT_EQ(nearMissWorth(), 1);
    RunSeconds(risk.comboDuration + 0.1);
    EXPECT_EQ(nearMissWorth(), 1);
}

// The scripted driver keeps to the middle of his lane. A wider reach stands for leaning towards each car that he passes.
TEST_F(ScoringTest, TheFirstRiskRaceIsWithinReach) {
    ScriptedDriver::TakeWheel(true);
    const auto score = Start("RiskScore", {.level = 0})->GetObjectiveByType<RiskScoreObjective>();
    const Ref<NearMissDetector> detector = Player()->GetInChildren<NearMissDetector>();
    detector->maxNearMissSideDistance = 2.9f;
    detector->Get<BoxCollider>()->SetSize({6.4f, 2, 12});
    constexpr float kShare = 0.6f;  // he looks for no combo, and the traffic is chance
    RunUntil([&] { return score->GetSuccessRatio() >= kShare || Registry().IsPlayerRaceOver(); }, 200);
    ScriptedDriver::TakeWheel(false);
    EXPECT_GE(score->GetSuccessRatio(), kShare);
}

TEST_F(ScoringTest, PassingARivalCountsOnce) {
    StartAlone("HeadToHead");
    Carry(Opponent(0), 8);
    Carry(Player(), 7);
    const int before = Points(InGameBonusType::Skarvolt);
    Carry(Player(), 20);
    EXPECT_EQ(Points(InGameBonusType::Skarvolt) - before, Tuning().skarvoltPoints);
}

TEST_F(ScoringTest, TheHardShoulderBringsThePolice) {
    StartAlone("TimeTrial");
    const Ref<EmergencyLanePoliceController> police = EmergencyLanePoliceController::Active();
    ASSERT_TRUE(police);
    const auto stayAt = [&](float aside) {
        return [=] {
            return Place(Player(), CheckPoint(3)->ToWorld({aside, 0, 0}), CheckPoint(3)->Rotation(), 0), police->IsTriggered;
        };
    };
    EXPECT_FALSE(RunUntil(stayAt(3.5f), 2)) << "the outer lane";
    EXPECT_EQ(police->Heat, 0);
    ASSERT_TRUE(RunUntil(stayAt(6.8f), 10));

    Carry(Player(), 12);
    EXPECT_TRUE(RunUntil(
        [&] { return police->PlacedPoliceCount() == RaceConstants_SO::Instance()->emergencyLanePolice.policeCount; }, 3));
    EXPECT_TRUE(RunUntil([] { return Player()->Get<RigidBody>()->SetVelocity({}), Registry().IsPlayerRaceOver(); }, 40));
    EXPECT_TRUE(Variables().EndedByPoliceBust);
}

}  // namespace
