// From a data sheet to the simulation's numbers, and from measured figures to scores.
#include "cars/performance/car_gearing.h"
#include "cars/performance/car_stat_table.h"
#include "cars/performance/physics_resolver.h"
#include "cars/performance/physics_settings.h"
#include "cars/performance/profile_validator.h"
#include "engine/assets/content.h"
#include "support/engine_test.h"

namespace {

using testing::HasSubstr;
using Sheet = CarPerformanceProfile_SO;

// Compares number by number with a tolerance of 0.06. The lists must also be equally long, so an
// extra or missing point of a curve fails too.
auto Near(const std::vector<float>& values) { return testing::Pointwise(testing::FloatNear(0.06f), values); }
// Looks for the text anywhere in the message of a thrown std::logic_error, so tests need only
// quote the part that matters.
auto Refusal(const char* text) { return testing::ThrowsMessage<std::logic_error>(HasSubstr(text)); }

// Each call makes a new sheet, which a test may spoil without touching others. It must stay free
// of validator issues itself, because the tests below count on exactly one issue per change.
Ref<Sheet> Coupe() {
    return MakeContent(
               Json::Parse(R"({"kind": "CarPerformanceProfile_SO", "realCarName": "Coupe", "powerPS": 300, "powerRpm": 6500,
        "torqueNm": 400, "torqueRpmStart": 2000, "torqueRpmEnd": 5000, "redlineRpm": 7000, "gearRatios": [3.5, 2.2, 1.6, 1.25, 1, 0.8],
        "finalDrive": 3.7, "drivetrain": "RWD", "massKg": 1500, "dragCoefficient": 0.3, "frontalAreaM2": 2.2,
        "frontTyre": "225/45 R18", "rearTyre": "255/40 R18", "frontWeightShare": 0.52, "topSpeedStockKmh": 250,
        "topSpeedMaxKmh": 280, "speedLimit": "Limited", "stockGripMultiplier": 1, "stockBrakeDecelG": 1.1})"),
               "Coupe")
        .As<Sheet>();
}

CarPhysicsSpec Resolved(CarUpgradeLevels levels, const Ref<Sheet>& sheet = Coupe()) {
    return CarPhysicsResolver::Resolve(sheet, CarPhysicsMode::Current, New<CarPhysicsSettings_SO>(), levels);
}

TEST(TyreSize, OnlyMetricOnesAreRead) {
    // The radius is the side wall plus half the rim: 225 mm x 0.45 = 101.25 mm, and 9 inches =
    // 228.6 mm, together 0.32985 m. Letter case, spaces and a leading "P" make no difference.
    for (const char* size : {"225/45 R18", "p225 / 45 zr18"}) EXPECT_FLOAT_EQ(*CarTyreSize::TryGetRadiusMeters(size), 0.32985f);
    EXPECT_TRUE(CarTyreSize::TryGetRadiusMeters("LT265/70R17"));
    for (const char* size : {"225/45/18", "225/45 R18.5", "9.5R17.5", ""})
        EXPECT_FALSE(CarTyreSize::TryGetRadiusMeters(size)) << size;
}

TEST(ProfileValidator, EachFaultIsNamed) {
    const std::pair<void (*)(Sheet&), const char*> cases[] = {
        {[](Sheet& car) { car.massKg = 0; }, "[Error] Kütle sıfır ya da negatif: 0."},
        {[](Sheet& car) { car.frontWeightShare = 1; }, "[Error] Ön aks payı yok ya da (0, 1) dışında: 1."},
        {[](Sheet& car) { car.frontWeightShare = 0.25f; }, "[Warning] Ön aks payı olağan aralığın (0.3–0.7) dışında: 0.25."},
        {[](Sheet& car) {
             // Equal neighbours count as a fault too: each ratio has to be smaller than the one
             // before.
             car.gearRatios = {3.5f, 0.8f, 0.8f};
         },
         "[Error] Vites oranları azalmıyor: 2. 0.8, 3. 0.8."},
        {[](Sheet& car) { car.powerRpm = 7100; }, "[Error] Güç devri (7100) redline'ın (7000) üstünde."},
        {[](Sheet& car) { car.rearTyre = "wide"; }, "[Error] Arka lastik ölçüsü okunamadı: 'wide'."},
        {[](Sheet& car) { car.torqueNm = 300; }, "[Warning] Güç devrindeki tork (324 Nm) tepe torkun (300 Nm) üstünde."},
        {[](Sheet& car) { car.topSpeedMaxKmh = 290; },
         "[Warning] Tepe vitesin redline hızı (295 km/h) L6 son hıza (290) çok yakın"}};
    // Without this, an issue of the untouched sheet would show up in each case and hide which
    // change caused it.
    EXPECT_TRUE(CarPerformanceProfileValidator::Validate(Coupe()).empty());
    for (const auto& [spoil, message] : cases) {
        const Ref<Sheet> car = Coupe();
        spoil(*car);
        const auto issues = CarPerformanceProfileValidator::Validate(car);
        // One change may raise only one issue, so a fault must not set off other checks as well.
        // The expected text is just the beginning, since a message may go on after it.
        ASSERT_EQ(issues.Count(), 1) << message;
        EXPECT_THAT(issues[0].ToText(), testing::StartsWith(message));
    }
}

