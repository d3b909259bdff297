#include "cars/performance/physics_resolver.h"
#include "cars/performance/physics_settings.h"
#include "cars/upgrades/upgrade_lines.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/limiter.h"
#include "vehicle_bridge/bridged_car.h"
#include "vehicle_bridge/physics/behavior_baseline.h"
#include "vehicle_bridge/physics/center_of_mass.h"
#include "vehicle_bridge/physics/drivetrain.h"
#include "vehicle_bridge/physics/physics_applier.h"
#include "vehicle_bridge/physics/physics_dump.h"
#include "vehicle_bridge/physics/physics_runtime_config.h"
#include "vehicle_bridge/proxy/ai_proxy.h"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::ThrowsMessage;

struct ApplierTest : BridgedCarTest {
    void SetUp() override {
        BridgedCarTest::SetUp();
        Renew();
    }
    void Renew() {
        Build();
        spec = CarPhysicsResolver::Resolve(definition->carModelSO->performanceProfile, CarPhysicsMode::Current,
                                           CarPhysicsRuntimeConfig_SO::Load()->settings);
    }
    void Apply() { CarPhysicsApplier::ApplyBeforeActivation(*object, spec, nullptr); }
    template <class T>
    T& Part() {
        return *object->GetInChildren<T>(true);
    }
    CarPhysicsDump::Values Dump() { return CarPhysicsDump::Parse(CarPhysicsDump::ToText(CarPhysicsDump::Capture(*object))); }

    CarPhysicsSpec spec;
};

TEST_F(ApplierTest, TheTorqueCurveIsStraightLinesInSharesOfThePeak) {
    spec.TorqueCurveRpm = {1000, 4000, 6500};
    spec.TorqueCurveNm = {200, 400, 300};
    Apply();
    EXPECT_FLOAT_EQ(Part<Torvex_Engine>().maximumTorqueAsNM, 400);
    EXPECT_FLOAT_EQ(Part<Torvex_Engine>().NMCurve.At(1600), 0.6f);
    EXPECT_FLOAT_EQ(Part<Torvex_Engine>().NMCurve.At(6000), 0.8f);
}

TEST_F(ApplierTest, TheBrakesGiveTheDecelerationAndTheHandbrakeStays) {
    spec.MassKg = 1500;
    spec.BrakeDecelG = 1.1f;
    spec.FrontWheelRadius = spec.RearWheelRadius = 0.33f;
    Torvex_Axle& rear = *Part<TorvexDrivetrain>().RearAxle();
    const float handbrake = (rear.maxBrakeTorque = 5000) * rear.handbrakeMultiplier;
    Apply();
    EXPECT_NEAR(rear.maxBrakeTorque, 3237.3f, 0.1f);
    EXPECT_FLOAT_EQ(rear.maxBrakeTorque * rear.handbrakeMultiplier, handbrake);
}

TEST_F(ApplierTest, AxlesThatDoNotBrakeKeepTheTemplatesTorque) {
    Torvex_Axle& front = *Part<TorvexDrivetrain>().FrontAxle();
    front.brakeMultiplier = spec.RearBrakeMultiplier = 0;
    const float before = front.maxBrakeTorque;
    Apply();
    EXPECT_EQ(front.maxBrakeTorque, before);
}

TEST_F(ApplierTest, WhatCannotBeAppliedIsRefused) {
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { object->SetActive(true); }, "aktif"},
        {[&] { DestroyNow(&Part<Torvex_Clutch>()); }, "altında Torvex_Clutch yok."},
        {[&] { spec.TorqueCurveRpm = spec.TorqueCurveNm = {100}; }, "en az iki nokta"},
        {[&] { spec.SpeedLimitKmh = 250, object->Add<Torvex_Limiter>(); }, "zaten Torvex_Limiter"},
        {[&] { spec.RearWheelRadius = 0; }, "Rear Axle için geçersiz teker"},
        {[&] { spec.CenterOfMassFrontShare = 1; }, "geçersiz COM"},
    };
    for (const auto& [spoil, message] : cases) {
        Renew();
        spoil();
        EXPECT_THAT([&] { Apply(); }, ThrowsMessage<std::logic_error>(HasSubstr(message)));
    }
}

TEST_F(ApplierTest, TheDrivetrainChoosesTheAxlesWhenTheCarWakes) {
    for (auto [type, front, rear] :
         {std::tuple(CarDrivetrain::FWD, true, false), {CarDrivetrain::RWD, false, true}, {CarDrivetrain::AWD, true, true}}) {
        Renew();
        spec.Drivetrain = type;
        Apply();
        object->SetActive(true);
        TorvexDrivetrain& drivetrain = Part<TorvexDrivetrain>();
        EXPECT_EQ(drivetrain.FrontAxle()->isPower, front);
        EXPECT_EQ(drivetrain.rearDifferential->IsObjectActive(), rear);
        EXPECT_EQ(car->ActiveDifferentials(), front + rear);
        EXPECT_THROW(drivetrain.SetDrivetrainBeforeAwake(DrivetrainType::AWD), std::logic_error);
        DestroyNow(object);
    }
}

