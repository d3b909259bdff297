// The navigation driver, the trailer and replays, at work in the scene Extras; and what leans, teleports and is touched.
#include "engine/input/device.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/storage/files.h"
#include "vehicle/core/records.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/settings.h"
#include "vehicle/extras/ai.h"
#include "vehicle/extras/body_tilt.h"
#include "vehicle/extras/mobile_inputs.h"
#include "vehicle/extras/obstacle_avoidance.h"
#include "vehicle/extras/recorder.h"
#include "vehicle/extras/trailer.h"
#include "vehicle/extras/transport_triggers.h"
#include "vehicle/extras/waypoints.h"
#include "vehicle/test_car.h"

namespace {

using Behaviour = Torvex_AI::BehaviourType;

// The car is the Tug, driven through Hold, and the robot is the car that the navigation driver
// steers. The set-up goes straight to EngineTest, because both cars come with the scene instead of
// being spawned. The five frames let the scene settle before a test touches it.
struct YardTest : DriveTest {
    void SetUp() override {
        EngineTest::SetUp();
        yard = Scenes::LoadNow("Extras", SceneMode::Additive);
        car = Scenes::FindObject("Tug")->Get<Torvex_CarController>();
        driver = New<Torvex_Inputs>();
        ai = Scenes::FindFirst<Torvex_AI>();
        robot = ai->CarController();
        RunFrames(5);
    }
    // Recordings are removed from the disk and from the list in memory, because the replay test
    // counts both and expects its file to get the number 1. This comes before the engine is taken
    // down.
    void TearDown() override {
        Scenes::Unload(yard);
        Files::Delete(Torvex_RecordIO::Dir());
        Torvex_Records::Instance()->records.clear();
        DriveTest::TearDown();
    }
    void SendTo(Vector3 place) {
        ai->behaviour = Behaviour::ChaseTarget;
        ai->target = SceneObject::Make("Goal")->transform;
        ai->target->SetPosition(place);
    }
    // Until returns the seconds it took, or the limit if the condition did not come true, so less
    // than 30 means that the robot came within 4 of its target.
    bool Arrives() {
        return Until([&] { return Distance(robot->transform->Position(), ai->target->Position()) < 4; }, 30) < 30;
    }

