// What the cars must be able to do.
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "loop_driver.h"
#include "vehicle/core/events.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/wheel_collider.h"

namespace {

struct FiguresTest : DriveTest {
    void SetUp() override {
        DriveTest::SetUp();
        Spawn("TrackCoupe");
        RunSeconds(1);
    }
    void Reach(float speed) {
        Hold(1);
        ASSERT_LT(Until([&] { return car->speed >= speed; }), 60);
    }
};

TEST_F(FiguresTest, ItSprintsAndStops) {
    Hold(1);
    float fastest = 0;
    double pause = 0, since = Time::Now();
    const double seconds = Until([&] {
        if (car->speed > fastest) since = Time::Now();
        pause = std::max(pause, Time::Now() - since);
        fastest = std::max(fastest, car->speed);
        return car->speed >= 100;
    });
    EXPECT_THAT(seconds, testing::AllOf(testing::Gt(5), testing::Lt(8)));
    EXPECT_LT(pause, 0.25);  // while it changes gears
    Reach(105);
    Hold(0, 1);
    Until([&] { return car->speed <= 100; });
    const Vector3 from = car->transform->Position();
    Until([&] { return car->speed <= 0.5f; });
    EXPECT_THAT(Distance(from, car->transform->Position()), testing::AllOf(testing::Gt(32), testing::Lt(42)));
}

TEST_F(FiguresTest, ItsTyresCryWhenItBrakesHardAtHighSpeed) {
    const auto loudest = [&] {
        float volume = 0;
        for (const Ref<Torvex_WheelCollider>& wheel : car->AllWheelColliders())
            volume = std::max(volume, wheel->skidAudioSource->volume);
        return volume;
    };
    Reach(200);
    EXPECT_EQ(loudest(), 0) << "straight on with full throttle";
    Hold(0, 1);
    RunSeconds(0.5);
    EXPECT_GT(car->speed, 150);
    const float fromBehind = loudest();
    EXPECT_GT(fromBehind, 0.2f);
    car->object->Add<AudioListener>();
    RunSeconds(0.5);
    EXPECT_LT(loudest(), 0.6f * fromBehind) << "from the cockpit";
}

TEST_F(FiguresTest, ItSettlesAtItsTopSpeedAndGoesStraightOn) {
    Hold(1);
    RunSeconds(55);
    for (int i = 0; i < 600; ++i) {
        RunFrames(1);
        ASSERT_NEAR(car->speed, 250, 3);
    }
    EXPECT_NEAR(car->transform->Position().x, 0, 0.5);
    EXPECT_NEAR(DeltaAngle(0, car->transform->Rotation().EulerAngles().y), 0, 0.1);
    EXPECT_GT(car->transform->Position().z, 2500);
}

TEST_F(FiguresTest, HandsOffItSteadiesItselfAtAnySpeed) {
    for (const float speed : {40.f, 80.f, 130.f, 190.f, 245.f}) {
        SCOPED_TRACE(speed);
        Reach(speed);
        car->Rigid()->SetAngularVelocity({0, 0.2f, 0});  // something has pushed its tail aside
        RunSeconds(2);
        const float direction = car->transform->Rotation().EulerAngles().y;
        RunSeconds(2);
        EXPECT_NEAR(DeltaAngle(direction, car->transform->Rotation().EulerAngles().y), 0, 0.3);
        EXPECT_LT(Angle(car->Rigid()->Velocity(), car->transform->Forward()), 0.5);
    }
}

TEST_F(FiguresTest, ItStandsStill) {
    Hold(0);
    const Vector3 place = car->transform->Position();
    for (int i = 0; i < 600; ++i) {
        RunFrames(1);
        ASSERT_LT(Distance(place, car->transform->Position()), 0.002);
    }
}

TEST_F(FiguresTest, ItChangesLanesAt150) {
    Reach(150);
    float leaning = 0;
    for (const float steer : {0.6f, -0.6f, 0.f}) {
        Hold(0.5f, 0, steer);
        for (int i = 0; i < (steer == 0 ? 120 : 36); ++i) {
            RunFrames(1);
            leaning = std::max(leaning, std::abs(DeltaAngle(0, car->transform->Rotation().EulerAngles().z)));
        }
    }
    EXPECT_LT(leaning, 6);
    EXPECT_GT(std::abs(car->transform->Position().x), 2);
    // It goes on where it points.
    EXPECT_LT(Angle(car->Rigid()->Velocity(), car->transform->Forward()), 3);
    EXPECT_NEAR(car->Rigid()->AngularVelocity().y, 0, 0.05);
}

// Rails are thin and low, and a step is a metre and a half long.
TEST_F(FiguresTest, NoSpeedGetsThroughARailOrTouchesWhatItPasses) {
    const Ref<SceneObject> rail = SceneObject::Make("Rail"), post = SceneObject::Make("Post");
    rail->transform->SetPosition({0, 0.35f, 100});
    rail->Add<BoxCollider>()->SetSize({200, 0.7f, 0.15f});
    post->transform->SetPosition({1.1f, 1, 50});  // the car is 1.78 m wide
    post->Add<BoxCollider>()->SetSize({0.2f, 2, 0.2f});
    for (const float angle : {0.f, 20.f, 60.f}) {
        SCOPED_TRACE(angle);
        const Quaternion direction = Quaternion::Euler(0, angle, 0);
        car->transform->SetPose(angle == 0 ? Vector3() : Vector3(0, 0, 100) - direction * Vector3::Forward() * 60, direction);
        RunFrames(2);
        car->Rigid()->SetVelocity(direction * Vector3{0, 0, 80});
        for (const auto& wheel : car->AllWheelColliders()) wheel->WheelCollider()->SetRotationSpeed(80 / 0.33f * kToDegrees);
        bool stopped = false;
        for (int i = 0; i < 240; ++i) {
            RunFrames(1);
            const Vector3 place = car->transform->Position();
            ASSERT_LT(place.z, 100);
            ASSERT_LT(place.y, 0.8);
            stopped |= place.z > 90;
            if (angle == 0 && place.z > 60 && !stopped) ASSERT_GT(car->speed, 240);
        }
    }
}

TEST_F(FiguresTest, ARailTurnsItAlong) {
    Reach(100);
    const Ref<SceneObject> rail = SceneObject::Make("Rail");
    rail->transform->SetPose(car->transform->Position() + Vector3(0, 0.4f, 25), Quaternion::Euler(0, -25, 0));
    rail->Add<BoxCollider>()->SetSize({0.2f, 0.8f, 300});
    RunSeconds(2);
    EXPECT_NEAR(DeltaAngle(-25, car->transform->Rotation().EulerAngles().y), 0, 3);
    EXPECT_GT(car->speed, 80);
}

TEST_F(FiguresTest, PostsBesideTheRoadGiveWay) {
    const Ref<SceneObject> object = SceneObject::Make("Road", nullptr, false);
    const Ref<TestRoad> road = object->Add<TestRoad>();
    road->points = {{-7.2f, 0.02f, 20}, {-7.2f, 0.02f, 400}};  // the right posts stand in the car's way
    road->surface = ground->Get<Collider>()->material;
    object->SetActive(true);
    RunSeconds(0.5);
    EXPECT_EQ(Physics::CountBodies(true), 1);  // the others cost nothing
    Reach(90);
    int fallen = 0;
    for (const Ref<RigidBody>& post : object->GetAllInChildren<RigidBody>()) fallen += post->transform->Up().y < 0.9f;
    EXPECT_THAT(fallen, testing::AllOf(testing::Gt(1), testing::Lt(14)));
    EXPECT_LT(Angle(car->Rigid()->Velocity(), car->transform->Forward()), 3);
}

TEST_F(FiguresTest, FullThrottleInASlowBendSlidesButDoesNotSpin) {
    Reach(30);
    Hold(1, 0, 1);
    float sliding = 0;
    for (int i = 0; i < 240; ++i) {
        RunFrames(1);
        sliding = std::max(sliding, Angle(car->Rigid()->Velocity(), car->transform->Forward()));
    }
    EXPECT_THAT(sliding, testing::AllOf(testing::Gt(8), testing::Lt(25)));
    EXPECT_GT(car->speed, 45);
}

TEST_F(FiguresTest, InDriftModeASlideCanBeHeld) {
    Torvex_BehaviorType& preset = *Torvex_RuntimeSettings::TorvexSettingsInstance()->behaviorTypes[0];
    preset.driftMode = true;
    preset.ESP = preset.TCS = false;
    preset.driftAngleLimit = 45;
    Torvex_Events::OnBehaviorChanged();
    RunFrames(5);
    Reach(75);
    const double begin = Time::Now();
    while (Time::Now() < begin + 8) {
        const double seconds = Time::Now() - begin;
        const float slide = -SignedAngle(car->transform->Forward(), car->Rigid()->Velocity(), Vector3::Up());
        driver->handbrakeInput = seconds > 0.2 && seconds < 0.6;
        Hold(seconds < 0.6 ? 0.6f : 1, 0, seconds < 0.35 ? 1 : Clamp((28 - slide) / 25, -1, 1));  // it catches the slide
        RunFrames(1);
        if (seconds > 4) ASSERT_THAT(slide, testing::AllOf(testing::Gt(30), testing::Lt(55)));
    }
    EXPECT_GT(car->Rigid()->Velocity().Length(), 8);
}

TEST_F(FiguresTest, PressingTheBrakeAtAStandstillGoesBackwards) {
    Hold(0, 0.7f);
    RunSeconds(2);
    EXPECT_NEAR(car->speed, 0, 0.2);
    Hold(0, 1);
    RunSeconds(3);
    EXPECT_TRUE(car->reversingNow);
    EXPECT_LT(car->speed, -5);
    Hold(1, 0);
    RunSeconds(4);
    EXPECT_FALSE(car->reversingNow);
    EXPECT_GT(car->speed, 5);
}

TEST_F(FiguresTest, TheFrameRateDoesNotChangeTheDrive) {
    float driven = 0;
    auto drive = [&](int framesPerSecond) {
        DestroyNow(car->object);
        RunFrames(1);
        Clocks::Reset();  // frames and steps begin together each time
        Clocks::DriveByHand(1.0 / framesPerSecond);
        Spawn("TrackCoupe");
        const double begin = Time::Now();
        driven = 0;
        auto hold = [&](double until, float throttle, float brake, float steer) {
            while (Time::Now() - begin < until - 1e-6) {
                Hold(throttle, brake, steer);
                RunFrames(1);
                driven += car->absoluteSpeed() / 3.6f * Time::Delta();
            }
        };
        hold(1, 0, 0, 0);
        hold(9, 1, 0, 0);
        hold(11, 0.3f, 0, 0.3f);
        hold(14, 1, 0, -0.2f);
        hold(16, 0, 0.6f, 0);
        hold(30, 0.8f, 0, 0.05f);
        return car->transform->Position();
    };
    const Vector3 at60 = drive(60), again = drive(60), at30 = drive(30), at144 = drive(144);
    Clocks::DriveByHand(1.0 / 60);
    EXPECT_EQ(at60, again);
    EXPECT_LT(Distance(at30, at60), driven / 100);
    EXPECT_LT(Distance(at144, at60), driven / 100);
    EXPECT_LT(Distance(at30, at144), driven / 100);
}

struct Lap {
    const char* car;
    float sideways;  // g
};
struct LapTest : LoopTest, testing::WithParamInterface<Lap> {};

TEST_P(LapTest, ItCanBeDrivenRoundTheLoop) {
    DriveRound(GetParam().car, [](LoopDriver& plan, Torvex_Inputs& inputs) {
        plan.sideways = GetParam().sideways * 9.81f;
        plan.Drive(inputs);
    });
}
INSTANTIATE_TEST_SUITE_P(Cars, LapTest,
                         testing::Values(Lap{"TrackCoupe", 0.8f}, Lap{"TrackCoupe", 1.1f}, Lap{"TrackHatch", 0.8f}),
                         [](const auto& lap) {
                             return std::string(lap.param.car) + std::to_string(std::lround(lap.param.sideways * 10));
                         });

// Cars whose content is wrong.
TEST_F(FiguresTest, BadContentNeverMakesNumbersThatAreNone) {
    struct Case {
        const char* name;
        std::function<void(Torvex_CarController&)> spoil;
        const char* message = "";
    };
    const std::vector<Case> cases{
        {"no wheels",
         [](auto& car) {
             for (const auto& wheel : car.AllWheelColliders()) DestroyNow(wheel->object);
         }},
        {"no engine", [](auto& car) { DestroyNow(car.Engine()->object); }},
        {"no gearbox", [](auto& car) { DestroyNow(car.Gearbox()->object); }},
        {"no axles", [](auto& car) { DestroyNow(car.AxleManager()->object); }},
        {"no ratios", [](auto& car) { car.Gearbox()->gearRatios.clear(); }},
        {"a gear of ratio 0", [](auto& car) { car.Gearbox()->gearRatios[0] = car.Gearbox()->gearRatios[5] = 0; }},
        {"no final drive",
         [](auto& car) {
             for (const auto& one : car.Differentials()) one->finalDriveRatio = 0;
         }},
        {"an engine without a range", [](auto& car) { car.Engine()->maxEngineRPM = car.Engine()->minEngineRPM = 0; }},
        {"an unwired engine", [](auto& car) { car.Engine()->outputEvent.stored.clear(); },
         "Torvex: Engine→Clutch torque link is not wired on 'Coupe'. The drivetrain will deliver no torque to the wheels."},
        {"no model", [](auto& car) { car.AllWheelColliders()[0]->wheelModel = nullptr; },
         "Wheel model is not selected for Front Left. Disabling this wheelcollider."},
        {"no weight", [](auto& car) { car.Rigid()->SetMass(0); }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        DestroyNow(car->object);
        LogCapture log;
        const Ref<SceneObject> object = CloneInactive(Assets::Load<SceneObject>("TrackCoupe"));
        car = object->Get<Torvex_CarController>();
        one.spoil(*car);
        object->SetActive(true);
        for (const float steer : {0.f, 1.f, -1.f}) {
            Hold(1, 0, steer);
            RunSeconds(2);
        }
        EXPECT_TRUE(std::isfinite(object->transform->Position().LengthSquared()));
        EXPECT_TRUE(std::isfinite(car->speed + car->engineRPM + car->maximumSpeed));
        EXPECT_LT(std::abs(object->transform->Position().y), 5);
        if (*one.message) EXPECT_TRUE(log.Has(one.message)) << testing::PrintToString(log.messages);
        EXPECT_FALSE(log.Has("failed:")) << testing::PrintToString(log.messages);
    }
}

}  // namespace
