/*
 * Checks the car controller: how it finds its parts, what it copies from them in each step, what
 * it reports about collisions, and how handling presets reach the parts. Make gives a car that
 * still sleeps, so that a test can change or remove parts first; switching its object on wakes it,
 * and Spawn is used where nothing has to change before. Values that the controller derives are
 * read after a few frames, since it refreshes them in its steps. The preset tests also write to
 * the shared settings before a car wakes.
 */
#include "engine/physics/collision.h"
#include "vehicle/core/events.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/floating_car.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class CarTest : public FloatingCarTest {};

// --- parts ---

TEST_F(CarTest, FindsItsPartsBeforeAndAfterItWakes) {
    // The car is still switched off here, so the lookups have to work without anything having
    // registered itself by waking.
    car = Make();
    EXPECT_TRUE(car->Engine() && car->Gearbox() && car->Inputs() && car->AxleManager());
    EXPECT_FALSE(car->Damage());
    EXPECT_EQ(car->AllWheelColliders().size(), 4u);
    EXPECT_EQ(car->FrontAxle()->object->name, "Front");
    EXPECT_EQ(car->RearAxle()->object->name, "Rear");
    car->object->SetActive(true);
    // Waking gives the parts their way back to the car.
    EXPECT_EQ(car->Engine()->CarController(), car);
    EXPECT_EQ(car->components.size(), 15u);

    DestroyNow(car->Engine());
    // A destroyed part reads as missing at once and not as a stale reference, and an engine added
    // later takes its place.
    EXPECT_FALSE(car->Engine());
    Ref<Torvex_Engine> deeper = Part<Torvex_Engine>(*car->Gearbox()->object);  // not on a direct child: it tells of itself
    EXPECT_EQ(car->Engine(), deeper);
}

TEST_F(CarTest, HasNoFrontOrRearWithOneAxle) {
    car = Make();
    DestroyNow(Ref<Object>(car->FrontAxle()->object));
    car->AxleManager()->Axles().clear();
    // With no pair of axles to compare, the car names neither a front nor a rear one.
    EXPECT_FALSE(car->FrontAxle());
    EXPECT_FALSE(car->RearAxle());
}

TEST_F(CarTest, DisablesPartsThatHaveNoPlace) {
    LogCapture log;
    Ref<SceneObject> alone = SceneObject::Make("Alone");
    // A gearbox can't work without a car above it, so it disables itself and says so. A light,
    // further down, stays enabled on the same object without a message.
    EXPECT_FALSE(alone->Add<Torvex_Gearbox>()->IsEnabled());
    EXPECT_THAT(log.messages,
                ElementsAre("Couldn't find Torvex_CarController in parent, this component named Alone is disabled!"));
    log.Clear();
    EXPECT_TRUE(alone->Add<Torvex_Light>()->IsEnabled());
    EXPECT_THAT(log.messages, IsEmpty());

    car = Make();
    DestroyNow(Ref<Object>(car->OtherAddonsManager()->object));
    Ref<Torvex_Nos> nos = Part<Torvex_Nos>(*car->object);
    car->object->SetActive(true);
    // The car is there but the manager for its add-ons is not; the part switches itself off
    // silently.
    EXPECT_FALSE(nos->IsEnabled());
    EXPECT_THAT(log.messages, IsEmpty());
}

TEST_F(CarTest, BeginsAfreshWhenAPartIsSwitchedOn) {
    Spawn();
    car->Clutch()->SetEnabled(false);
    // Set while the clutch is off. Switching it on starts from 1 again, so old input does not
    // survive.
    car->Clutch()->clutchInput = 0.3f;
    car->Clutch()->SetEnabled(true);
    EXPECT_EQ(car->Clutch()->clutchInput, 1);
}

