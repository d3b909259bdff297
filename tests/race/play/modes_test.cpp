#include "app/boot/reference_manager_global.h"
#include "content/catalogue/race.h"
#include "content/catalogue/race_series.h"
#include "content/constants/race_constants.h"
#include "economy/offers/offer_runner.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/active_race_variables_holder.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/race_continue.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/delivery_objective.h"
#include "race/track/car_check_point_controller.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

class ModesTest : public RaceTest {
protected:
    static void Crash() {
        InGameHub::PlayerCrash({.DeltaVKmh = 60, .ImpactDeltaVKmh = 60, .MassKg = 1500, .PlayerSpeedKmh = 100});
    }

    static void Win(GameMode mode) {
        if (mode == GameMode::RiskScore) {
            const auto score = Variables().PlayedRace->GetObjectiveByType<RiskScoreObjective>();
            RunUntil([&] { return InGameHub::PlayerNearMiss({}, {}, 150), score->currentScore >= score->TargetScore(); });
        }
        const auto traps = Variables().PlayedRace->GetObjectiveByType<SpeedTrapObjective>();
        CarryToFinish(Player(), traps ? traps->TargetAverageSpeedKmh() + 20 : 150);
    }

    static void Lose(GameMode mode) {
        switch (mode) {
            case GameMode::StandardStreetRace:
            case GameMode::HeadToHead:
                CarryToFinish(Opponent(std::max(Variables().GetAIOpponentIndex(), 0)));
                return CarryToFinish();
            case GameMode::TimeTrial: return RunOutOfTime();
            case GameMode::Delivery:
            case GameMode::Ambulance: RunUntil([] { return Crash(), Registry().IsPlayerRaceOver(); }); return;
            case GameMode::EscapeFromPolice: return WaitBesidePolice([] { return Registry().IsPlayerRaceOver(); });
            default: return CarryToFinish(Player(), 60);
        }
    }

    static void RunOutOfTime() {
        Registry().raceTimeManager->AddTime(0.5f - Registry().raceTimeManager->CurrentTime());
        RunSeconds(1);
    }

    static void WaitBesidePolice(const std::function<bool()>& done) {
        RunUntil([&] {
            Place(Player(), CheckPoint(5)->Position(), CheckPoint(5)->Rotation(), 0);
            Place(Opponent(0), CheckPoint(5)->ToWorld({3, 0, 0}), CheckPoint(5)->Rotation(), 0);
            return done();
        });
    }

    void ListenToOffers() {
        listening.Add(InGameHub::OnRaceContinueOffered, [this](Ref<RaceContinueRequest> made) { offer = made; });
    }
    void TakeOffer() {
        ASSERT_TRUE(offer && offer->CanContinue);
        EXPECT_EQ(Time::Scale(), 0);
        offer->ApplyReward();
        std::exchange(offer, nullptr)->Resume();
        EXPECT_EQ(Time::Scale(), 1);
    }

    Ref<RaceContinueRequest> offer;
};

class EachMode : public ModesTest, public testing::WithParamInterface<GameMode> {};

TEST_P(EachMode, IsLostAndThenWon) {
    const GlobalVariablesHolder_SO& player = *GlobalVariablesHolder_SO::Instance();
    for (const bool wins : {false, true}) {
        SCOPED_TRACE(wins ? "the win" : "the loss");
        const Ref<Race_SO_Base> race = Start(EnumName(GetParam()), {.traffic = false});
        wins ? Win(GetParam()) : Lose(GetParam());
        ASSERT_TRUE(RunUntilResults());
        EXPECT_EQ(race->IsAllObjectivesSuccess(), wins);
        EXPECT_EQ(player.WinStreak, wins ? 1 : 0);
        EXPECT_EQ(player.LoseStreak, wins ? 0 : 1);
        EXPECT_EQ(Variables().EndedByPoliceBust, !wins && GetParam() == GameMode::EscapeFromPolice);
    }
}

INSTANTIATE_TEST_SUITE_P(Race, EachMode,
                         testing::Values(GameMode::StandardStreetRace, GameMode::HeadToHead, GameMode::TimeTrial,
                                         GameMode::Delivery, GameMode::Ambulance, GameMode::EscapeFromPolice, GameMode::RiskScore,
                                         GameMode::SpeedTrap),
                         [](const auto& mode) { return std::string(EnumName(mode.param)); });

TEST_F(ModesTest, AFreeRideHasNoFinish) {
    Start("FreeRide", {.traffic = false});
    CarryToFinish();
    EXPECT_FALSE(RunUntilResults(5));
    EXPECT_FALSE(Registry().IsPlayerRaceOver());
}

