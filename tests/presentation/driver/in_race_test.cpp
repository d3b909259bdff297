// Who sits in the cars of a real race, and what the player sees from his seat.
#include "career/catalogue/driver.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/driver_characters.h"
#include "cars/catalogue/profile_avatars.h"
#include "engine/animation/humanoid_rig.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/time/clock.h"
#include "engine/ui/world_text.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "models/car_body_mesh.h"
#include "models/driving_position.h"
#include "presentation/car_references.h"
#include "presentation/driver/ai_driver.h"
#include "presentation/driver/cockpit.h"
#include "presentation/driver/driver_character_loader.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/driver/driver_visibility.h"
#include "presentation/driver/player_driver.h"
#include "presentation/driver/rig/player_driver_ik.h"
#include "presentation/driver/steering_wheel.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

class DriversInRaceTest : public RaceTest {
protected:
    static CarReferenceHolderOnCarPrefab& Car() { return *Player()->Get<CarReferenceHolderOnCarPrefab>(); }
    static PlayerDriver& Own() { return *Player()->GetInChildren<PlayerDriver>(); }
    // The first entry of hiddenInCockpit speaks for the whole list, so a driver must already sit
    // in the car and the list must not be empty.
    static bool HasHead() { return Own().Driver()->Get<DriverVisibility>()->hiddenInCockpit[0]->IsEnabled(); }
    // Driver assets carry the prefix "Driver ", so "Wasp" loads "Driver Wasp"; log messages show
    // that full name.
    static Ref<DriverCharacter_SO> Named(const std::string& name) { return Assets::Load<DriverCharacter_SO>("Driver " + name); }
};

TEST_F(DriversInRaceTest, EverybodyHasADriverAndThePlayersIsThatOfHisAvatar) {
    const Ref<AllUserProfileAvatars_SO> avatars = AllUserProfileAvatars_SO::Instance();
    // The avatar is made active before Start, because the driver's character is settled while the
    // race is being set up.
    avatars->SetActive(avatars->GetItemByIdOrDefault("1"));
    Start("ch1_career/3", {.traffic = false});
    EXPECT_EQ(Own().Character, Named("Wasp"));
    const auto figureOf = [](int rival) {
        return Opponent(rival)->GetInChildren<DriverSeat>()->transform->Child(0)->object->name;
    };
    // Rivals may share a figure; the set only has to hold more than one name. The extra
    // parentheses keep the commas inside the braces from splitting the macro's arguments.
    EXPECT_GT((std::set{figureOf(0), figureOf(1), figureOf(2), figureOf(3)}.size()), 1u);
    for (const Ref<Transform>& car : {Player(), Opponent(0), Opponent(3)}) {
        const Transform& seat = *car->GetInChildren<DriverSeat>()->transform;
        // A second child would mean that an earlier figure was left in the seat. This is an ASSERT
        // because Child(0) is used right after it.
        ASSERT_EQ(seat.ChildCount(), 1);
        EXPECT_LT(seat.Child(0)->LocalPosition().Length(), 1e-3);
        EXPECT_EQ(seat.GetInChildren<Renderer>()->object->layer, car->object->layer);
    }
}

