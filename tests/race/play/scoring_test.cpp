#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "engine/assets/content.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/police/emergency_lane_police_controller.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "race/scoring/risk_score_controller.h"
#include "race/scoring/traffic_pass_detector.h"
#include "scripted_driver/scripted_driver.h"
#include "support/race_test.h"
#include "traffic/car/traffic_car.h"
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

// Sees how far apart the player and each traffic car are while he leaves its nose behind, and what the game makes of it.
struct Bystander {
    struct Pass {
        float nearest = INFINITY, widest = 0;  // m between the middles
        float leastKmh = INFINITY;
        int nearMisses = 0;
    };
    std::vector<Pass> passes;
    std::map<Ref<Transform>, Pass> begun;
    std::set<Ref<Transform>> touched;

    void Watch(const Transform& player, float kmh) {
        constexpr float kLevel = 3;  // m of its nose before or behind the player's middle
        for (const TrafficCar* car : TrafficCar::ActiveTrafficCars()) {
            const Vector3 place = player.ToLocal(car->transform->Position());
            const float nose = place.z + car->HalfLength;
            if (std::abs(nose) < kLevel && place.Length() < 20) {
                Pass& pass = begun[car->transform];
                pass.nearest = std::min(pass.nearest, std::abs(place.x));
                pass.widest = std::max(pass.widest, std::abs(place.x));
                pass.leastKmh = std::min(pass.leastKmh, kmh);
            } else if (const auto over = begun.extract(car->transform); over && nose < 0 && !touched.contains(car->transform)) {
                passes.push_back(over.mapped());
            }
        }
    }
};

TEST_F(ScoringTest, ADaringDriverWinsARiskRaceAndEachClosePassCountsOnce) {
    constexpr float kSurelyClose = 3, kSurelyWide = 3.8f;  // m, whether it is a small car or a bus
    const Ref<Race_SO_Base> race = Choose("RiskScore", {.level = 0});
    const auto score = race->GetObjectiveByType<RiskScoreObjective>();
    Random::Seed(1);
    Load();
    RunIntro();

    Bystander bystander;
    listening.Add(InGameHub::OnPlayerNearMiss, [&](Ref<Transform> car, auto...) { ++bystander.begun[car].nearMisses; });
    listening.Add(InGameHub::OnPlayerVehicleContact, [&](Ref<Transform> car) { bystander.touched.insert(car); });
    const auto hasSeenEnough = [&] {
        bystander.Watch(*Player(), PlayerVariables().speed->Value);
        return (score->GetSuccessRatio() == 1 && bystander.passes.size() >= 20) || Registry().IsPlayerRaceOver();
    };
    ScriptedDriver::TakeWheel(true);
    RunUntil(hasSeenEnough, 200);
    ScriptedDriver::TakeWheel(false);
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_TRUE(race->IsAllObjectivesSuccess()) << score->currentScore;

    int close = 0;
    for (const Bystander::Pass& pass : bystander.passes) {
        const bool counts = pass.widest < kSurelyClose && pass.leastKmh > Tuning().nearMissMinSpeedKmh + 3;
        close += counts;
        EXPECT_GE(pass.nearMisses, counts ? 1 : 0) << pass.widest << " m at " << pass.leastKmh;
        EXPECT_LE(pass.nearMisses, pass.nearest > kSurelyWide ? 0 : 1) << pass.nearest << " m";
    }
    EXPECT_GT(close, 0);
}

TEST_F(ScoringTest, ARubAtSpeedTradesPaintOnceAndARamDoesNot) {
    const struct {
        const char* what;
        Vector3 place;
        float kmh, othersKmh;
        int trades;
    } touches[] = {{"a rub", {1.95f, 0, 1}, 150, 140, 1},
                   {"a slow rub", {1.95f, 0, 1}, 70, 60, 0},
                   {"into its back", {0, 0, 8}, 150, 60, 0}};
    StartAlone("TimeTrial");
    for (const auto& touch : touches) {
        const int before = Points(InGameBonusType::TradingPaint);
        int contacts = 0;
        Subscriptions feeling{nullptr};
        feeling.Add(InGameHub::OnPlayerVehicleContact, [&](Ref<Transform>) { ++contacts; });
        Launch(touch.kmh);
        const Ref<SceneObject> other = OtherCar(touch.place, touch.othersKmh);
        RigidBody& body = *other->Get<RigidBody>();
        if (touch.place.x > 0) body.SetVelocity(body.Velocity() - other->transform->Right() * 1.5f);
        RunSeconds(1);
        feeling.Clear();
        EXPECT_GT(contacts, 0) << touch.what;
        EXPECT_EQ(Points(InGameBonusType::TradingPaint) - before, touch.trades * Tuning().tradingPaintPoints) << touch.what;
        DestroyNow(other);
    }
    EXPECT_EQ(Points(InGameBonusType::NearMiss), 0);
}