TEST_F(CarTest, WarnsOfLinksThatAreMissing) {
    struct Case {
        // Plain function pointers pick the link to cut, which works because the lambdas capture
        // nothing.
        const char* part;
        Torvex_Event_Output& (*event)(Torvex_CarController&);
    };
    const Case cases[] = {
        {"Engine→Clutch", [](Torvex_CarController& car) -> Torvex_Event_Output& { return car.Engine()->outputEvent; }},
        {"Clutch→Gearbox", [](Torvex_CarController& car) -> Torvex_Event_Output& { return car.Clutch()->outputEvent; }},
        {"Gearbox→Differential", [](Torvex_CarController& car) -> Torvex_Event_Output& { return car.Gearbox()->outputEvent; }},
    };
    for (const Case& one : cases) {
        LogCapture log;
        car = Make("Racer");
        // Cuts the link that came with the content before the car wakes. The listener bound in
        // code on the next line must not hide the warning.
        one.event(*car).stored.clear();
        one.event(*car) += Bind<&Torvex_Clutch::ReceiveOutput>(car->Clutch());  // only links of the content count
        car->object->SetActive(true);
        RunFrames(3);
        // Exactly one message is expected after three frames, so the warning is neither repeated
        // nor given for the links that are whole.
        EXPECT_THAT(log.messages,
                    ElementsAre(HasSubstr(std::string("Torvex: ") + one.part + " torque link is not wired on 'Racer'.")));
        DestroyNow(Ref<Object>(car->object));
    }
}

// --- what it copies in each step ---

TEST_F(CarTest, TakesTheDriversInputOrStandsStill) {
    Spawn();
    Torvex_Input& input = *car->Inputs();
    input.SetEnabled(false);  // it would compute them anew
    input.throttleInput = 0.7f, input.steerInput = -0.4f, input.brakeInput = 0.1f;
    RunFrames(2);
    EXPECT_EQ(car->throttleInput_P, 0.7f);
    EXPECT_EQ(car->steerInput_P, -0.4f);
    // Without control the pedals read 0 whatever the driver gives, and the handbrake is fully on,
    // so that the car stays where it is.
    car->canControl = false;
    RunFrames(2);
    EXPECT_EQ(car->throttleInput_P, 0);
    EXPECT_EQ(car->brakeInput_P, 0);
    EXPECT_EQ(car->handbrakeInput_P, 1);
}

TEST_F(CarTest, TellsItsSpeedAlongItsNose) {
    Spawn();
    // Turned by 90, the nose points along x. Of the velocity {-10, 0, 3} it sees -10, which is -36
    // km/h, and the 3 sideways don't count.
    car->transform->SetRotation(Quaternion::Euler(0, 90, 0));
    Move({-10, 0, 3});
    RunFrames(2);
    EXPECT_NEAR(car->speed, -36, 0.5f);
    EXPECT_NEAR(car->absoluteSpeed(), 36, 0.5f);
    // The direction stays 1 while the car rolls backwards, so it must not be read as the sign of
    // the speed.
    EXPECT_EQ(car->direction, 1);
}

TEST_F(CarTest, AveragesItsWheels) {
    Spawn();
    const float circumference = 2 * kPi * 0.33f;
    // Engine speed over the gear and final ratios gives wheel turns, 7000 / 0.85 / 3.73 = 2208 a
    // minute; times the circumference of 2.07 that is about 275 km/h.
    EXPECT_NEAR(car->GetAverageDrivenWheelTargetSpeed(7000, 0.85f), 7000 / 0.85f / 3.73f * circumference * 60 / 1000, 0.01f);
    // A ratio of 0 has to give 0 and not a division by zero.
    EXPECT_EQ(car->GetAverageDrivenWheelTargetSpeed(7000, 0), 0);
    // The collider counts in degrees per second, and one turn a minute is 6 of them, so -3000
    // stands for -500.
    for (const Ref<Torvex_WheelCollider>& wheel : car->AllWheelColliders()) wheel->WheelCollider()->SetRotationSpeed(-6 * 500);
    EXPECT_NEAR(car->GetAverageDrivenWheelRPMSigned(), -500, 0.01f);
    // The engine figure drops the sign: 500 * 3.73 * 2 = 3730, although the wheels turn backwards.
    EXPECT_NEAR(car->GetAverageDrivenWheelEngineRPM(2), 500 * 3.73f * 2, 0.1f);
    EXPECT_NEAR(car->GetAverageDrivenWheelSpeed(), 500 * circumference * 60 / 1000, 0.01f);
    // With its one differential off the car has no driven wheels left, and the averages fall to 0
    // instead of dividing by an empty count.
    car->Differentials()[0]->SetEnabled(false);
    EXPECT_EQ(car->GetAverageDrivenWheelSpeed(), 0);
    EXPECT_EQ(car->GetFinalDriveRatio(), 0);
}