TEST_F(ModesTest, AWinPaysWhatItShowsOnceAndLeadsToTheNextRace) {
    const auto cash = [] { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::CASH); };
    for (const bool isFirstWin : {true, false}) {
        const Ref<Race_SO_Base> race = Start("ch1_career/1", {.traffic = false});
        const double before = cash();
        Win(race->GameMode());
        ASSERT_TRUE(RunUntilResults());
        EXPECT_NEAR(cash() - before, Variables().RaceTotalReward, 1);
        EXPECT_EQ(Variables().RaceCashReward > 0, isFirstWin);
        EXPECT_TRUE(race->HasStar(0));
        EXPECT_EQ(Variables().raceSO, race->raceCategoryListHolder->raceSOList[1]);
    }
}

TEST_F(ModesTest, PlacesFollowTheCheckpointsAndThenTheFinish) {
    Start("StandardStreetRace", {.traffic = false});
    const auto place = [] { return PlayerVariables().position->Value; };
    Carry(Opponent(0), 12);
    Carry(Player(), 10);
    EXPECT_EQ(place(), 2);
    Carry(Player(), 20);
    EXPECT_EQ(place(), 1);

    CarryToFinish(Opponent(1));
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_EQ(place(), 2);
    EXPECT_EQ(Registry().aiActiveCarDravikValuesHolderList[1]->position->Value, 1);
    EXPECT_GT(Registry().aiActiveCarDravikValuesHolderList[0]->calculatedRaceFinishTime->Value,
              PlayerVariables().raceFinishTime->Value);
}

TEST_F(ModesTest, WhoTurnsBackIsToldAndPutOnTheRoadAgain) {
    Start("TimeTrial", {.traffic = false});
    Carry(Player(), 8);
    Place(Player(), CheckPoint(7)->Position(), CheckPoint(7)->Rotation() * Quaternion::Euler({0, 180, 0}), 30);
    ASSERT_TRUE(RunUntil([] { return PlayerVariables().isGoingWrongWay->Value; }, 1));

    RaceHub::ResetPlayerCar(Player());
    RunSeconds(0.1);
    EXPECT_FALSE(PlayerVariables().isGoingWrongWay->Value);
    EXPECT_LT(Distance(Player()->Position(), CheckPoint(8)->Position()), 5);
    EXPECT_GT(Dot(Player()->Forward(), CheckPoint(8)->Forward()), 0.95f);
}

TEST_F(ModesTest, TimeIsBoughtOnlyOnce) {
    ListenToOffers();
    const Ref<Race_SO_Base> race = Start("TimeTrial", {.traffic = false});
    RunOutOfTime();
    TakeOffer();
    EXPECT_GT(Registry().raceTimeManager->CurrentTime(), 5);

    RunOutOfTime();
    ASSERT_TRUE(offer);
    EXPECT_FALSE(offer->CanContinue);
    EXPECT_FALSE(RunUntilResults(12)) << "The results wait for the offer to close";
    offer->Close();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_FALSE(race->IsAllObjectivesSuccess());
}

TEST_F(ModesTest, AWreckedDeliveryAndABustCanBeUndoneAndWon) {
    ListenToOffers();
    for (const GameMode mode : {GameMode::Ambulance, GameMode::EscapeFromPolice}) {
        const Ref<Race_SO_Base> race = Start(EnumName(mode), {.traffic = false});
        if (mode == GameMode::Ambulance) RunUntil([this] { return Crash(), static_cast<bool>(offer); });
        else WaitBesidePolice([this] { return static_cast<bool>(offer); });
        TakeOffer();
        Crash();  // within the grace
        RunSeconds(0.5);
        Win(mode);
        ASSERT_TRUE(RunUntilResults());
        EXPECT_TRUE(race->IsAllObjectivesSuccess()) << EnumName(mode);
    }
}

TEST_F(ModesTest, TenRacesLeaveAsManyObjectsAliveAsTwo) {
    ReferenceManager_Global::Instance()->offerRunner->OnDisableInit();  // an offer that begins meanwhile rightly stays
    std::vector<size_t> alive;
    for (int i = 0; i < 10; ++i) {
        const Ref<Race_SO_Base> race = Start("StandardStreetRace");
        RunSeconds(1);
        Lose(race->GameMode());
        ASSERT_TRUE(RunUntilResults());
        Leave();
        RunSeconds(2);
        alive.push_back(Lifetimes::Alive());
    }
    // What all share is made on first need, as the material of crashed traffic is. A leak would be at least one for each race.
    EXPECT_LT(alive[9], alive[1] + 8) << testing::PrintToString(alive);
}

}  // namespace
