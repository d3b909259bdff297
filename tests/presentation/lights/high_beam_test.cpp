/*
 * Checks the high-beam flash from its timing up to drawn pixels. Holding the flash gives the car
 * cards and a road patch as children and publishes shader globals; a tick looks again for cars
 * ahead, and stopping clears the flash global. The scene tests use metre cubes as cars, so the
 * expected distances follow from where the cubes are put.
 */
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "light_bench.h"
#include "presentation/lights/high_beam/car_high_beam_flash.h"

TEST(HighBeamPulses, AreTwoWithAGapBetween) {
    const HighBeamFlashSettings flash;
    EXPECT_FLOAT_EQ(flash.Duration(), 0.42f);
    for (const auto& [time, lit] :
         {std::pair{-0.01f, false}, {0, true}, {0.16f, false}, {0.28f, true}, {0.43f, false}, {0.55f, false}})
        EXPECT_EQ(flash.IsLit(time), lit) << time;
}

TEST_F(LightBench, TheThreeNearestCarsAheadAreLitAndTheBeamStopsAtTheFirst) {
    const auto lights = Woken(MakeCar());
    Woken(MakeCar({6, 0, 1}));
    Woken(MakeCar({0, 0, -6}));
    lights->HoldHighBeamFlash();
    EXPECT_EQ(lights->HighBeamFlash()->LitCarCount, 0);
    EXPECT_EQ(Global("_QuenbrelHighBeamClip"), Vector4());

    // The distances are out of order, so the three lit cars, at 8, 12 and 16, have to be found by
    // nearness. The tick is what takes in cars that came after the flash began.
    for (const float ahead : {30.f, 8.f, 12.f, 16.f, 20.f}) Woken(MakeCar({0, 0, ahead}));
    lights->TickHighBeamFlash();
    EXPECT_EQ(lights->HighBeamFlash()->LitCarCount, 3);
    EXPECT_NEAR(lights->transform->Find("__High Beam Flash (cards)")->Get<Renderer>()->LocalBounds().High().z, 16.3f, 0.01f);
    EXPECT_NEAR(Global("_QuenbrelHighBeamClip").x, 7.5f - 0.6f - 0.3f, 0.001f);
    lights->StopHighBeamFlash();
    EXPECT_EQ(Global("_QuenbrelHighBeamFlash"), Vector4());
}

TEST_F(LightBench, TheRoadPatchIsDarkWhereTheRoadEnds) {
    LayRoad(-0.5f);
    const auto lights = Woken(MakeCar());
    lights->HoldHighBeamFlash();
    const Mesh& patch = *lights->transform->Find("__High Beam Flash (road)")->Get<Renderer>()->DrawnMesh();
    EXPECT_NEAR(patch.Positions().front().y, -0.47f, 0.001f);
    EXPECT_EQ(patch.Colors().front(), Color::White());
    EXPECT_EQ(patch.Colors().back(), Color::Black());
    // Read as a plane, an upward normal of 1 and an offset of 0.5 give zero at the road's height:
    // -0.5 + 0.5.
    EXPECT_NEAR(Global("_QuenbrelHighBeamGround").y, 1, 0.001f);
    EXPECT_NEAR(Global("_QuenbrelHighBeamGround").w, 0.5f, 0.001f);
    lights->StopHighBeamFlash();
}

TEST_F(LightBench, AFlashLightsTheCarAheadButNotWhatIsBeforeOrBesideIt) {
    profile->highBeamFlash.beamMaterial = profile->highBeamFlash.groundMaterial = nullptr;
    const auto lights = Woken(MakeCar());
    Woken(MakeCar({0, 0, 8}))->SetLightsOff(true);
    Clone(Assets::Load<SceneObject>("Box"), {-0.6f, 0, 6}, {});
    const Ref<Camera> camera = SceneObject::Make("Eye")->Add<Camera>();
    camera->transform->SetPosition({0, 0, 3});
    camera->orthographic = true;
    camera->orthographicSize = 1;
    camera->postEffects = false;
    const auto picture = New<RenderTarget>(100, 100);
    const auto look = [&] { return camera->Render(*picture), picture->Read(); };

    Image dark = look();
    lights->HoldHighBeamFlash();
    Image lit = look();
    // The picture is 2 m wide over 100 columns. Column 60 is near x = 0.2, on the car ahead; 35 is
    // near -0.3, where the box stands in front of it; 78 is near 0.57, just past the car's edge at
    // 0.5.
    const auto gain = [&](int x) { return lit.At(x, 50)[1] - dark.At(x, 50)[1]; };
    EXPECT_GT(gain(60), 30);
    EXPECT_EQ(gain(35), 0);
    EXPECT_EQ(gain(78), 0);
    lights->StopHighBeamFlash();
}
