#include "engine/assets/content.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle_bridge/bridged_car.h"
#include "vehicle_bridge/proxy/ai_proxy.h"
#include "vehicle_bridge/proxy/ghost_proxy.h"

namespace {

struct ProxyTest : BridgedCarTest {
    void JoinRace(CarControlType gas) {
        control->carControlType = gas;
        proxy->Init(nullptr, New<BoolVariable>(), RaceType::STREET, control);
    }
    Ref<CarControlTypeVariable> control = New<CarControlTypeVariable>();
};

TEST_F(ProxyTest, ItPublishesTheSimulation) {
    Build();
    Wake();
    Hold("<Keyboard>/s", 2.5);
    EXPECT_LT(variables->speed->Value, -10);
    EXPECT_LT(variables->acceleration->Value, 0);
    EXPECT_FLOAT_EQ(variables->raceTopSpeedKmh, -variables->speed->Value);
    EXPECT_EQ(variables->gear->Value, 1);
    EXPECT_EQ(proxy->Dravik_GroundedWheelCount(), 4);
    EXPECT_TRUE(proxy->Dravik_IsInReverseGear());
    EXPECT_EQ(object->tag, "Player");
    EXPECT_EQ(object->transform->Find("Trigger")->object->layer, LayerNamed("PlayerCarTriggerCollider"));
}

TEST_F(ProxyTest, OnlyItsOwnFinishEndsItsRace) {
    Drive("Tessen", 100);
    const Ref<FloatVariable> time = New<FloatVariable>();
    time->Value = 42;
    RaceHub::RaceIsOverForCar(SceneObject::Make("Other")->transform, time);
    EXPECT_FALSE(variables->isRaceOverForThisCar->Value);
    RaceHub::RaceIsOverForCar(object->transform, time);
    EXPECT_EQ(variables->raceFinishTime->Value, 42);
    const float top = variables->raceTopSpeedKmh;
    RunSeconds(1);
    EXPECT_EQ(variables->raceTopSpeedKmh, top);
}

TEST_F(ProxyTest, TheRaceHearsWhenNitroBeginsAndEnds) {
    Drive("Tessen", 100);
    std::vector<bool> heard;
    RaceHub::OnPlayerCarUseNitro += {object, [&](bool on) { heard.push_back(on); }};
    Hold("<Gamepad>/buttonSouth", 0.4);
    RunSeconds(0.2);
    EXPECT_THAT(heard, testing::ElementsAre(true, false));
}

TEST_F(ProxyTest, AutomaticGasDrivesUnlessThePlayerBrakesAndFollowsTheSetting) {
    Build();
    Wake();
    JoinRace(CarControlType::AUTO_GAS);
    RunSeconds(2);
    EXPECT_GT(car->speed, 25);
    Hold("<Keyboard>/s", 4);
    EXPECT_LT(car->speed, -5);
    RunSeconds(3);
    EXPECT_GT(car->speed, 10) << "it stops rolling backwards, and sets off again";
    control->carControlType = CarControlType::MANUEL;
    CarHub::CarControlSettingsChanged(nullptr);
    RunSeconds(0.1);
    EXPECT_EQ(car->throttleInput_P, 0);
}

TEST_F(ProxyTest, AfterACrashItFindsTheRightGearAtOnce) {
    Drive("Tessen", 240);
    JoinRace(CarControlType::MANUEL);
    RunSeconds(1);
    ASSERT_GE(car->currentGear, 4);
    body->SetVelocity({0, 0, 5});
    RunSeconds(0.5);
    EXPECT_EQ(car->currentGear, 0);
}

TEST_F(ProxyTest, LatePoliceSayNothingUntilTheyAreSentIn) {
    const Ref<AIDravikProxyController> police = Build<AIDravikProxyController>();
    int rivals = 0, late = 0;
    CarHub::OnAICarSpawned += {object, [&](Ref<IDravikProxy>) { ++rivals; }};
    CarHub::OnLatePoliceCarSpawned += {object, [&](Ref<IDravikProxy>) { ++late; }};
    police->MarkLatePolice();
    car->canControl = false;
    Wake();
    police->ActivateLatePolice();
    EXPECT_EQ(std::pair(rivals, late), std::pair(0, 1));
    EXPECT_TRUE(car->canControl && car->externalControl);
    EXPECT_EQ(object->tag, "AICar");
}

TEST_F(ProxyTest, AGhostFloatsUntilItsPhysicsComeBack) {
    Build<GhostDravikProxyController>("Tessen", {0, 2, 0});
    object->SetActive(true);
    RunSeconds(1);
    EXPECT_NEAR(Position().y, 2, 0.01f);
    proxy->EnablePhysicsAgainWithResetLayer();
    RunSeconds(3);
    EXPECT_EQ(proxy->Dravik_GroundedWheelCount(), 4);
    EXPECT_EQ(object->transform->Find("ColliderMesh/MainBody")->object->layer, LayerNamed("ResetLayer"));
}

TEST_F(ProxyTest, ARuntimeCopyOfTheVariablesSharesNothing) {
    variables = New<ActiveCarDravikVariablesHolder_SO>();
    variables->speed->Value = 80;
    variables->isDrafting = nullptr;
    List<Ref<Object>> created;
    const Ref<ActiveCarDravikVariablesHolder_SO> copy = variables->CreateRuntimeCopy(created);
    EXPECT_EQ(std::exchange(copy->speed->Value, 5), 80);
    EXPECT_EQ(variables->speed->Value, 80);
    EXPECT_EQ(created.Count(), 36);
}

}  // namespace
