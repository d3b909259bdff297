/*
 * Checks what stands above a single car: the manager that lists the cars and holds the player's,
 * the static Torvex calls that spawn, move and set up a car, the bounds and joint helpers, and the
 * runtime copy of the settings. A car from Make stays out of the manager until its object is set
 * active, so a test can still alter it or take parts away first. Registration shows at once in the
 * manager's fields, while control and the change event are checked after frames have run. Calls
 * that lack their target must end in one log message.
 */
#include "engine/assets/asset.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/changeable_wheels.h"
#include "vehicle/core/events.h"
#include "vehicle/core/joint.h"
#include "vehicle/core/settings.h"
#include "vehicle/core/torvex.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/extras/trailer.h"
#include "vehicle/floating_car.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class VehicleSceneTest : public FloatingCarTest {
protected:
    // Asks for the instance on each call and keeps no reference, so a test that destroys the
    // manager can go on using this afterwards.
    Torvex_SceneManager& manager() { return *Torvex_SceneManager::Instance(); }
};

TEST_F(VehicleSceneTest, MakesOneManager) {
    const Ref<Torvex_SceneManager> first = Torvex_SceneManager::Instance();
    EXPECT_EQ(Torvex_SceneManager::Instance(), first);
    EXPECT_EQ(first->object->name, "Torvex_SceneManager");
    EXPECT_EQ(Scenes::FindAll<Torvex_SceneManager>().size(), 1u);
}

TEST_F(VehicleSceneTest, KnowsThePlayersCar) {
    std::vector<std::string> changes;
    // A null car reaches the handler when the player's car is deregistered; it is noted as "none".
    Handler<Torvex_Events::Car> hear([&](Torvex_Events::Car car) { changes.push_back(car ? car->object->name : "none"); });
    Torvex_Events::OnVehicleChangedToVehicle += hear;

    Ref<Torvex_CarController> first = Make("First"), second = Make("Second"), rival = Make("Rival");
    // This car is activated last and would otherwise take the player's place from the second one.
    // It must still be listed among all vehicles.
    rival->neverAutoRegister = true;
    for (const auto& one : {first, second, rival}) one->object->SetActive(true);
    EXPECT_EQ(manager().activePlayerVehicle, second);
    EXPECT_THAT(manager().allVehicles, ElementsAre(first, second, rival));
    RunFrames(2);
    manager().DeRegisterPlayer();
    RunFrames(2);
    EXPECT_FALSE(second->canControl);
    manager().RegisterPlayer(second, true);
    RunFrames(2);
    EXPECT_TRUE(second->canControl);
    // The first car was the player's for a moment, before any frame ran, and is not reported: the
    // event tells of the car found when frames run, not of each registration.
    EXPECT_THAT(changes, ElementsAre("Second", "none", "Second"));

    // No frame runs before the next check, so a deactivated car has to leave the list immediately.
    first->object->SetActive(false);
    EXPECT_THAT(manager().allVehicles, ElementsAre(second, rival));
    // The handler refers to the local list and the event is static, so it must be taken off before
    // the list goes out of scope.
    Torvex_Events::OnVehicleChangedToVehicle -= hear;
}

TEST_F(VehicleSceneTest, ComesWithTheFirstCar) {
    // With the old manager gone, the spawned car has to end up as the player's without the test
    // registering it.
    DestroyNow(Ref<Object>(manager().object));
    Spawn();
    EXPECT_EQ(manager().activePlayerVehicle, car);
}

TEST_F(VehicleSceneTest, SpawnsCarsForWhomTheyAre) {
    const Ref<Torvex_CarController> pattern = Make();
    // The three flags are given all false here and all true below. The test therefore covers both
    // ends, but does not tell which flag causes which effect.
    const Ref<Torvex_CarController> rival = Torvex::SpawnDravik(pattern, {5, 0, 0}, {}, false, false, false);
    EXPECT_FALSE(manager().activePlayerVehicle);
    EXPECT_FALSE(rival->canControl || rival->Engine()->engineRunning);
    EXPECT_EQ(rival->transform->Position(), Vector3(5, 0, 0));
    const Ref<Torvex_CarController> own = Torvex::SpawnDravik(pattern, {}, {}, true, true, true);
    EXPECT_EQ(manager().activePlayerVehicle, own);
    EXPECT_TRUE(own->canControl && own->Engine()->engineRunning);
    EXPECT_EQ(own->FrontAxle()->object->transform->Root(), own->transform);  // the copy's own parts
}

