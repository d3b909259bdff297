/*
 * Runs races to see that car lights, roofs, sun and skid marks work together. Most tests start an
 * event, act on the cars by key presses, switches or direct placement, let time run and then read
 * controller state, light intensities, draw counts or pixels. Some of what they change, such as
 * the quality level and the permission to flash, is static and outlasts a race, so it has to be
 * put back.
 */
#include "career/catalogue/race.h"
#include "engine/input/device.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/roof.h"
#include "engine/render/texture.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/lamp_wash.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "roads/course/stretch.h"
#include "support/race_test.h"
#include "vehicle/effects/skidmarks.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

class RaceLightsTest : public RaceTest {
protected:
    static CarLightController& Lights() { return *Player()->Get<CarLightController>(); }
    static DravikProxyControllerBase& Switches() { return *Player()->GetInChildren<DravikProxyControllerBase>(); }
};

TEST_F(RaceLightsTest, ThePlayerBrakesSignalsAndFlashes) {
    Start("SpeedTrap", {.traffic = false});
    RunSeconds(0.5);
    EXPECT_FALSE(Lights().IsBraking());
    InputDevices::Move("<Keyboard>/s", 1);
    RunSeconds(0.5);
    EXPECT_TRUE(Lights().IsBraking());
    InputDevices::Move("<Keyboard>/s", 0);

    using enum TurnSignalButton;
    // The rows share one state and depend on their order: hazard replaces the left signal, and
    // pressing hazard again switches it off.
    for (const auto& [button, signal] :
         {std::pair{Left, TurnSignal::Left}, {Hazard, TurnSignal::Hazard}, {Hazard, TurnSignal::Off}}) {
        Switches().TurnSignalPressed(button);
        EXPECT_EQ(Lights().Signal(), signal);
    }

    Switches().HighBeamPressed();
    RunSeconds(0.3);
    Switches().HighBeamPressed();
    EXPECT_TRUE(Lights().IsHighBeamFlashing());
    // This ends 0.45 s after the first press. A flash begun by the second press would be 0.15 s
    // old and still running.
    RunSeconds(0.15);
    EXPECT_FALSE(Lights().IsHighBeamFlashing()) << "the second press began nothing";

    Switches().HighBeamPressed();
    // Looking back ends a flash that is running and bars new ones through a static flag. Leaving
    // the race has to lift that bar, or the next race would begin with it.
    Player()->GetInChildren<RaceCameraDirector>(true)->PushOverride(RaceCameraOverrideMode::LookBack, true);
    EXPECT_FALSE(Lights().IsHighBeamFlashing());
    EXPECT_FALSE(CarLightController::HighBeamFlashAllowed);
    Leave();
    EXPECT_TRUE(CarLightController::HighBeamFlashAllowed);
}

TEST_F(RaceLightsTest, SirensRunInAChaseAndAllGlowsAreOneDraw) {
    Start("EscapeFromPolice");
    RunSeconds(2);
    EXPECT_TRUE(Opponent(0)->Get<CarLightController>()->RoadLight());
    EXPECT_FALSE(Lights().sirenOn);

    const auto picture = New<RenderTarget>(64, 36);
    const auto count = [&] {
        const int64_t draws = DrawCounts::draws, objects = DrawCounts::objects;
        Camera::Main()->Render(*picture);
        return std::pair{DrawCounts::draws - draws, DrawCounts::objects - objects};
    };
    // Reflection faces are drawn with some pictures and not with others, so they are turned off
    // before two pictures are compared.
    CarRealtimeReflectionSettings::Set(0);
    count();  // the first picture also draws what the road's probes hold
    const auto with = count();
    for (CarLightGlowRenderer* glows : CarLightGlowRenderer::Active()) glows->glowRenderer->forcedOff = true;
    const auto without = count();
    EXPECT_EQ(with.first - without.first, 1);
    EXPECT_GT(with.second - without.second, 4);
}