TEST_F(CarTest, TellsHowHardTheHandbrakeIsPulled) {
    struct Case {
        float lever, multiplier, expected;
        bool parked;
    };
    // A lever at 0.15 is still ignored. Further on it is multiplied and cut at 1, so 0.5 * 3 gives
    // 1. In P the brake counts as fully pulled, whatever the lever says, and the axle's 0.6
    // remains.
    for (const Case& one : {Case{0.15f, 1, 0, false}, {0.5f, 1, 0.5f, false}, {0.5f, 3, 1, false}, {0.15f, 0.6f, 0.6f, true}}) {
        Spawn();
        car->Inputs()->SetEnabled(false);
        car->Inputs()->handbrakeInput = one.lever;
        car->RearAxle()->handbrakeMultiplier = one.multiplier;
        if (one.parked) {
            car->Gearbox()->transmissionType = TransmissionType::Automatic_DNRP;
            car->Gearbox()->automaticGearSelector = SemiAutomaticDNRPGear::P;
        }
        RunFrames(2);
        EXPECT_FLOAT_EQ(car->handbrakeInput_V, one.expected);
        DestroyNow(Ref<Object>(car->object));
    }
}

TEST_F(CarTest, SurvivesMissingAndSenselessParts) {
    LogCapture log;
    // Wakes the prepared car, pushes it and runs 60 frames. A division by zero in the drivetrain
    // would show up as a number that isn't finite, and the log must hold no failure. It destroys
    // the car, so a new one has to be made before the next call.
    auto drive = [&] {
        car->object->SetActive(true);
        Move({0, 0, 20});
        RunFrames(60);
        EXPECT_TRUE(std::isfinite(car->speed) && std::isfinite(car->engineRPM) && std::isfinite(car->maximumSpeed));
        EXPECT_TRUE(std::isfinite(car->transform->Position().z));
        for (const std::string& message : log.messages) EXPECT_THAT(message, Not(HasSubstr("failed")));
        DestroyNow(Ref<Object>(car->object));
    };
    // Destroys another child of a fresh car in each round, so that one loss can't hide the next.
    for (size_t part = 0; part < 9; ++part) {  // each of them, and all below it
        car = Make();
        DestroyNow(Ref<Object>(car->transform->Child(static_cast<int>(part))->object));
        drive();
    }
    car = Make();
    // Ratios of zero and a list without gears are separate cases: the first tempts a division by
    // zero, the second an index out of range.
    car->Gearbox()->gearRatios = {0, 0, 0};
    drive();
    car = Make();
    car->Gearbox()->gearRatios.clear();
    drive();
    car = Make();
    car->Differentials()[0]->finalDriveRatio = 0;
    car->Differentials()[0]->connectedAxle = nullptr;
    drive();
    car = Make();
    for (const Ref<Torvex_WheelCollider>& wheel : List(car->AllWheelColliders())) DestroyNow(wheel);
    drive();
}

// --- collisions ---

TEST_F(CarTest, TellsOfImpactsThatAreHardAndRare) {
    Spawn();
    int collisions = 0, impacts = 0;
    Handler<Torvex_Events::Car, const Collision&> hit([&](Torvex_Events::Car, const Collision&) { ++collisions; });
    Handler<Torvex_Events::Car, float> impact([&](Torvex_Events::Car, float) { ++impacts; });
    Torvex_Events::OnTorvexCollision += hit;
    Torvex_Events::OnTorvexImpact += impact;
    Collision collision;
    // Too weak for an impact, but still reported as a collision.
    collision.impulse = {0, 0, 0.5f};
    car->OnCollisionEnter(collision);
    EXPECT_EQ(std::pair(collisions, impacts), std::pair(1, 0));
    // The sign doesn't matter, as the strength is what counts.
    collision.impulse = {0, 0, -2};
    car->OnCollisionEnter(collision);
    RunSeconds(0.3);
    // Only 0.3 seconds after the last impact this hit is a collision but no second impact. After
    // 0.6 the next one counts, so the refused hit did not start the wait again.
    car->OnCollisionEnter(collision);
    EXPECT_EQ(std::pair(collisions, impacts), std::pair(3, 1));
    RunSeconds(0.3);
    car->OnCollisionEnter(collision);
    EXPECT_EQ(impacts, 2);
    // The handlers point at counters of this test and the events are static, so they must be taken
    // off before the counters go.
    Torvex_Events::OnTorvexCollision -= hit;
    Torvex_Events::OnTorvexImpact -= impact;
}