TEST_F(VehicleSceneTest, TransportsCarsAtRestOrInMotion) {
    Spawn();
    RunFrames();
    Move({0, 0, 30}, {0, 2, 0});
    // Gives the wheel a spin, so that the later check for zero rpm has something to clear.
    car->AllWheelColliders()[0]->WheelCollider()->SetRotationSpeed(1000);
    // With false the car keeps its velocity, and keeps it in world space: it is turned by 90
    // degrees but still moves along z.
    Torvex::Transport(car, {100, 2, 50}, Quaternion::Euler(0, 90, 0), false);
    EXPECT_EQ(car->Rigid()->Velocity(), Vector3(0, 0, 30));
    // Without a car the call moves the player's one and brings it to rest, wheels included. A yaw
    // of 90 degrees turns forward from +z to +x, hence the check on x.
    Torvex::Transport({10, 1, 5}, Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(car->transform->Position(), Vector3(10, 1, 5));
    EXPECT_NEAR(car->transform->Forward().x, 1, 1e-5f);
    EXPECT_EQ(car->Rigid()->Velocity(), Vector3());
    EXPECT_EQ(car->Rigid()->AngularVelocity(), Vector3());
    EXPECT_EQ(car->AllWheelColliders()[0]->WheelCollider()->Rpm(), 0);

    car->Rigid()->SetKinematic(true);  // it is put there: it doesn't sweep away what stands between
    // The jumps cover 490 m along x and then 900 m along z. A body swept over such a distance
    // would show a velocity in the following frames, so zero is expected with either value of
    // atRest.
    for (const bool atRest : {true, false}) {
        Torvex::Transport(car, {500, 1, atRest ? 0.f : 900.f}, {}, atRest);
        RunFrames(2);
        EXPECT_EQ(car->Rigid()->Velocity(), Vector3());
    }
}

TEST_F(VehicleSceneTest, TakesTheTrailerAlong) {
    Spawn();
    Ref<SceneObject> object = SceneObject::Make("Caravan");
    object->Add<RigidBody>()->SetUsesGravity(false);
    object->Add<ConfigurableJoint>();
    const auto caravan = object->Add<Torvex_TrailerController>();
    Part<Torvex_TrailerAttacher>(*car->object);
    caravan->AttachTrailer(car);
    caravan->attached = true;  // as the next step would find
    car->transform->SetRotation(Quaternion::Euler(0, 90, 0));
    object->transform->SetPose({-4, 0, 0}, Quaternion::Euler(0, 80, 0));  // 4 m behind, a little turned
    // The trailer keeps its pose relative to the car. The car faced +x with the trailer 4 m behind
    // and turned by 80 - 90 = -10 degrees; now it faces +z, so the trailer belongs at z = -4 with
    // a yaw of 350.
    Torvex::Transport({100, 0, 0}, {});
    EXPECT_NEAR(Distance(object->transform->Position(), {100, 0, -4}), 0, 1e-4f);
    EXPECT_NEAR(object->transform->Rotation().EulerAngles().y, 350, 0.01f);

    // Once detached, the trailer must stay at x = 100 while the car goes back to the origin.
    caravan->DetachTrailer();
    Torvex::Transport({0, 0, 0}, {});
    EXPECT_NEAR(object->transform->Position().x, 100, 1e-4f);
}

TEST_F(VehicleSceneTest, ReadsTerrains) {
    LogCapture log;
    SceneObject::Make("Hole")->Add<Terrain>();
    Ref<TerrainData> data = New<TerrainData>();
    data->alphamapWidth = 2, data->alphamapHeight = 1;
    // The weights of one cell lie side by side: four values over 2 x 1 cells make two textures.
    // Weight(1, 0, 1) is the second texture of the second cell, so index 1 * 2 + 1 = 3, which
    // holds 0.75.
    data->alphamap = {0, 1, 0.25f, 0.75f};
    SceneObject::Make("Meadow")->Add<Terrain>()->terrainData = data;
    RunFrames(6);
    EXPECT_TRUE(log.Has("Terrain data of the Hole is missing! Check the terrain data..."));
    ASSERT_TRUE(manager().terrainsInitialized);
    // The terrain without data is reported and left out of the list, so the meadow is at index 0.
    ASSERT_EQ(manager().terrains.size(), 1u);
    EXPECT_EQ(manager().terrains[0].mNumTextures, 2);
    EXPECT_EQ(manager().terrains[0].Weight(1, 0, 1), 0.75f);
}

TEST_F(VehicleSceneTest, LearnsWhetherOtherCoresHelp) {
    RunSeconds(1.2);
    EXPECT_TRUE(Torvex_SceneManager::multithreadingSupported);
}

// --- how large and how tied ---

TEST_F(VehicleSceneTest, MeasuresWhatIsSeenOfACar) {
    car = Make();
    EXPECT_EQ(Torvex_GetBounds::GetBoundsCenter(*car->transform), Vector3());
    // Along x the boxes cover -1.5 to -0.5 and 1 to 3. Half of the whole 4.5 is the extent 2.25,
    // and the middle is 0.75, which the yaw of 90 degrees carries to z = -0.75.
    for (auto [x, size] : {std::pair(-1.f, 1.f), {2.f, 2.f}}) {
        Ref<SceneObject> box = Clone(Assets::Load<SceneObject>("Box"), car->transform);
        box->transform->SetLocalPosition({x, 0, 0});
        box->transform->SetLocalScale(Vector3::One() * size);
    }
    car->transform->SetRotation(Quaternion::Euler(0, 90, 0));
    car->object->SetActive(true);
    EXPECT_NEAR(Torvex_GetBounds::MaxBoundsExtent(*car->transform), 2.25f, 1e-4f);  // from -1.5 to 3
    EXPECT_NEAR(Distance(car->CenterPosition(), {0, 0, -0.75f}), 0, 1e-4f);
    car->transform->SetPosition({0, 0, 10});
    EXPECT_NEAR(Distance(car->CenterPosition(), {0, 0, 9.25f}), 0, 1e-4f);  // it goes with the car
}

TEST_F(VehicleSceneTest, PutsAJointBackAsItWas) {
    Spawn();
    Ref<SceneObject> door = SceneObject::Make("Door", car->transform);
    door->transform->SetLocalPosition({1, 0.5f, 0});
    door->Add<RigidBody>();
    const Ref<ConfigurableJoint> joint = door->Add<ConfigurableJoint>();
    joint->connectedBody = car->Rigid();
    joint->angularYMotion = JointMotion::Limited;
    joint->angularYLimit.limit = 70;
    Torvex_Joint whole;
    // Taken while the door still hangs as it should, since this record is the source of all that
    // SetProperties puts back.
    whole.GetProperties(*joint);

    Torvex_Joint::LoosePart(*joint);
    // Body, limit, parent and position are each changed by hand, so a restore that handled the
    // joint but forgot the door's place would show.
    joint->connectedBody = nullptr;
    joint->angularYLimit.limit = 0;
    door->transform->SetParent(nullptr);
    door->transform->SetPosition({50, 0, 0});
    whole.SetProperties(*joint);
    EXPECT_EQ(door->transform->Parent(), car->transform);
    EXPECT_EQ(door->transform->LocalPosition(), Vector3(1, 0.5f, 0));
    EXPECT_EQ(joint->connectedBody, car->Rigid());
    EXPECT_EQ(joint->angularYMotion, JointMotion::Limited);
    EXPECT_EQ(joint->angularYLimit.limit, 70);
}

// --- settings ---

TEST_F(VehicleSceneTest, ChangesOnlyACopyOfTheSettings) {
    const Ref<Torvex_ChangableWheels> asset = Torvex_ChangableWheels::Instance();
    // Both calls must return the same copy, or the new size of 3 would be lost between them. The
    // asset keeps its 2 wheels.
    Torvex_RuntimeSettings::TorvexChangableWheelsInstance()->wheels.resize(3);
    EXPECT_EQ(Torvex_RuntimeSettings::TorvexChangableWheelsInstance()->wheels.size(), 3u);
    EXPECT_EQ(asset->wheels.size(), 2u);
    // Dropping the copy makes the next call start from the asset again.
    Torvex_RuntimeSettings::Clear();
    EXPECT_EQ(Torvex_RuntimeSettings::TorvexChangableWheelsInstance()->wheels.size(), 2u);
}

// --- who asks for something that isn't there ---

TEST_F(VehicleSceneTest, WarnsOnceAboutWhatIsMissing) {
    const Ref<Torvex_CarController> whole = Make("Whole"), bare = Make("Bare");
    // The parts sit on objects of their own, so they can be destroyed while the car itself
    // remains.
    DestroyNow(Ref<Object>(bare->Gearbox()->object));
    DestroyNow(Ref<Object>(bare->Inputs()->object));
    DestroyNow(Ref<Object>(bare->OtherAddonsManager()->object));
    const Ref<Torvex_CarController> none;
    struct Case {
        std::function<void()> call;
        std::string message;
    };
    // Neither car was activated, so Repair without an argument finds no player's car and reports a
    // null target.
    const Case cases[] = {
        {[&] { Torvex::SetControl(none, true); }, "Torvex.SetControl skipped: target vehicle is null."},
        {[&] { Torvex::Transport(none, {}, {}); }, "Torvex.Transport skipped: target vehicle is null."},
        {[&] { Torvex::Repair(); }, "Torvex.Repair skipped: target vehicle is null."},
        {[&] { Torvex::Repair(whole); }, "Torvex.Repair skipped: no Damage on 'Whole'."},
        {[&] { Torvex::SetAutomaticGear(bare, true); }, "Torvex.SetAutomaticGear skipped: no Gearbox on 'Bare'."},
        {[&] { Torvex::SetCruiseControl(bare, true, 90); }, "Torvex.SetCruiseControl skipped: no Inputs on 'Bare'."},
        {[&] { Torvex::StartStopRecord(bare); }, "Torvex.StartStopRecord skipped: no OtherAddonsManager on 'Bare'."},
        {[&] { Torvex::StartStopReplay(whole); }, "Torvex.StartStopReplay skipped: no Recorder on 'Whole'."},
        {[&] { Torvex::SetBehavior("Nobody"); }, "Behavior preset 'Nobody' not found."},
        {[&] { Torvex::SpawnDravik(none, {}, {}, true, true, true); }, "Torvex: vehiclePrefab is null! Cannot spawn."},
    };
    for (const Case& one : cases) {
        // A fresh capture for each case makes the check exact: one message, and none carried over
        // from the case before.
        LogCapture log;
        one.call();
        EXPECT_THAT(log.messages, ElementsAre(one.message));
    }
    LogCapture log;
    Torvex::SetAutomaticGear(whole, false);
    EXPECT_EQ(whole->Gearbox()->transmissionType, TransmissionType::Manual);
    // The car had no Damage in the cases above. Now that it has one, the same Repair call sets the
    // flag and logs nothing.
    const Ref<Torvex_Damage> wreck = Part<Torvex_Damage>(*whole->object);
    Torvex::Repair(whole);
    EXPECT_TRUE(wreck->repairNow);
    Torvex::CleanSkidmarks();  // nothing draws any
    EXPECT_FALSE(Torvex::TriggerCrashCam());
    EXPECT_THAT(log.messages, IsEmpty());
}

}  // namespace
