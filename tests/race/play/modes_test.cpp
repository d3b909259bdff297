#include "app/boot/reference_manager_global.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/track.h"
#include "economy/offers/offer_runner.h"
#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/ui/world_text.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/save/variables.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/race_continue.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/ambulance_game_mode_controller.h"
#include "race/modes/game_mode_manager.h"
#include "race/objectives/delivery_objective.h"
#include "race/police/emergency_lane_police_controller.h"
#include "race/speed_traps/speed_trap_game_mode_controller.h"
#include "race/speed_traps/speed_trap_gate.h"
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

TEST_F(ModesTest, AnArrestedLeaderIsLastAndHasLost) {
    const Ref<Race_SO_Base> race = Start("StandardStreetRace", {.traffic = false});
    Carry(Player(), 20);
    RunFrames();
    ASSERT_TRUE(race->IsAllObjectivesSuccess()) << "he leads";

    Registry().gameModeManager->FailRaceByPolice();
    EXPECT_EQ(PlayerVariables().position->Value, Variables().CarList.Count());
    ASSERT_TRUE(RunUntilResults());
    EXPECT_EQ(PlayerVariables().position->Value, Variables().CarList.Count());
    EXPECT_FALSE(race->IsAllObjectivesSuccess());
}

TEST_F(ModesTest, ADuelIsDrivenToItsEndWhenTheRivalIsIn) {
    Start("HeadToHead", {.traffic = false});
    CarryToFinish(Opponent(0));
    EXPECT_FALSE(RunUntilResults(4));
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_EQ(PlayerVariables().position->Value, 2);
}

TEST_F(ModesTest, TheLastCameraStaysWithWhoeverRunsOutOfTime) {
    Start("TimeTrial", {.traffic = false});
    std::optional<GameOverCamType> camera;
    listening.Add(RaceHub::OnStartGameOverCam, [&] { camera = Variables().GameOverCameraType; });
    RunOutOfTime();
    EXPECT_EQ(camera, GameOverCamType::LAST_CAR_POSITION);
}

TEST_F(ModesTest, ASkippedGateLosesTheTrapsAtAnySpeed) {
    const Ref<Race_SO_Base> race = Start("SpeedTrap", {.traffic = false});
    Registry().gameModeManager->activeGameModeController.As<SpeedTrapGameModeController>()->gates[1]->trigger->SetEnabled(false);
    Win(GameMode::SpeedTrap);
    ASSERT_TRUE(RunUntilResults());
    EXPECT_EQ(race->GetObjectiveByType<SpeedTrapObjective>()->PassedCount, 2) << "the first, and the last";
    EXPECT_FALSE(race->IsAllObjectivesSuccess());
}

TEST_F(ModesTest, TheGatesOfATrapFollowTheSpeedUnit) {
    Start("SpeedTrap", {.traffic = false});
    const SpeedTrapGate& gate = *Registry().gameModeManager->activeGameModeController.As<SpeedTrapGameModeController>()->gates[0];
    BoolVariable& isKmh = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->isKMH;
    const int kmh = std::stoi(gate.speedText->Text());
    isKmh.Value = false;
    CommonHub::KMHChanged(false);
    EXPECT_NEAR(std::stoi(gate.speedText->Text()), kmh * 0.621f, 1);
    EXPECT_EQ(gate.unitText->Text(), "mph");
    isKmh.Value = true;
}

TEST_F(ModesTest, APatientsHeartQuickensWithACrashAndStopsWithHim) {
    const auto patient = Start("Ambulance", {.traffic = false})->GetObjectiveByType<DeliveryObjective>();
    const auto heart = Registry().gameModeManager->activeGameModeController.As<AmbulanceGameModeController>();
    const auto secondsOfABeat = [&] {
        const auto untilLub = [&] {
            RunFrames();
            RunUntil([&] { return heart->TimeSinceLub == 0; }, 2);
            return Time::Now();
        };
        const double first = untilLub();
        return untilLub() - first;
    };
    EXPECT_NEAR(secondsOfABeat(), 60.0 / 80, 0.04);
    patient->ResetDamageState(3);
    Crash();
    EXPECT_NEAR(patient->currentCondition, 0.7, 1e-3);
    EXPECT_NEAR(secondsOfABeat(), 60.0 / 113, 0.04);

    Crash();
    Crash();
    EXPECT_TRUE(heart->IsBeating);
    Crash();
    EXPECT_FALSE(heart->IsBeating);
    EXPECT_TRUE(Registry().IsPlayerRaceOver());
}

TEST_F(ModesTest, WhoTurnsBackIsPutOnTheLastCheckpointThatHePassed) {
    Start("TimeTrial", {.traffic = false});
    constexpr int passed = 8;
    Carry(Player(), passed);
    std::optional<Vector3> placed;
    listening.Add(RaceHub::OnPlayerCarResetPlaced, [&](Ref<Transform>, Vector3 place, Quaternion) { placed = place; });

    Place(Player(), CheckPoint(passed)->Position(), CheckPoint(passed)->Rotation() * Quaternion::Euler({0, 180, 0}), 50);
    ASSERT_TRUE(RunUntil([&] { return placed.has_value(); }, 4));
    EXPECT_LT(Distance(*placed, CheckPoint(passed)->Position() + Vector3::Up() * 0.73f), 0.01);
    RunSeconds(0.1);
    EXPECT_FALSE(PlayerVariables().isGoingWrongWay->Value);
    EXPECT_LT(Distance(Player()->Position(), *placed), 1);
    EXPECT_GT(Dot(Player()->Forward(), CheckPoint(passed)->Forward()), 0.95f);
}