TEST_F(DriversInRaceTest, InTheCockpitTheHeadGivesWayTheInstrumentsWorkAndAHandShifts) {
    GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->preferredRaceCameraMode->Value =
        static_cast<int>(RaceCameraMode::Cockpit);
    // Choose and Load are called separately instead of Start, so that the frames before and during
    // the intro can be looked at. The camera mode is stored beforehand, so the race already begins
    // with it.
    Choose("ch1_career/3", {.traffic = false});
    Load({.traffic = false});
    RunFrames(3);
    EXPECT_TRUE(Own().Driver()->IsCalibrated()) << "before the camera comes near";
    RunSeconds(2);
    EXPECT_TRUE(HasHead()) << "the intro films from outside";
    RunIntro();
    EXPECT_FALSE(HasHead());
    // Waits up to ten seconds for a gear change in which the hand has reached the holding phase.
    // No frame runs between this and the readings below, so the display and the variables belong
    // to the same moment.
    ASSERT_TRUE(RunUntil([] { return Own().Driver()->ShiftPhase() == GearShiftPhase::Holding; }, 10));

    const CockpitDisplay& display = *Car().cockpit->GetInChildren<CockpitDisplay>();
    const float kmh = PlayerVariables().speed->Value;
    EXPECT_EQ(display.gear->Text(), std::to_string(PlayerVariables().gear->Value));
    EXPECT_NEAR(std::stof(display.speed->Text()), kmh, 1.5);
    // The needle turns 270 degrees over 400 km/h and starts at 135: at 100 km/h it stands at 67.5,
    // at 200 at 0 and at 400 at -135.
    EXPECT_NEAR(display.transform->Find("Speedometer/Needle")->LocalAngles().z, 135 - kmh * 270 / 400, 2);

    // The override works within the call, since no frame runs before the head is checked. The pop
    // names the same mode as the push, and after it the cockpit view hides the head again.
    Car().raceCameraDirector->PushOverride(RaceCameraOverrideMode::LookBack, true);
    EXPECT_TRUE(HasHead());
    EXPECT_FALSE(Car().cockpit->IsActive());
    Car().raceCameraDirector->PopOverride(RaceCameraOverrideMode::LookBack, true);
    EXPECT_FALSE(HasHead());
    // Switching the component off while the cockpit camera is still on has to give the head back,
    // or the figure would stay headless.
    Own().OnDisableInit();
    EXPECT_TRUE(HasHead());
}

TEST_F(DriversInRaceTest, TheArmsWorkAlsoWhenTheCarGoesMetresInAFrame) {
    Start("ch1_career/3", {.traffic = false});
    Car().raceCameraDirector->SetMode(RaceCameraMode::Cockpit, true);
    RunSeconds(1);
    int passes = 0;
    // Counts the rig's passes. The handler refers to a local variable, and the driver is removed
    // before that variable goes out of scope.
    Own().Driver()->Get<HumanoidRig>()->OnPass += {Own().Driver(), [&passes] { ++passes; }};
    // At 300 km/h, about 83 m/s, a frame of 1/15 s carries the car some 5.6 m. Five such frames
    // must still give exactly five passes. The usual 1/60 s is set again afterwards.
    Clocks::DriveByHand(1 / 15.0);
    Place(Player(), Player()->Position(), Player()->Rotation(), 300);
    RunFrames(5);
    Clocks::DriveByHand(1 / 60.0);
    Own().RemoveDriver();
    EXPECT_EQ(passes, 5);
}

TEST_F(DriversInRaceTest, ACarThatLacksSomethingHasNoDriverAndSaysWhatUnlessItWantsNone) {
    Start("ch1_career/3", {.traffic = false});
    const LogCapture log;
    // Two ways to fail: the first character's address loads a figure without a PlayerDriverIK, the
    // second's address yields no driver prefab at all.
    const Ref<DriverCharacter_SO> armless = New<DriverCharacter_SO>(), unloadable = New<DriverCharacter_SO>();
    armless->name = "Armless";
    armless->playerPrefabRef = Named("Moss")->aiPrefabRef;
    unloadable->name = "Unloadable";
    unloadable->playerPrefabRef = "M_Helmet";

    const Ref<PlayerDriverIK> first = Own().Driver();
    Own().SetCharacter(unloadable);
    EXPECT_TRUE(RunUntil([&] { return log.Has("PlayerDriver: Unloadable prefab'i yuklenemedi."); }, 1));
    // A prefab that can't be loaded leaves the seated driver in place, whereas one that loads but
    // lacks the component costs the car its driver. The order matters, as the first check needs a
    // driver who is still there.
    EXPECT_EQ(Own().Driver(), first);
    Own().SetCharacter(armless);
    EXPECT_TRUE(RunUntil([&] { return log.Has("PlayerDriver: Armless prefab'inda PlayerDriverIK yok."); }, 1));
    EXPECT_FALSE(Own().Driver());

    Own().catalog = nullptr;
    // The round with noDriver set comes first because both share one log: a message from the other
    // round would still be found and spoil the check that nothing was said.
    for (const bool wantsNone : {true, false}) {
        Car().driverSeat->noDriver = wantsNone;
        Own().Init(Player()->Get<CarComponentController>(), true);
        EXPECT_NE(log.Has("icin koltuk / karakter katalogu / direksiyon eksik."), wantsNone);
    }
}

