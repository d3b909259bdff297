// The cameras of a real race, from its intro to its last shot.
#include "engine/camera/camera_brain.h"
#include "engine/camera/manager_camera.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "foundation/events/hubs.h"
#include "presentation/race_cameras/finish/game_over_camera.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "presentation/race_cameras/rig/camera_switcher.h"
#include "race/core/active_race_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "support/race_test.h"

namespace {

struct RaceCamerasTest : RaceTest {
    void SetUp() override {
        RaceTest::SetUp();
        RaceHub::OnRaceStarted += {listener, [this] { ++starts; }};
        RaceHub::OnGameOverCameraIsDone += {listener, [this] { ++shotsDone; }};
    }
    void TearDown() override {
        Lifetimes::End(listener.Get());
        RaceTest::TearDown();
    }
    static Ref<VirtualCameraBase> Shown() { return Camera::Main()->Get<CameraBrain>()->ActiveCamera(); }
    static std::string LastShot() { return Shown().As<StateDrivenCamera>()->LiveChild()->object->name; }

    // Runs on, and fails when the camera is inside something or has lost the car.
    static bool Watch(const std::function<bool()>& done, double mostSeconds = 30) {
        return RunUntil(
            [&] {
                const Camera& camera = *Camera::Main();
                std::array<Ref<Collider>, 1> around;
                EXPECT_EQ(Physics::OverlapSphere(camera.transform->Position(), 0.1f, around), 0) << around[0]->object->name;
                const Vector3 seen = camera.ToScreen(Player()->Position() + Vector3::Up() * 0.6f);
                EXPECT_TRUE(seen.z > 0 && (Rect{0, 0, camera.TargetSize().x, camera.TargetSize().y}.Contains({seen.x, seen.y})));
                return done() || HasFailure();
            },
            mostSeconds);
    }

    Ref<Object> listener = New<DataAsset>();
    int starts = 0, shotsDone = 0;
};

TEST_F(RaceCamerasTest, TheIntroShowsTheCarAndEndsOnItsOwnCameraAfterFiveSeconds) {
    for (const char* mode : {"StandardStreetRace", "HeadToHead", "EscapeFromPolice", "Delivery"}) {
        SCOPED_TRACE(mode);
        Choose(mode);
        Load();
        const double began = Time::Now();
        RunFrames(1);
        ASSERT_TRUE(Watch([] { return Variables().isRaceStarted->Value; }));
        EXPECT_NEAR(Time::Now() - began, 5, 0.05);
        EXPECT_EQ(Shown(), Registry().camRigManager->PlayerSwitcher()->InRaceCamera());
    }
}

TEST_F(RaceCamerasTest, ASkipStartsTheRaceOnceAndOnlyWhereNoClockCounts) {
    for (auto [mode, seconds] : {std::pair("StandardStreetRace", 1.0), {"TimeTrial", 5.0}}) {
        Choose(mode);
        Load();
        starts = 0;
        const double began = Time::Now();
        RunUntil([&] { return RaceHub::SkipCinematic(), starts > 0; });
        EXPECT_NEAR(Time::Now() - began, seconds, 0.05) << mode;
        RunUntil([] { return RaceHub::SkipCinematic(), false; }, 2);
        EXPECT_EQ(starts, 1);
    }
}

TEST_F(RaceCamerasTest, TheFinishIsInSlowMotionWhichAPauseInterrupts) {
    Start("TimeTrial", {.traffic = false});
    CarryToFinish();
    RunFrames(3);
    EXPECT_EQ(LastShot(), "Game Over");
    EXPECT_LT(Time::Scale(), 0.4f);
    CommonHub::PauseGame(true);
    RunSeconds(0.2);
    EXPECT_EQ(Time::Scale(), 0);
    CommonHub::PauseGame(false);
    EXPECT_NEAR(Time::Scale(), 0.3f, 0.1f);
    EXPECT_TRUE(Watch([&] { return shotsDone == 1; }, 3));
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(RaceCamerasTest, ARaceThatEndsOnTheRoadIsSeenFromAhead) {
    for (auto [type, shot] :
         {std::pair(GameOverCamType::LAST_CAR_POSITION, "Game Over"), {GameOverCamType::DOLLY, "Game Over Drift"}}) {
        Start("TimeTrial");
        RunSeconds(1);
        shotsDone = 0;
        Variables().GameOverCameraType = type;
        RaceHub::StartGameOverCam();
        RunFrames(1);
        EXPECT_EQ(LastShot(), shot);
        EXPECT_GT(Player()->ToLocal(Camera::Main()->transform->Position()).z, 30);
        EXPECT_TRUE(Watch([&] { return shotsDone == 1; }, 2));
    }
}

TEST_F(RaceCamerasTest, APhotoFinishWithoutAFinishGivesTheCameraBack) {
    Start("HeadToHead", {.traffic = false});
    RunSeconds(0.5);
    RaceHub::PhotoFinishAreaEnter();
    RunFrames(3);
    EXPECT_EQ(LastShot(), "Photo Finish");
    EXPECT_LT(Time::Scale(), 0.5f);
    RunSeconds(5);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Shown(), Registry().camRigManager->PlayerSwitcher()->InRaceCamera());
}

}  // namespace