TEST_F(ModesTest, InAFreeRideAResetLeadsToTheNearestLane) {
    Start("FreeRide", {.traffic = false});
    const Ref<Transform> farOn = CheckPoint(30);
    Place(Player(), farOn->ToWorld({1, 0, 0}), farOn->Rotation() * Quaternion::Euler({0, 90, 0}), 0);
    RaceHub::ResetPlayerCar(Player());
    RunSeconds(0.1);
    EXPECT_LT(Distance(Player()->Position(), farOn->Position()), 1);
    EXPECT_GT(Dot(Player()->Forward(), farOn->Forward()), 0.95f);
}

TEST_F(ModesTest, ASlotBeyondTheGridEndsTheLoadingWithALine) {
    Choose("HeadToHead");
    Variables().OpponentCars[0]->SpawnIndex = 99;
    bool failed = false;
    listening.Add(CommonHub::OnAdditiveScenesFailed, [&](auto) { failed = true; });
    LogCapture log;
    Leave();
    Scenes::LoadNow("Racing");
    EXPECT_TRUE(RunUntil([&] { return failed; }));
    EXPECT_TRUE(log.Has("cannot begin"));
}

TEST_F(ModesTest, TimeIsBoughtOnlyOnce) {
    ListenToOffers();
    const Ref<Race_SO_Base> race = Start("TimeTrial", {.traffic = false});
    RunOutOfTime();
    TakeOffer();
    EXPECT_NEAR(Registry().raceTimeManager->CurrentTime(), 20, 0.1);
    const Ref<TimeTrialObjective> time = race->GetObjectiveByType<TimeTrialObjective>();
    const std::string seconds = StringHelper::Score(time->TargetFinishSeconds() + 20);
    EXPECT_NE(time->GetLocalizedUIText(race).find(seconds), std::string::npos) << time->GetLocalizedUIText(race);

    RunOutOfTime();
    ASSERT_TRUE(offer);
    EXPECT_FALSE(offer->CanContinue);
    EXPECT_FALSE(RunUntilResults(12)) << "The results wait for the offer to close";
    offer->Close();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_FALSE(race->IsAllObjectivesSuccess());
}

TEST_F(ModesTest, TimeThatRunsOutBehindAnotherOfferIsUpAfterIt) {
    ListenToOffers();
    Start("Ambulance", {.traffic = false});
    RunUntil([this] { return Crash(), static_cast<bool>(offer); });
    Registry().raceTimeManager->AddTime(-1000);
    RunFrames(3);
    EXPECT_EQ(offer->Reason, RaceContinueReason::ConditionFailed);
    TakeOffer();
    RunFrames(3);
    EXPECT_TRUE(Registry().raceTimeManager->IsTimeEnded);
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

TEST_F(ModesTest, ABustOnTheHardShoulderCanBeUndoneAndWon) {
    ListenToOffers();
    const Ref<Race_SO_Base> race = Start("TimeTrial", {.traffic = false});
    Registry().raceTimeManager->AddTime(100);
    const Ref<EmergencyLanePoliceController> police = EmergencyLanePoliceController::Active();
    Carry(Player(), 12);
    const auto waitOnShoulder = [](const std::function<bool()>& done, double seconds) {
        const Vector3 shoulder = CheckPoint(12)->ToWorld({6.8f, 0, 0});
        return RunUntil([&] { return Place(Player(), shoulder, CheckPoint(12)->Rotation(), 0), done(); }, seconds);
    };
    ASSERT_TRUE(waitOnShoulder([this] { return static_cast<bool>(offer); }, 60));
    EXPECT_EQ(offer->Reason, RaceContinueReason::Busted);
    TakeOffer();
    const float left = police->CaptureNormalized();
    EXPECT_LT(left, 1);
    EXPECT_FALSE(waitOnShoulder([&] { return police->CaptureNormalized() > left; }, 1)) << "the grace";

    Win(GameMode::TimeTrial);
    ASSERT_TRUE(RunUntilResults());
    EXPECT_FALSE(Variables().EndedByPoliceBust);
    EXPECT_TRUE(race->IsAllObjectivesSuccess());
}

TEST_F(ModesTest, ATrackWithoutLanesSaysSoAndIsRacedAllTheSame) {
    using enum GameMode;
    for (const GameMode mode : {StandardStreetRace, EscapeFromPolice, SpeedTrap, Delivery, FreeRide}) {
        SCOPED_TRACE(EnumName(mode));
        const Ref<Race_SO_Base> race = Choose(EnumName(mode));
        const Ref<SceneObject> track = Assets::Load<SceneObject>(race->Track()->additiveScene);
        const Ref<SceneObject> lanes = track->transform->Find("Stretch/LaneRoot")->object;
        lanes->tag.clear();

        LogCapture log;
        EXPECT_NO_THROW(Load({.screens = true}));
        lanes->tag = LaneRootLanes::RootTag;
        RunIntro();
        ASSERT_FALSE(LaneRootLanes::FindRoot());
        const Vector3 start = Player()->Position();
        RunSeconds(3);
        EXPECT_GT(Distance(Player()->Position(), start), 20);
        EXPECT_EQ(log.Has("[RivalAI] Şerit bulunamadı"), !Variables().OpponentCars.empty());
        EXPECT_EQ(log.Has("LaneRoot bulunamadı ya da"), RaceConstants_SO::Instance()->IsEmergencyLanePoliceEnabled(mode));
        EXPECT_LT(log.messages.size(), 20u) << "nothing is said in every frame";
        if (mode == FreeRide) continue;
        Win(mode);
        EXPECT_TRUE(RunUntil([] { return Registry().IsPlayerRaceOver(); }));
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