// --- handling presets ---

class PresetTest : public CarTest {
protected:
    void SetUp() override {
        CarTest::SetUp();
        // Calm keeps the default values at index 0, and Wild at index 1 gets the changes below.
        for (const char* name : {"Calm", "Wild"}) {
            settings->behaviorTypes.push_back(New<Torvex_BehaviorType>());
            settings->behaviorTypes.back()->behaviorName = name;
        }
        wild = settings->behaviorTypes[1];
        wild->ABS = false;
        wild->steeringHelperStrengthMinimum = 0.3f;
        wild->differentialType = DifferentialType::FullLocked;
        wild->sidewaysExtremumValue_F = 1.7f, wild->sidewaysExtremumValue_R = 1.9f;
        wild->gearShiftingDelayMaximum = 0.1f, wild->gearShiftingDelayMinimum = 0.05f;
        wild->suspensionSpringMultiplier = 1.5f;
    }
    // Of the two presets Wild alone has ABS off, which makes this one flag enough to tell whether
    // it was applied.
    bool IsWild() const { return !car->Stability()->ABS; }
    Ref<Torvex_BehaviorType> wild;
};

TEST_F(PresetTest, ReachesAllPartsAfterTheNextStep) {
    Spawn();
    RunFrames(3);
    // The spring of the untouched car is the base for the multiplier, so it is read before the
    // preset is chosen.
    const float spring = car->AllWheelColliders()[0]->WheelCollider()->suspensionSpring.spring;
    Torvex_SceneManager::Instance()->SetBehavior(1);
    // Choosing a preset doesn't change the parts on the spot; they follow in the next steps.
    EXPECT_FALSE(IsWild());
    RunFrames(3);
    EXPECT_TRUE(IsWild());
    EXPECT_EQ(car->Stability()->steerHelperStrength, 0.3f);
    EXPECT_EQ(car->Differentials()[0]->differentialType, DifferentialType::FullLocked);
    EXPECT_EQ(car->FrontAxle()->leftWheelCollider->WheelCollider()->sidewaysFriction.extremumValue, 1.7f);
    EXPECT_EQ(car->RearAxle()->leftWheelCollider->WheelCollider()->sidewaysFriction.extremumValue, 1.9f);
    // The shifting time is brought into the preset's range of 0.05 to 0.1 and ends at its upper
    // bound.
    EXPECT_EQ(car->Gearbox()->shiftingTime, 0.1f);
    // Still 1.5 times the first value after several steps, so the multiplier is not applied again
    // to its own result.
    EXPECT_FLOAT_EQ(car->AllWheelColliders()[0]->WheelCollider()->suspensionSpring.spring, 1.5f * spring);
}

TEST_F(PresetTest, IsTheCarsOwnOrTheOneForAll) {
    struct Case {
        bool forAll, own, ineffective;
        int ownIndex, index;
        bool wild;
    };
    // The car's own preset wins over the common one, even when that is switched off. An own index
    // of 7 doesn't exist and falls back to the common 1, while a common index of 2 leaves the car
    // as it is. The ineffective flag in the last row beats both.
    const Case cases[] = {{true, false, false, -1, 1, true},   {true, false, false, -1, 0, false},
                          {false, false, false, -1, 1, false}, {true, true, false, 1, 0, true},
                          {false, true, false, 1, 0, true},    {true, true, false, 7, 1, true},
                          {true, false, false, -1, 2, false},  {true, true, true, 1, 1, false}};
    for (const Case& one : cases) {
        settings->overrideBehavior = one.forAll;
        settings->behaviorSelectedIndex = one.index;
        car = Make();
        car->useCustomBehavior = one.own;
        car->customBehaviorIndex = one.ownIndex;
        car->ineffectiveBehavior = one.ineffective;
        // The settings and the car's own fields are in place before it wakes, since the choice is
        // made from there on.
        car->object->SetActive(true);
        RunFrames(4);
        // The pointer difference prints the row of the table, counted from 0, when a case fails.
        EXPECT_EQ(IsWild(), one.wild) << &one - cases;
        DestroyNow(Ref<Object>(car->object));
    }
}

}  // namespace
