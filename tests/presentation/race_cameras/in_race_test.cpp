// The cameras of a real race, from its intro to its last shot.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/assets/content.h"
#include "engine/camera/camera_brain.h"
#include "engine/camera/manager_camera.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "foundation/events/hubs.h"
#include "presentation/race_cameras/finish/game_over_camera.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "presentation/race_cameras/rig/camera_switcher.h"
#include "race/core/reference_manager_racing_system.h"
#include "roads/course/stretch.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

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

    static void ExpectSightOfCar() {
        const uint32_t solid = LayerMask({"Road", "Barrier"});
        const Vector3 car = Player()->Position() + Vector3::Up() * 1.2f, way = Camera::Main()->transform->Position() - car;
        RayHit hit;
        std::array<Ref<Collider>, 1> around;
        EXPECT_FALSE(Physics::Raycast({car, way.Normalized()}, hit, way.Length(), solid));
        EXPECT_EQ(Physics::OverlapSphere(car + way, 0.15f, around), 0) << around[0]->object->name;
    }
    static InRaceCamRigCameraSwitcher& Switcher() { return *Registry().camRigManager->PlayerSwitcher(); }
    Ref<Stretch> StartOn(const std::string& name, const std::string& car = "") {
        const Ref<Stretch> stretch = Assets::Load<Stretch>(name);
        const Ref<Race_SO> race = Choose("ch1_career/1").As<Race_SO>();
        const Ref<Track_SO> usual = std::exchange(race->track, stretch);
        Choose("ch1_career/1", {.car = car});
        Load({.traffic = false});
        race->track = usual;
        EXPECT_LT(Distance(Player()->Position(), stretch->OnLane(0)), 50);
        RunFrames(1);
        EXPECT_TRUE(Watch([] { return Variables().isRaceStarted->Value; }));
        return stretch;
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

TEST_F(RaceCamerasTest, TheSecondShotOfTheIntroShowsTheRivalWhereThereIsOne) {
    for (const auto& [mode, hasRival] : {std::pair("HeadToHead", true), {"TimeTrial", false}, {"FreeRide", false}}) {
        SCOPED_TRACE(mode);
        Choose(mode);
        Load();
        const Ref<Transform> star = hasRival ? Opponent(0) : Player();
        RunSeconds(1.35);
        for (const double end = Time::Now() + 1.2; Time::Now() < end && !HasFailure(); RunFrames(1)) {
            const Camera& camera = *Camera::Main();
            EXPECT_NEAR(star->ToLocal(camera.transform->Position()).z, 5, 1.5) << "not before its nose";
            const Vector3 seen = camera.ToScreen(star->Position() + Vector3::Up() * 0.6f);
            EXPECT_GT(seen.z, 0);
            EXPECT_NEAR(seen.x, camera.TargetSize().x / 2, camera.TargetSize().x / 6);
            RayHit hit;
            const Vector3 eye = camera.transform->Position(), way = star->ToWorld({0, 0.8f, 0}) - eye;
            EXPECT_TRUE(Physics::Raycast({eye, way.Normalized()}, hit, way.Length()) && hit.collider->transform->IsChildOf(star.Get()));
        }
    }
}

TEST_F(RaceCamerasTest, TheIntroComesToBonnetAndCockpitWithoutPassingThroughTheCar) {
    for (const RaceCameraMode mode : {RaceCameraMode::Bonnet, RaceCameraMode::Cockpit}) {
        Choose("Ambulance");
        Load();
        Switcher().SetMode(mode, true);
        const Transform &eye = *Camera::Main()->transform, &seat = *Switcher().director->GetCameraForMode(mode)->transform;
        // It comes down before the windscreen, which the car's boxes enclose.
        const auto hasArrived = [&] { return (eye.Position() - seat.Position()).Flat().Length() < 0.6f; };
        while (RunFrames(1), !Variables().isRaceStarted->Value) {
            std::array<Ref<Collider>, 1> around;
            ASSERT_TRUE(hasArrived() || Physics::OverlapSphere(eye.Position(), 0.05f, around) == 0) << EnumName(mode);
        }
        EXPECT_TRUE(hasArrived());
    }
}

TEST_F(RaceCamerasTest, OnEveryRoadTheCameraStaysClearWhenTheCarSpinsAtTheWalls) {
    for (const auto& [name, car] : {std::pair{"GullwashLong0", "wick"},
                                    {"CinderLong0", "umbrel"},
                                    {"HollowpineLong1", "haulden"},
                                    {"GlasswaterLong0", "tessen"}}) {
        const Ref<Stretch> stretch = StartOn(name, car);
        for (float metres = 300; metres < stretch->length - 200 && !HasFailure(); metres += 370) {
            SCOPED_TRACE(Format("{0} at {1} m", name, metres));
            const RoadCourse::Place place = stretch->At(metres);
            const float across = std::fmod(metres, 740.f) < 370 ? 3 : stretch->road->HalfWidth() - 3;
            for (int frame = 0; frame < 45; ++frame) {
                const Quaternion spun = Quaternion::Euler(0, static_cast<float>(frame) * 8, 0);
                Place(Player(), place.Beside(across, 0.05f), place.Rotation() * spun, 0);
                if (frame == 0) Switcher().director->previousStateIsValid = false;
                RunFrames(1);
                ExpectSightOfCar();
                EXPECT_LT(Dot(Camera::Main()->transform->Position() - place.position, place.right), stretch->road->HalfWidth());
            }
        }
    }
}

TEST_F(RaceCamerasTest, OnEveryStretchTheFinishIsFilmedFromAboveItsOwnSideOfTheRoad) {
    for (const char* road : {"Gullwash", "Cinder", "Hollowpine", "Glasswater"})
        for (const char* kind : {"Short0", "Short1", "Long0", "Long1"}) {
            const Ref<Stretch> stretch = Assets::Load<Stretch>(std::string(road) + kind);
            const auto shots = Assets::Load<SceneObject>(stretch->additiveScene)->GetInChildren<StateDrivenCamera>(true);
            for (const auto& [shot, beyond] : {std::pair{"Game Over", 22.f}, {"Photo Finish", 7.f}}) {
                const RoadCourse::Place beside = stretch->At(stretch->length + beyond);
                const Vector3 offset = shots->transform->Find(shot)->Position() - beside.position;
                EXPECT_GT(Dot(offset, beside.right), Road::kMedian + 0.3f) << stretch->name << ", " << shot;
                EXPECT_GT(offset.y, 1) << stretch->name << ", " << shot;
            }
        }
}

TEST_F(RaceCamerasTest, ACarThatEndsAcrossTheRoadOrPointsAtTheSkyIsSeenFromTheRoad) {
    for (const Vector3 angles : {Vector3{0, 80, 0}, {0, -100, 0}, {0, -6, 0}, {-20, 40, 0}}) {
        SCOPED_TRACE(angles.y);
        Start("ch1_career/1", {.traffic = false});
        const Ref<Transform> line = CheckPoint(40);
        Place(Player(), line->ToWorld({-3, 0.6f, 0}), line->Rotation() * Quaternion::Euler(angles), 0);
        shotsDone = 0;
        Variables().GameOverCameraType = GameOverCamType::LAST_CAR_POSITION;
        RaceHub::StartGameOverCam();
        RunFrames(1);
        EXPECT_NEAR(Distance(Camera::Main()->transform->Position(), Player()->Position()), 32, 20);
        EXPECT_TRUE(RunUntil([&] { return shotsDone == 1; }, 2));
        ExpectSightOfCar();
    }
}

TEST_F(RaceCamerasTest, APhotoFinishNeedsTheRivalAtTheLineAndFiftyKilometresAnHour) {
    Start("HeadToHead", {.traffic = false});
    const Ref<VirtualCameraBase> own = Shown();
    PlayerVariables().speed->Value = 49;
    RaceHub::PhotoFinishAreaEnter();
    RunFrames(1);
    EXPECT_EQ(Shown(), own);

    const Ref<Transform> finish = CheckPoint(-1);
    for (const bool rivalIsThere : {false, true}) {
        if (rivalIsThere) Place(Opponent(0), finish->ToWorld({3.5f, 0.05f, -25}), finish->Rotation(), 100);
        Place(Player(), finish->ToWorld({0, 0.05f, -28}), finish->Rotation(), 100);
        RunSeconds(0.5);
        EXPECT_EQ(Shown() != own, rivalIsThere);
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
    Switcher().SetMode(RaceCameraMode::Cockpit, true);
    RunSeconds(0.5);
    RaceHub::PhotoFinishAreaEnter();
    RunFrames(3);
    EXPECT_EQ(LastShot(), "Photo Finish");
    EXPECT_LT(Time::Scale(), 0.5f);
    RunSeconds(5);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Shown(), Switcher().InRaceCamera());
    EXPECT_EQ(Switcher().ActiveMode(), RaceCameraMode::Cockpit);
}

}  // namespace
