/*
 * Checks police lights from the pattern tables to the patch of light on the road. A pattern
 * decides when a side is lit, the relief fits a surface to sampled road heights, and the
 * controller makes the patch when the siren goes on and removes it when the siren or the car goes
 * off. The patch is there at once, but its removal is looked for after a frame.
 */
#include "light_bench.h"
#include "presentation/lights/siren/car_siren_ground_light.h"
#include "presentation/lights/siren/siren_patterns.h"

TEST(SirenPatterns, FlashAtTheirStepsAndWrapRound) {
    const auto library = New<CarLightPatternLibrary_SO>();
    const auto& police = library->patterns[library->IndexOf("Police Alt Quad")];
    for (const auto& [step, lit] : {std::pair{0, true}, {8, false}, {13, true}, {64, false}})
        EXPECT_EQ(library->IsLitAtStep(police, SirenGroup::Left, step), lit) << step;
    EXPECT_TRUE(library->IsLit(1, SirenGroup::Right, 1.5f));
    EXPECT_FALSE(library->IsLit(2, SirenGroup::Left, 0));
    // The flash starts at 950 of 1000 and lasts 100, so it runs over the end until 50 of the next
    // round, and an early step is still lit.
    EXPECT_TRUE(library->IsLitAtStep({"Late", 1000, {{950, 1, 100, 0}}}, SirenGroup::Left, 3));
    EXPECT_FALSE(library->IsLitAtStep({"None", 0, {{0, 1, 100, 0}}}, SirenGroup::Left, 0));
}

TEST(RoadRelief, TakesAKerbAndAHoleFromThePlaneOfTheRest) {
    RoadRelief relief{.radius = 1};
    std::array<std::optional<float>, RoadRelief::Samples> found;
    // The ground rises 0.1 per metre along z. One sample then gets 0.2 too much and one goes
    // missing, yet the heights below must still be those of the slope.
    for (int sample = 0; sample < RoadRelief::Samples; ++sample) found[sample] = 0.1f * relief.Offset(sample).z;
    *found[2] += 0.2f;
    found[9].reset();
    relief.Resolve(found, 0);
    EXPECT_NEAR(relief.HeightAt({0, 0, 1}), 0.1f, 0.002f);
    EXPECT_NEAR(relief.HeightAt({0, 0, -0.5f}), -0.05f, 0.002f);
    EXPECT_NEAR(relief.HeightAt({0, 0, 1.2f}), 0.12f, 0.003f);
    // A height of 0.15 belongs to z = 1.5, so the slope goes on for 0.5 past the radius of 1 and
    // no further.
    EXPECT_NEAR(relief.HeightAt({0, 0, 2}), 0.15f, 0.003f) << "it is continued for two steps only";
}

TEST_F(LightBench, ASirenLiesOnTheRoadAndLeavesNothingBehind) {
    LayRoad(-0.3f);
    const auto lights = Woken(MakeCar());
    lights->SetSiren(true, -0.25f);
    // The phase wraps into the range from 0 to 1: -0.25 becomes 0.75.
    EXPECT_EQ(Lamp(lights, Siren)->GetVector("_SirenParams"), (Vector4{1, 1, 0.75f, 0}));
    const Ref<MeshRenderer> patch = lights->RoadLight()->Renderer();
    for (const Vector3 vertex : patch->DrawnMesh()->Positions()) ASSERT_NEAR(vertex.y, -0.26f, 0.002f);

    lights->SetCaptureZone(7, true);
    EXPECT_EQ(patch->DrawnMesh()->VertexCount(), 616);
    EXPECT_EQ(patch->SharedMaterials().Count(), 2);
    lights->SetSiren(false);
    RunFrames();
    EXPECT_FALSE(patch);
    EXPECT_EQ(Lamp(lights, Siren)->name, "M_Trim");
}

TEST_F(LightBench, TheRoadLightGoesAndComesWithItsCar) {
    const auto lights = Woken(MakeCar());
    lights->SetSiren(true);
    lights->object->SetActive(false);
    RunFrames();
    EXPECT_FALSE(Scenes::FindObject(CarSirenGroundLight::ObjectName));
    // SetSiren is not called again: the controller remembers its siren and makes a new light on
    // waking.
    EXPECT_TRUE(Woken(lights)->RoadLight());
}

TEST_F(LightBench, ASirenWithoutItsPatternStaysOff) {
    profile->emergencyLights.pattern = "Fire";
    const auto lights = Woken(MakeCar());
    LogCapture log;
    lights->SetSiren(true);
    EXPECT_FALSE(lights->sirenOn);
    EXPECT_TRUE(log.Has("a pattern named 'Fire' in it; the siren stays off."));
}