TEST_F(RaceLightsTest, RoofsLieOverTheTunnelsOfEveryRoadAndNowhereElse) {
    for (const char* name : {"Gullwash", "Cinder", "Hollowpine", "Glasswater"}) {
        Road& road = *Assets::Load<Road>(name);
        const Ref<SceneObject> built = Clone(road.Template());
        const auto isBuried = [&](float at) { return road.StructureAt(at).level == RoadLevel::Buried; };
        for (float at = 20; at < road.Course().Length() - 20; at += 10) {
            // Near a tunnel mouth the roof's edge need not match the structure to the metre, so a
            // spot is tested only if the road 20 m before it and 20 m after it are of the same
            // kind.
            if (isBuried(at - 20) != isBuried(at + 20)) continue;
            for (const float side : {-1.f, 1.f})
                ASSERT_EQ(Roof::CoverAt(road.Course().At(at).Beside(side * (road.HalfWidth() - 1), 1)), isBuried(at) ? 1 : 0)
                    << name << " at " << at;
        }
        // The roofs of this road must be gone before the next is built, or they could answer for
        // it.
        DestroyNow(built);
    }
}

TEST_F(RaceLightsTest, OnThePlainestLevelATunnelKeepsTheSunOutAndHeadlightsLightTheCarAhead) {
    const Ref<Stretch> stretch = Start("ch1_career/1", {.traffic = false})->Track().As<Stretch>();
    const int usualLevel = Quality::Level();
    Quality::SetLevel(0);
    Light& headlights = *Player()->GetInChildren<LampWash>()->headlights;
    const auto brightnessOfTailAhead = [] {
        const Ref<Camera> eye = SceneObject::Make("Eye")->Add<Camera>();
        eye->SetEnabled(false);
        eye->fieldOfView = 10;
        eye->transform->SetPose(Opponent(0)->ToWorld({0, 0.55f, -6}), Opponent(0)->Rotation());
        const auto picture = New<RenderTarget>(16, 16);
        eye->Render(*picture);
        const Image seen = picture->Read();
        // The sum runs over all channels. An opaque pixel's alpha adds 255 to it, which is taken
        // off to leave the mean of red, green and blue together.
        return std::accumulate(seen.pixels.begin(), seen.pixels.end(), 0.0) / (16 * 16) - 255;
    };
    EXPECT_EQ(headlights.intensity, 0) << "by day";

    float inside = 0;
    while (Roof::CoverAt(stretch->OnLane(inside)) < 1) inside += 10;
    Place(Player(), stretch->OnLane(inside), stretch->At(inside).Rotation(), 0);
    Place(Opponent(0), stretch->OnLane(inside + 14), stretch->At(inside + 14).Rotation(), 0);
    RunFrames(3);
    const double lit = brightnessOfTailAhead();
    // No frame runs between this and the picture, so the car's own logic cannot light them again.
    headlights.intensity = 0;
    const double unlit = brightnessOfTailAhead();
    Light::Sun()->intensity *= 10;
    EXPECT_GT(lit, unlit * 1.2);
    EXPECT_LT(brightnessOfTailAhead(), unlit * 2) << "ten times the sun is seen only in what mirrors";
    Quality::SetLevel(usualLevel);
}

TEST_F(RaceLightsTest, ASirenWashesItsNeighboursInBothOfItsColours) {
    Start("EscapeFromPolice", {.traffic = false});
    const Light& siren = *Opponent(0)->FindDeep("Wash")->FindDeep("Siren")->Get<Light>();
    std::set<bool> wasBlue;
    for (int frame = 0; frame < 60; ++frame) {
        RunFrames(1);
        EXPECT_GT(siren.intensity, 0);
        wasBlue.insert(siren.color.b > siren.color.r);
    }
    // Two entries, true and false, mean that the light was seen both with more blue than red and
    // without.
    EXPECT_EQ(wasBlue.size(), 2u);
    Opponent(0)->Get<CarLightController>()->SetSiren(false);
    RunFrames(1);
    EXPECT_EQ(siren.intensity, 0);
}

TEST_F(RaceLightsTest, HardBrakingLeavesMarks) {
    Start("SpeedTrap", {.traffic = false});
    const auto marks = [] {
        return Torvex_SkidmarksManager::Instance()->GetInChildren<MeshFilter>()->SharedMesh()->GetBounds().extents.Length();
    };
    RunSeconds(1);
    const float before = marks();
    InputDevices::Move("<Keyboard>/s", 1);
    RunSeconds(1);
    InputDevices::Move("<Keyboard>/s", 0);
    EXPECT_TRUE(RunUntil([&] { return marks() > before + 5; }, 2));
}