TEST(PhysicsResolver, AStockCarIsItsDataSheet) {
    const CarPhysicsSpec spec = Resolved({});
    EXPECT_THAT(spec.TorqueCurveRpm, Near({910, 2000, 5000, 6500, 7000}));
    // The data sheet's torque reaches the curve at 92.5 percent: 400 Nm becomes 370. The 300 PS at
    // 6500 rpm are about 324.2 Nm, which become 299.85. At the redline 90 percent of that power is
    // left: 299.85 x 6500 / 7000 x 0.9 = 250.59.
    EXPECT_THAT(spec.TorqueCurveNm, Near({185, 370, 370, 299.85f, 250.59f}));
    // The torque is flat from 2000 to 5000 rpm, and the lower end of that stretch counts as the
    // peak.
    EXPECT_EQ(spec.PeakTorqueRpm(), 2000);
    // The maximum speed is top gear at the redline: 7000 rpm / (0.8 x 3.7) on a rear wheel of
    // 0.3306 m radius gives 294.74 km/h. The limit of 250 lies below it and comes from the sheet.
    EXPECT_THAT((std::vector{spec.FinalDrive, spec.SpeedLimitKmh, spec.MaximumSpeedKmh, spec.AirResistance, spec.WheelResistance,
                             spec.AntiRollForce, spec.ShiftUpRpm}),
                Near({3.7f, 250, 294.74f, 16.17f, 8.829f, 6387.1f, 6900}));
}

TEST(PhysicsResolver, UpgradesRaiseTheirOwnPartOfTheCurve) {
    const CarPhysicsSpec full = Resolved(CarUpgradeLevels::Max());
    EXPECT_THAT(full.TorqueCurveRpm, Near({910, 2000, 5000, 5343.7f, 5937.4f, 6500, 7000}));
    // With everything at its maximum the whole curve is raised by about 40.5 percent, for example
    // from 370 to 519.82 and from 299.85 to 421.27.
    EXPECT_THAT(full.TorqueCurveNm, Near({259.91f, 519.82f, 519.82f, 464.41f, 458.23f, 421.27f, 352.06f}));
    EXPECT_THAT(
        (std::vector{full.FinalDrive, full.ShiftingTime, full.FrontGripMultiplier, full.RearGripMultiplier, full.BrakeDecelG}),
        testing::Pointwise(testing::FloatNear(0.0001f), {3.59396f, 0.056f, 1.25f, 1.3f, 1.54f}));
    // Top speed alone lifts only the upper revs; the flat part stays at 370. Half the levels give
    // half the gain: 299.85 rises by about 20.2 percent to 360.56, and the limit goes halfway from
    // 250 to 280. The final drive is left as it was.
    const CarPhysicsSpec half = Resolved({.TopSpeed = 2.5f});
    EXPECT_THAT(half.TorqueCurveNm, Near({185, 370, 370, 353.93f, 392.2f, 360.56f, 301.32f}));
    EXPECT_EQ(half.SpeedLimitKmh, 265);
    EXPECT_EQ(half.FinalDrive, 3.7f);
}