TEST_F(DriversInRaceTest, TheLastCharacterThatIsSetTakesOverTheWheelWhereItIs) {
    Start("ch1_career/3", {.traffic = false});
    const Ref<PlayerDriverIK> first = Own().Driver();
    // Moss is still to be loaded when the default is asked for again. The second later his load
    // has had its time, and the unchanged driver object shows that the newer request won without
    // the seated figure being rebuilt.
    Own().SetCharacter(Named("Moss"));
    Own().SetCharacter(nullptr);  // the default, who sits there
    // Holds the wheel at a known angle, which the successor must take over to within 5 degrees
    // instead of starting from the middle.
    first->AngleOverride = 100;
    RunSeconds(1);
    ASSERT_EQ(Own().Driver(), first);

    Own().SetCharacter(Named("Ember"));
    Own().SetCharacter(Named("Glacier"));
    ASSERT_TRUE(RunUntil([&] { return Own().Driver() != first; }, 1));
    EXPECT_NEAR(Own().Driver()->CurrentWheelAngle(), 100, 5);
    // Leaves a few frames for the change to finish. One child in the seat then means that neither
    // the old figure nor Ember is left beside Glacier.
    RunFrames(3);
    EXPECT_EQ(Own().Character, Named("Glacier"));
    EXPECT_EQ(Car().driverSeat->transform->ChildCount(), 1);

    const LogCapture log;
    // A character without a player prefab is refused inside the call itself, so no frame is
    // needed, and the previous character stays.
    Own().SetCharacter(New<DriverCharacter_SO>());
    EXPECT_TRUE(log.Has("icin karakterin oyuncu prefab'i yok."));
    EXPECT_EQ(Own().Character, Named("Glacier"));
}

TEST_F(DriversInRaceTest, AWheelWithoutADriverFollowsTheSteering) {
    Start("ch1_career/3", {.traffic = false});
    Own().RemoveDriver();
    const Quaternion before = Car().steeringWheel->LocalRotation();
    const Ref<SteeringWheelVisual> visual = Player()->object->Add<SteeringWheelVisual>();
    // A holder of the test's own, so the steering input is what is written here and not what the
    // race feeds in.
    const Ref<ActiveCarDravikVariablesHolder_SO> variables = New<ActiveCarDravikVariablesHolder_SO>();
    variables->steerInput->Value = 0.2f;
    visual->Init(Player()->Get<CarComponentController>(), true);
    visual->SetActiveCarDravikVariables(variables);
    // The angles are totals from the starting rotation, and the steps add up. The first 1/60 s
    // gives 18 degrees, a rate of 1080 per second; a further 0.1 s is more than the remaining 72
    // need, so the wheel stops at 90, its target for an input of 0.2. Positive steering turns it
    // negatively about z.
    for (const auto& [seconds, angle] : {std::pair(1 / 60.f, 18.f), {0.1f, 90.f}}) {
        visual->UpdateInit(seconds);
        EXPECT_LT(Angle(Car().steeringWheel->LocalRotation(), before * Quaternion::Euler(0, 0, -angle)), 0.2);
    }
}

