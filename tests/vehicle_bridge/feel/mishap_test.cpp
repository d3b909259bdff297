// What goes wrong in a real race is over in moments.
#include "engine/input/device.h"
#include "engine/physics/physics.h"
#include "support/race_test.h"
#include "traffic/car/traffic_car.h"
#include "vehicle/core/car_controller.h"
#include "vehicle_bridge/assists/start_speed_sync.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

struct MishapTest : RaceTest {
    void TearDown() override {
        for (const char* key : {"<Keyboard>/w", "<Keyboard>/d"}) InputDevices::Move(key, 0.f);
        RaceTest::TearDown();
    }
    static void Throw(Vector3 position, Quaternion rotation, Vector3 velocityKmh) {
        Place(Player(), position, rotation, 0);
        Player()->Get<RigidBody>()->SetVelocity(velocityKmh / 3.6f);
        Torvex_StartSpeedSync::MatchWheelsAndGear(Player()->Get<Torvex_CarController>(), velocityKmh.Length());
        InputDevices::Move("<Keyboard>/w", 1.f);
    }
    static float Tilt() { return Angle(Player()->Up(), Vector3::Up()); }
    // Of the traffic; no lorry or bus, which one has to steer round.
    static Ref<Transform> NextCarAhead() {
        Ref<Transform> next;
        float nearest = INFINITY;
        for (const Ref<TrafficCar>& other : Scenes::FindAll<TrafficCar>()) {
            const float ahead = Player()->ToLocal(other->transform->Position()).z;
            const bool fits =
                Dot(other->transform->Forward(), Player()->Forward()) > 0.99f && other->Get<BoxCollider>()->Size().z < 6;
            if (!fits || ahead < 30 || ahead > nearest) continue;
            next = other->transform;
            nearest = ahead;
        }
        return next;
    }
    // Until it has been upright, pointing down the road and gaining ground for half a second; infinite when it never is.
    static double SecondsUntilItRacesOn(Vector3 road) {
        const double began = Time::Now();
        double fineSince = began + 0.5;
        const bool fine = RunUntil(
            [&] {
                if (Tilt() > 10 || Angle(Player()->Forward(), road) > 35 || PlayerVariables().speed->Value < 20)
                    fineSince = std::max(fineSince, Time::Now());
                return Time::Now() - fineSince > 0.5;
            },
            20);
        return fine ? fineSince - began : INFINITY;
    }
};

TEST_F(MishapTest, ACarOnItsRoofOrSideIsBackOnTheRoad) {
    for (auto [pitch, roll] : {std::pair(0.f, 180.f), {0, 100}, {180, 0}, {90, 0}, {-90, 0}}) {
        Start("FreeRide", {.car = "tessen", .traffic = false});
        const Vector3 road = Player()->Forward();
        Throw(Player()->Position() + Vector3::Up() * 2.6f, Player()->Rotation() * Quaternion::Euler(pitch, 0, roll), road * 250);
        EXPECT_LT(SecondsUntilItRacesOn(road), 4.5) << "pitch " << pitch << ", roll " << roll;
    }
}

TEST_F(MishapTest, AfterTheBarrierItRacesOn) {
    for (float degrees : {-10.f, 10.f, -25.f, 25.f, 45.f, -60.f}) {
        Start("FreeRide", {.car = "tessen", .traffic = false});
        const Vector3 road = Player()->Forward();
        const Quaternion askew = Quaternion::Euler(0, degrees, 0) * Player()->Rotation();
        Throw(Player()->Position(), askew, askew * Vector3::Forward() * 250);
        RunSeconds(0.8);
        EXPECT_LT(SecondsUntilItRacesOn(road), 1) << degrees;
    }
}

TEST_F(MishapTest, WithItsNoseInTheBarrierSteeringFreesIt) {
    for (auto [car, degrees] :
         {std::pair("wick", 90.f), {"plodder", -90.f}, {"haulden", 100.f}, {"tessen", -90.f}, {"umbrel", 90.f}}) {
        SCOPED_TRACE(Format("{0} at {1} degrees", car, degrees));
        Start("FreeRide", {.car = car, .traffic = false});
        const Vector3 road = Player()->Forward();
        const Quaternion across = Quaternion::Euler(0, degrees, 0) * Player()->Rotation();
        Throw(Player()->Position(), across, across * Vector3::Forward() * 40);
        RunSeconds(3);
        ASSERT_NEAR(PlayerVariables().speed->Value, 0, 3) << "it is not stuck";
        const char* key = degrees > 0 ? "<Keyboard>/a" : "<Keyboard>/d";
        InputDevices::Move(key, 1.f);
        EXPECT_TRUE(RunUntil([&] { return Angle(Player()->Forward(), road) < 20; }, 2.5));
        InputDevices::Move(key, 0.f);
        EXPECT_LT(SecondsUntilItRacesOn(road), 1.5);
    }
}

TEST_F(MishapTest, StandingAtAWreckThatItCannotPushSteeringFreesIt) {
    Start("FreeRide", {.car = "wick", .traffic = false});
    const Vector3 road = Player()->Forward(), start = Player()->Position();
    Throw(start, Player()->Rotation(), {});
    const Ref<SceneObject> wreck = SceneObject::Make("Wreck");
    wreck->transform->SetPose(start + road * 5 + Vector3::Up() * 0.8f, Player()->Rotation());
    wreck->Add<BoxCollider>()->SetSize({1.8f, 1.4f, 4.4f});
    wreck->Add<RigidBody>()->SetMass(4000);
    RunSeconds(3);
    ASSERT_NEAR(PlayerVariables().speed->Value, 0, 3) << "it is not stuck";
    InputDevices::Move("<Keyboard>/d", 1.f);
    EXPECT_TRUE(RunUntil([&] { return PlayerVariables().speed->Value > 15; }, 3));
}

TEST_F(MishapTest, AfterRammingTrafficItRacesOn) {
    for (auto [car, aside] : {std::pair("wick", 0.f), {"wick", -1.2f}, {"tessen", 0.8f}, {"tessen", 1.5f}, {"umbrel", -1.2f}}) {
        SCOPED_TRACE(Format("{0}, {1} m aside", car, aside));
        Start("FreeRide", {.car = car});
        const Ref<Transform> victim = NextCarAhead();
        const Vector3 road = victim->Forward();
        Throw(victim->ToWorld({aside, 0.02f, -12}), victim->Rotation(), road * 250);
        EXPECT_FALSE(RunUntil([] { return Tilt() > 25; }, 1));
        EXPECT_LT(PlayerVariables().speed->Value, 215) << "it has not hit";
        EXPECT_LT(SecondsUntilItRacesOn(road), 4.5);  // some hits turn it across the road
    }
}

}  // namespace