TEST_F(ScoringTest, RammingRealTrafficIsOneSeriousCrashAndEarnsNothing) {
    Start("RiskScore");
    float worstDeltaV = 0;
    listening.Add(InGameHub::OnPlayerCrash, [&](CrashInfo crash) {
        crashes += !crash.IsMergedFollowUp;
        worstDeltaV = std::max(worstDeltaV, crash.DeltaVKmh);
    });
    const TrafficCar& victim = **std::ranges::min_element(TrafficCar::ActiveTrafficCars(), {}, [](const TrafficCar* car) {
        return Dot(car->transform->Forward(), Player()->Forward()) > 0 ? car->PlayerDistanceSqr() : INFINITY;
    });
    const Transform& place = *victim.transform;
    Place(Player(), place.ToWorld({0, 0.05f, -victim.HalfLength - 10}), place.Rotation(), victim.CurrentSpeed() * 3.6f + 90);
    RunSeconds(0.8);
    EXPECT_EQ(crashes, 1);
    EXPECT_TRUE(RaceConstants_SO::Instance()->crash.IsSerious(worstDeltaV)) << worstDeltaV;
    EXPECT_EQ(Points(InGameBonusType::TradingPaint), 0);
    EXPECT_EQ(Points(InGameBonusType::NearMiss), 0);
}

TEST_F(ScoringTest, ARivalGivesASlipstreamToo) {
    StartAlone("HeadToHead");
    const auto leads = [] {
        Place(Opponent(0), Player()->ToWorld({0, 0, 10}), Player()->Rotation(), PlayerVariables().speed->Value);
        return PlayerVariables().isDrafting->Value;
    };
    EXPECT_TRUE(RunUntil(leads, 1.5));
}

TEST_F(ScoringTest, ThePassDetectorTellsASidePassFromACut) {
    StartAlone("TimeTrial");
    const Ref<TrafficPassDetector> detector = Player()->GetInChildren<TrafficPassDetector>();
    detector->frontCutSideThreshold = 1.5f;
    std::string told;
    listening.Add(detector->OnSidePass, [&](Ref<Transform>, float, float) { told += "side "; });
    listening.Add(detector->OnFrontCut, [&](Ref<Transform>, float, float) { told += "cut "; });
    for (const auto& [gap, expected] : {std::pair(2.2f, "side cut "), {2.9f, "side "}, {3.3f, ""}}) {
        Launch(150);
        const Ref<SceneObject> other = OtherCar({gap, 0, 12}, 20);
        RunSeconds(1);
        EXPECT_EQ(std::exchange(told, ""), expected) << gap;
        DestroyNow(other);
    }
}

TEST_F(ScoringTest, CleanSecondsAddUpUntilASeriousCrash) {
    StartAlone("TimeTrial");
    const auto& bonuses = Registry().inRaceBonusManager->GetAvailableBonuses();
    InRaceBonusController_Base& clean =
        **std::ranges::find(bonuses, InGameBonusType::CleanRace, [](auto& it) { return it->BonusType(); });
    const auto drive = [&](float kmh, float seconds) {
        PlayerVariables().speed->Value = kmh;
        clean.UpdateInit(seconds);
        return clean.TotalPoints / Tuning().cleanRacePoints;
    };
    EXPECT_EQ(drive(130, 4), 0);
    EXPECT_EQ(drive(100, 4), 0);
    InGameHub::PlayerCrash({.DeltaVKmh = 30, .Source = CrashSource::Prop});
    InGameHub::PlayerCrash({.DeltaVKmh = 6});
    EXPECT_EQ(drive(130, 1), 1);
    EXPECT_EQ(drive(130, 4), 1);
    InGameHub::PlayerCrash({.DeltaVKmh = 30});
    EXPECT_EQ(drive(130, 4), 1);
    EXPECT_EQ(clean.currentValue, 0) << "its notification is over";
    EXPECT_EQ(drive(130, 1), 2);
    EXPECT_GT(clean.currentValue, 0);
    InGameHub::PlayerCrash({.DeltaVKmh = 30});
    EXPECT_EQ(clean.currentValue, 0) << "nobody reads of it while he crashes";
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