TEST_F(DriversInRaceTest, ARivalsNameChoosesHisFigureWhichIsLoadedOnce) {
    const List<Ref<DriverCharacter_SO>>& all = AIDriver::Catalog()->characters;
    // The figure is picked by a hash of the name modulo the number of characters; without a driver
    // the hash is this number. The same name therefore gives the same figure as long as the
    // catalogue keeps its size and order.
    const size_t nameless = 2166136261u % all.size();
    EXPECT_EQ(AIDriver::Resolve(nullptr), all[nameless]);
    // Without an AI prefab a character is passed over for the next one, wrapping round at the end
    // of the list. The address is put back because the catalogue is shared: if the name below fell
    // on this entry too, its result would move on by one.
    const std::string address = std::exchange(all[nameless]->aiPrefabRef, "");
    EXPECT_EQ(AIDriver::Resolve(nullptr), all[(nameless + 1) % all.size()]);
    all[nameless]->aiPrefabRef = address;

    const Ref<Driver_SO> driver = New<Driver_SO>();
    driver->driverName = "a";
    EXPECT_EQ(AIDriver::Resolve(driver), all[0xE40C292Cu % all.size()]);
    // A character set on the driver himself goes before the choice by name.
    driver->character = all[0];
    EXPECT_EQ(AIDriver::Resolve(driver), all[0]);

    const Ref<AssetLoad> load = DriverCharacterLoader::LoadAI(all[0]);
    // Asking again for the same AI figure returns the same load, while the player's figure of that
    // character is a load of its own. The reference held here keeps the object readable after
    // ReleaseAll.
    EXPECT_EQ(DriverCharacterLoader::LoadAI(all[0]), load);
    EXPECT_NE(DriverCharacterLoader::Load(all[0]), load);
    DriverCharacterLoader::ReleaseAll();
    EXPECT_EQ(load->GetStatus(), AssetLoad::Status::Released);
}

TEST_F(DriversInRaceTest, ARivalMovesAFewCentimetresTowardsHisWheel) {
    const DriverCharacter_SO& character = *Named("Moss");
    // The wheel is put a given distance beyond the character's grip point. At 0.05 m the figure
    // follows the whole way; at 0.2 m it stops at the limit of 0.06 m. A new seat in each round
    // makes Child(0) that round's figure.
    for (const auto& [away, moved] : {std::pair(0.05f, 0.05f), {0.2f, 0.06f}}) {
        DriverSeat& seat = *SceneObject::Make("Seat")->Add<DriverSeat>();
        AIDriver::Place(character, Assets::Load<SceneObject>(character.aiPrefabRef), seat,
                        character.aiGripCenter + Vector3{0, 0, away}, 0);
        EXPECT_NEAR(seat.transform->Child(0)->LocalPosition().z, moved, 1e-6);
        const LogCapture log;
        AIDriver::Place(character, nullptr, seat, {}, 0);
        EXPECT_TRUE(log.Has("AIDriver: Driver Moss AI prefab'i yuklenemedi."));
    }
}

TEST_F(DriversInRaceTest, InEveryCarTheHelmetStaysUnderTheRoofAndTheEyesLookOverTheSill) {
    // Works on a copy, so that appending the extra cars leaves the database's own list as it is.
    List<Ref<CarDatabase_SO>> cars = AllCarsDatabase_SO::Instance()->items;
    std::ranges::copy(AllCarsDatabase_SO::Instance()->extraCars, std::back_inserter(cars));
    for (const Ref<CarDatabase_SO>& definition : cars) {
        const SceneObject& car = *Assets::Load<SceneObject>(definition->carModelSO->assetReference);
        SCOPED_TRACE(car.name);
        // The body mesh is found by name, so each car here needs one called after its prefab with
        // " Skin LOD1" added.
        const CarBodyMesh& body = *Assets::Load<CarBodyMesh>(car.name + " Skin LOD1");
        const Vector3 eye = car.GetInChildren<DriverSeat>(true)->transform->LocalPosition() + DrivingPosition::kEye;
        // The roof must be more than 13.5 cm above the eye: with the eye at 1.00 m, higher than
        // 1.135 m. Both queries of the mesh take the eye's x negated, so a change of sign must be
        // made in both.
        EXPECT_GT(body.SurfaceAt(CarSide::Top, {{-eye.x, eye.z}})[0].y, eye.y + 0.135f);
        const Vector3 sill = body.SillsAlong({{{-eye.x, 0, eye.z}, Vector3::Forward()}})[0];
        EXPECT_LT(sill.y, eye.y - 0.1f);
        EXPECT_GT(sill.z, eye.z + 0.85f);  // beyond the instruments
    }
}

}  // namespace