    Ref<Scene> yard;
    Ref<Torvex_AI> ai;
    Ref<Torvex_CarController> robot;
};

TEST_F(YardTest, AWayLeadsRoundWhatIsInIt) {
    const List<Vector3> way = NavMesh::Under({})->FindPath({1, 0, 0}, {1, 0, 40});
    ASSERT_GE(way.size(), 4u);
    // The first and last points lie on the straight line at x = 1 and are left out. Those between
    // have to pass the obstacle at about 14 to either side.
    for (int i = 1; i + 1 < way.Count(); ++i) EXPECT_NEAR(std::abs(way[i].x), 14, 1.5f);
    EXPECT_LT(Distance(way.back(), {1, 0, 40}), 0.3f);
    EXPECT_FALSE(NavMesh::Under({500, 0, 0}));
}

TEST_F(YardTest, TheDriverLapsAndIsSlowInTheBrakeZone) {
    float fastest = 0, fastestInZone = 0;
    // The way has six points, 0 to 5, so this is a whole lap and the step from 5 back to 0. The
    // speeds are gathered inside the condition, which is evaluated again and again while the car
    // drives. In the brake zone just the part beyond x = 10 counts.
    for (int next : {1, 2, 3, 4, 5, 0, 1})
        ASSERT_LT(Until([&] {
                      fastest = std::max(fastest, robot->speed);
                      if (ai->currentBrakeZone && robot->transform->Position().x > 10)
                          fastestInZone = std::max(fastestInZone, robot->speed);
                      return ai->currentWaypointIndex == next;
                  }),
                  15)
            << next;
    EXPECT_GT(fastest, 45);
    EXPECT_NEAR(fastestInZone, 25, 8);
}

TEST_F(YardTest, ItStopsAtTheEndAndHandsTheCarBack) {
    ai->stopAtEnd = true;
    // With so wide a reach every waypoint counts as reached, and the driver runs through to the
    // last one, number 5, and stays there.
    ai->waypointReachThreshold = 1000;
    RunSeconds(2);
    EXPECT_EQ(ai->currentWaypointIndex, 5);
    EXPECT_LT(robot->absoluteSpeed(), 1);
    ai->stopAtEnd = false;
    RunFrames(5);  // all waypoints are reached at once, and the step ends all the same

    // Switching the driver off and on makes it take over the car's present settings anew. Counter
    // steering is off while it drives, and has to be on again once it has let go.
    for (bool on : {false, true}) ai->SetEnabled(on);  // the handling preset came after it
    EXPECT_FALSE(robot->Inputs()->counterSteering);
    ai->SetEnabled(false);
    EXPECT_TRUE(robot->IsControllableByPlayer() && robot->Inputs()->counterSteering && !robot->Inputs()->overridePlayerInputs);
    EXPECT_LT(robot->FrontAxle()->steerSpeed, 10);
}

// The straight line from z = -20 to z = 60 leads through the place that the path in the first test
// goes round, so the robot cannot arrive by heading directly for its target.
TEST_F(YardTest, ItChasesRoundTheShed) {
    robot->transform->SetPosition({2, 0, -20});
    SendTo({2, 0, 60});
    EXPECT_TRUE(Arrives());
}

TEST_F(YardTest, ItSteersAwayFromWhatItIsAboutToHit) {
    const Ref<SceneObject> crate = SceneObject::Make("Crate");
    crate->layer = robot->object->layer;
    // The crate stands 0.8 to the positive side of the robot's line at x = -40, so steering away
    // from it means a negative input.
    crate->transform->SetPosition({-39.2f, 0.5f, 5});
    crate->Add<BoxCollider>();
    SendTo({-40, 0, 60});
    const auto avoidance = ai->Get<Torvex_AIDynamicObstacleAvoidance>();
    ASSERT_LT(Until([&] { return avoidance->steerInput < -0.1f; }), 10);
    EXPECT_GT(avoidance->brakeInput, 0);
    EXPECT_FALSE(avoidance->highestRisk.canSafelyPass);
    EXPECT_TRUE(Arrives());
}

TEST_F(YardTest, ItBacksOutWhenItIsStuck) {
    const Ref<SceneObject> wall = SceneObject::Make("Wall");
    // The wall is 30 wide and lies across the robot's way. The signed speed shows both halves of
    // the manoeuvre: first backwards, below -3, then forwards again, above 3.
    wall->transform->SetPosition({-40, 1, -7.2f});
    wall->Add<BoxCollider>()->SetSize({30, 2, 1});
    EXPECT_LT(Until([&] { return robot->speed < -3; }), 6);
    EXPECT_LT(Until([&] { return robot->speed > 3; }), 6);
}

TEST_F(YardTest, SmoothingMakesALoopThroughTheOldPoints) {
    Torvex_AIWaypointsContainer& loop = *ai->waypointsContainer;
    loop.SmoothWaypoints();
    // The physics has to learn of the changed transforms before the waypoints are set above the
    // ground.
    Physics::SyncTransforms();
    loop.PlaceWaypointsAboveGround();
    // Each of the six stretches becomes five points, the one from the last waypoint back to the
    // first included. The old waypoint 1 is therefore number 5 now, and must still be in its old
    // place.
    ASSERT_EQ(loop.transform->ChildCount(), 30);
    EXPECT_EQ(loop.waypoints[5]->object->name, "Torvex_Waypoint_5");
    EXPECT_LT(Distance(loop.waypoints[5]->transform->Position(), {-25, 1, 50}), 0.01f);
}

TEST_F(YardTest, ACarBacksIntoTheTrailerAndTowsIt) {
    // The robot is halted, so that it does not get in the way.
    ai->Stop();
    const auto trailer = Scenes::FindFirst<Torvex_TrailerController>();
    const auto apart = [&] { return Distance(trailer->transform->Position(), car->transform->Position()); };
    RunSeconds(1);
    Hold(0, 0.8f);
    ASSERT_LT(Until([&] { return trailer->attached; }), 8);
    EXPECT_EQ(car->ConnectedTrailer(), trailer);
    EXPECT_FALSE(trailer->legs->IsActive());
    Hold(0.5f, 0, -0.3f);
    RunSeconds(6);
    EXPECT_GT(trailer->Rigid()->Velocity().Length(), 4);
    EXPECT_NEAR(apart(), 4.9f, 0.4f);
    EXPECT_GT(trailer->transform->Up().y, 0.97f);

    // The throttle is still held, so the car drives off once the trailer is loose. The hitch is
    // then touched by hand a few frames later, when it must refuse; otherwise it would catch the
    // trailer again at the moment of letting go.
    trailer->DetachTrailer();
    RunFrames(3);
    const Ref<Torvex_TrailerAttacher> hitch = car->GetInChildren<Torvex_TrailerAttacher>();
    hitch->OnTriggerEnter(*trailer->GetInChildren<Torvex_TrailerAttacher>()->Get<Collider>());
    EXPECT_FALSE(hitch->attachedTrailer) << "too soon";
    RunSeconds(2);
    EXPECT_FALSE(car->ConnectedTrailer());
    EXPECT_GT(apart(), 8);
}

TEST_F(YardTest, AReplayFromItsFileEndsWhereTheDriveDid) {
    Torvex_Recorder& recorder = *car->Get<Torvex_Recorder>();
    // The slash cannot stand in a file name and becomes an underscore. The first file takes the
    // number 0, so the recording has to become 1. That file has no transforms and the other one
    // breaks off in the middle, so neither may turn up among the records.
    car->object->name = "Car/1";
    Files::Write(Torvex_RecordIO::Dir() + "/0_Car_1.json", R"({"inputs":[{}],"transforms":[],"rigids":[]})");
    Files::Write(Torvex_RecordIO::Dir() + "/torn.json", R"({"inputs":[)");
    Hold(1, 0, 0.3f);
    // Record is a switch: the first call starts the recording, the second ends it.
    recorder.Record();
    RunSeconds(3);
    recorder.Record();
    const Vector3 end = car->transform->Position();

    const Json file = Json::Parse(*Files::Read(Torvex_RecordIO::Dir() + "/1_Car_1.json"));
    // Three seconds at 50 steps a second give 150 entries.
    EXPECT_NEAR(file["rigids"].Items().size(), 150, 1);
    EXPECT_EQ(file["inputs"].Items().back()["gearState"].AsInteger(), 3);
    EXPECT_TRUE(file["transforms"].Items()[0]["rotation"].Has("w"));
    // With one record known, reading the disk must not add it a second time. With none known, it
    // has to come back from its file, and this is the one played below.
    for (int known : {1, 0}) {
        Torvex_Records::Instance()->records.resize(known);
        Torvex_Records::diskRecordsMerged = false;
        ASSERT_EQ(Torvex_Records::Instance()->records.size(), 1u);
    }

    recorder.Play(Torvex_Records::Instance()->records[0]);
    // The replay takes as long as the recording did, and then gives gears and inputs back to the
    // driver.
    EXPECT_NEAR(Until([&] { return recorder.mode == Torvex_Recorder::RecorderMode::Neutral; }), 3, 0.1);
    EXPECT_LT(Distance(car->transform->Position(), end), 1);
    EXPECT_FALSE(car->Gearbox()->overrideGear || car->Inputs()->overridePlayerInputs);
}

TEST_F(DriveTest, TheBodyLeansAndItsCollidersStayLevel) {
    Spawn("TrackCoupe");
    const auto tilt = SceneObject::Make("Tilt", car->transform)->Add<Torvex_BodyTilt>();
    const Ref<Transform> body = car->transform->Find("Body");
    // The empty entry has to be passed over.
    tilt->tiltTargets = {nullptr, body};
    Hold(0.4f, 0, 0.6f);
    RunSeconds(5);
    // The body hangs on a pivot that leans by 3.75 degrees for each radian per second of turning,
    // so 0.8 gives 3 degrees. Its collider has moved to an object under the tilt, with its size
    // unchanged, so that it does not lean too.
    EXPECT_NEAR(body->Parent()->LocalAngles().z, car->Rigid()->AngularVelocity().y * 3.75f, 0.2f);
    EXPECT_FALSE(body->Get<Collider>());
    EXPECT_EQ(tilt->transform->Find("Body_Colliders/Body_Collider")->Get<BoxCollider>()->Size().z, 4.4f);
}

TEST_F(DriveTest, ATriggerPutsTheCarElsewhere) {
    Spawn("TrackCoupe");
    const Ref<SceneObject> gate = SceneObject::Make("Gate"), exit = SceneObject::Make("Exit");
    gate->transform->SetPosition({0, 0.5f, 8});
    gate->Add<BoxCollider>()->SetTrigger(true);
    // The exit faces along x. As resetRotation is off, the car must still face along z when it
    // gets there.
    exit->transform->SetPose({300, 0, 0}, Quaternion::Euler(0, 90, 0));
    const auto transport = gate->Add<Torvex_TransportOnTrigger>();
    transport->transportToHere = exit->transform;
    transport->resetRotation = false;
    Hold(1);
    EXPECT_LT(Until([&] { return car->transform->Position().x > 299; }), 5);
    EXPECT_GT(car->transform->Forward().z, 0.99f);
}

TEST_F(DriveTest, TouchControlsAreShownAndSummedUp) {
    Spawn("TrackCoupe");
    const auto mobile = SceneObject::Make("Mobile")->Add<Torvex_MobileInputs>();
    Torvex_Settings& settings = *Torvex_Shared::TorvexSettings();
    settings.mobileControllerEnabled = true;
    LogCapture log;
    // There is no canvas yet, which is reported once and not in each frame.
    RunFrames(3);
    EXPECT_EQ(log.messages.size(), 1u);

    mobile->mobileCanvas = SceneObject::Make("Canvas");
    const auto widget = [&] { return SceneObject::Make("Widget", mobile->mobileCanvas->transform); };
    for (auto* button : {&mobile->left, &mobile->right, &mobile->nos}) *button = widget()->Add<Torvex_UIController>();
    mobile->steeringWheel = widget()->Add<Torvex_UI_SteeringWheelController>();
    RunFrames(1);
    PointerEvent finger{.position = {250, 0}, .pressPosition = {200, 0}};
    mobile->right->OnPointerDown(finger);
    mobile->nos->OnPointerDown(finger);
    mobile->steeringWheel->OnDrag(finger);
    // The finger has moved 50 to the side since it was pressed, which is half of the wheel's
    // range.
    EXPECT_EQ(mobile->steeringWheel->input, 0.5f);
    RunFrames(3);
    // The button gives 1 and the wheel was dragged to 0.5, yet the steering stays at 1. No
    // throttle widget exists here; holding the nitro button is enough to bring the throttle to 1.
    EXPECT_EQ(std::tuple(mobile->steerInput, mobile->throttleInput, car->Inputs()->nosInput), std::tuple(1.f, 1.f, 1.f));
    EXPECT_TRUE(mobile->left->IsObjectActive() && !mobile->steeringWheel->IsObjectActive());

    mobile->steeringWheel->OnEndDrag(finger);  // the button is hidden while it is held
    settings.mobileController = Torvex_Settings::MobileController::Gyro;
    // The tilt of 0.3 is multiplied by 2.5. The hidden button must no longer add its 1.
    InputDevices::Move("<Accelerometer>/acceleration", Vector3{0.3f, 0, 0});
    RunFrames(2);
    EXPECT_FLOAT_EQ(mobile->steerInput, 0.75f);
    InputDevices::Remove(InputDevices::Current("Accelerometer"));

    Torvex_Shared::TorvexSceneManager()->disableUIWhenNoPlayerVehicle = true;
    car->canControl = false;
    RunFrames(1);
    EXPECT_FALSE(mobile->mobileCanvas->IsActive());
}

}  // namespace