TEST(PhysicsResolver, WhatIsWrongIsRefused) {
    EXPECT_THAT([] { Resolved({}, nullptr); }, Refusal("[CarPhysicsResolver] null profili hatalı: Profil null."));
    EXPECT_THAT([] { Resolved({.Handling = 5.5f}); }, Refusal("Upgrade seviyesi [0, 5] aralığında olmalı."));
    // The old mode refuses even half a level instead of ignoring it. Without upgrades it gives the
    // sheet's full 400 Nm, not the 370 of the current mode.
    EXPECT_THAT([] { CarPhysicsResolver::Resolve(Coupe(), CarPhysicsMode::Legacy0928, {}, {.Brakes = 0.5f}); },
                Refusal("Eski modda upgrade yok: TS0 AC0 HA0 BR0.5."));
    EXPECT_EQ(CarPhysicsResolver::Resolve(Coupe(), CarPhysicsMode::Legacy0928, {}).PeakTorqueNm(), 400);
}

struct StatTableTest : testing::Test {
    // Each level makes each figure better by a fiftieth of the stock one.
    Ref<Sheet> Add(float kmh, float to100, float to200, float g, float metres) {
        // Fills one value per level from the stock one. With 250 and a step of 0.02 that is 250,
        // 255, 260 and so on; a negative step makes times and distances shrink, and a step of 0
        // keeps them level.
        const auto by = [](float stock, float step) {
            CarStatTable_SO::ByLevel values;
            for (size_t level = 0; level < values.size(); ++level) values[level] = stock * (1 + step * static_cast<float>(level));
            return values;
        };
        table->entries.push_back({Coupe(), by(kmh, 0.02f), by(to100, -0.02f), by(to200, -0.02f), by(to100, 0), by(to200, 0),
                                  to100, by(g, 0.02f), by(metres, -0.02f)});
        return table->entries.back().profile;
    }
    const Ref<CarStatTable_SO> table = New<CarStatTable_SO>();
    // `table` has to be declared before these, as both are added to it. The reference also becomes
    // the car against which the scores are taken.
    const Ref<Sheet> reference = table->referenceProfile = Add(250, 6, 12, 1, 36), fast = Add(275, 5, 10, 1.1f, 32);
};

TEST_F(StatTableTest, CarsAreScoredAgainstTheReference) {
    EXPECT_FLOAT_EQ(table->GetVehiclePoint(reference, {}), 1000);
    // Against the reference the ratios are 1.1 for speed, 1.2 for acceleration, 1.1 for grip and
    // 1.125 for braking. Their plain mean would give 1131.25, so the four do not weigh the same.
    EXPECT_FLOAT_EQ(table->GetVehiclePoint(fast, {}), 1138.75f);
    // Half levels lie between the measured ones: 1.08 at level 4 and 1.10 at level 5 make 1.09.
    EXPECT_FLOAT_EQ(table->GetStatScore(reference, {.TopSpeed = 4.5f}, CarStatType::TopSpeed), 1090);
    // A time of 0 means the speed was not reached. It must not count as an extremely quick one, so
    // only the time to 100 is scored: 6 / 12 gives 500.
    EXPECT_FLOAT_EQ(table->GetStatScore(Add(190, 12, 0, 1, 36), {}, CarStatType::Acceleration), 500) << "it never reaches 200";
    // This sheet has the same name and data as the ones in the table but is a different object,
    // and entries are found by the object.
    EXPECT_THAT([&] { table->GetVehiclePoint(Coupe(), {}); }, Refusal("Coupe için ölçülmüş stat yok."));
}

TEST_F(StatTableTest, PointsLeadBackToLevels) {
    // Stage 1 is the stock state, so the class point there is the mean of the two stock cars.
    EXPECT_FLOAT_EQ(table->GetClassVehiclePoint(CarClass::D, 1), (1000 + 1138.75f) / 2);
    // Going to points and back must return the same stage. That holds outside the measured stages
    // too, for -1 and 8, so the curve goes on beyond its ends instead of stopping.
    for (float stage : {-1.f, 1.f, 3.37f, 6.f, 8.f})
        EXPECT_NEAR(table->GetClassAverageStageLevel(CarClass::D, table->GetClassVehiclePoint(CarClass::D, stage)), stage,
                    0.001f);
    EXPECT_NEAR(table->SolveUniformLevel(fast, table->GetVehiclePoint(fast, CarUpgradeLevels::Uniform(2.25f))), 2.25f, 0.001f);
    // Unlike the stages, a solved level stops at 5, however many points are asked for.
    EXPECT_EQ(table->SolveUniformLevel(fast, 9000), 5);
    // Neither car is of this class, and a class without measured cars is refused instead of giving
    // an empty curve.
    EXPECT_THAT([&] { table->GetClassCurve(CarClass::S); }, Refusal("S sınıfında ölçülmüş profil yok."));
}

}  // namespace