TEST_F(ApplierTest, AGearboxThatReachesOneDifferentialIsReported) {
    LogCapture log;
    Part<Torvex_Gearbox>().outputEvent.stored.pop_back();
    object->SetActive(true);
    EXPECT_TRUE(log.Has("iki differential'a birden bagli degil"));
}

TEST_F(ApplierTest, TheCentreOfMassMovesAndTheInertiaStays) {
    std::vector<Vector3> inertias;
    for (float share : {0.5f, 0.7f}) {
        Renew();
        spec.CenterOfMassFrontShare = share;
        Apply();
        object->SetActive(true);
        RunSeconds(0.1);
        const CarCenterOfMass::Geometry geometry = CarCenterOfMass::Measure(*object);
        EXPECT_NEAR(geometry.FrontShare(), share, 0.001f);
        EXPECT_NEAR(geometry.HeightAboveGround(), spec.CenterOfMassHeightM, 0.001f);
        EXPECT_NEAR(body->CenterOfMass().z, geometry.CenterOfMass.z, 0.001f);
        inertias.push_back(body->InertiaTensor());
        DestroyNow(object);
    }
    EXPECT_NEAR(inertias[0].y, inertias[1].y, 1);
}

TEST_F(ApplierTest, TheBaselineIsAppliedOnceAndTheDumpTellsWhatChanged) {
    const CarPhysicsDump::Values before = Dump();
    Wake();
    EXPECT_FALSE(object->Get<CarBehaviorBaselineApplier>());
    EXPECT_THAT(CarPhysicsDump::Diff(before, Dump()), Contains("preset.ineffectiveBehavior: 0 → 1"));
    EXPECT_EQ(Dump()["body.angularDamping"], "0.5");
    EXPECT_EQ(before.at("limiter.limitSpeedAtGear"), "yok");
    EXPECT_TRUE(CarPhysicsDump::Diff(before, before).empty());
    EXPECT_THAT(CarPhysicsDump::Diff({}, CarPhysicsDump::Parse("=x\na=1\r\na=2=3\r\n")), testing::ElementsAre("a: — → 2=3"));
}

TEST_F(ApplierTest, AnAICarGetsItsPhysicsOnlyInARaceOrAsLatePolice) {
    const auto wasRival = std::exchange(CarPhysicsGameHook::IsRivalRace, nullptr),
               wasPolice = std::exchange(CarPhysicsGameHook::IsPoliceRace, nullptr);
    const auto getsPhysics = [&](bool late) {
        Build<AIDravikProxyController>("Wick")->IsLatePolice = late;
        CarPhysicsGameHook::ApplyBeforeActivation(object, definition, CarPlayerType::AI);
        EXPECT_TRUE(car->neverAutoRegister);
        return body->Mass() == definition->carModelSO->performanceProfile->massKg;
    };
    EXPECT_FALSE(getsPhysics(false));
    EXPECT_TRUE(getsPhysics(true));
    CarPhysicsGameHook::IsRivalRace = [] { return true; };
    EXPECT_TRUE(getsPhysics(false));
    CarPhysicsGameHook::IsRivalRace = wasRival;
    CarPhysicsGameHook::IsPoliceRace = wasPolice;
}

TEST_F(ApplierTest, UpgradesCountForPlayerAndRivalsAndNotForThePolice) {
    const auto torque = [&](CarPlayerType role, bool isChase, float level) {
        const auto wasRival = std::exchange(CarPhysicsGameHook::IsRivalRace, [=] { return !isChase; });
        const auto wasPolice = std::exchange(CarPhysicsGameHook::IsPoliceRace, [=] { return isChase; });
        Build();
        const Ref<CarDatabase_SO> tuned = definition->CloneForRace();
        for (const auto& [type, line] : tuned->carUpgradeVariablesHolder->upgradeVariables) line->level = level;
        CarPhysicsGameHook::ApplyBeforeActivation(object, tuned, role);
        CarPhysicsGameHook::IsRivalRace = wasRival;
        CarPhysicsGameHook::IsPoliceRace = wasPolice;
        return Part<Torvex_Engine>().maximumTorqueAsNM;
    };
    const float stock = torque(CarPlayerType::PLAYER, false, 0);
    EXPECT_GT(torque(CarPlayerType::PLAYER, true, 5), stock);
    EXPECT_GT(torque(CarPlayerType::AI, false, 5), stock);
    EXPECT_EQ(torque(CarPlayerType::AI, true, 5), stock);
}

TEST_F(ApplierTest, ALimitedCarHasItsLimitInEveryGear) {
    spec.SpeedLimitKmh = 250;
    Apply();
    EXPECT_EQ(Part<Torvex_Limiter>().limitSpeedAtGear, List<float>(spec.GearRatios.size(), 250));
}

}  // namespace
