/*
 * Checks how choices made on a car are applied, saved as JSON under the key "Coupe" and put back
 * on the next car that wakes with that key. The managers reached through the customizer change the
 * car and, unless the call or autoSave says otherwise, write the loadout; the tests compare the
 * car's look with the saved text. Restart stands for a new session, as it replaces the car but
 * leaves the preferences alone. The last tests reach the same managers through the upgrade panel
 * and cover the triggers that lead a car to the station or the showroom.
 */
#include "vehicle/damage_fx/customization/customizer.h"

#include "engine/particles/particle_system.h"
#include "engine/render/decal_projector.h"
#include "engine/storage/preferences.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "vehicle/core/changeable_wheels.h"
#include "vehicle/core/torvex.h"
#include "vehicle/damage_fx/customization/attachments.h"
#include "vehicle/damage_fx/customization/buttons.h"
#include "vehicle/damage_fx/customization/paint.h"
#include "vehicle/damage_fx/customization/projections.h"
#include "vehicle/damage_fx/customization/station.h"
#include "vehicle/damage_fx/customization/tuning.h"
#include "vehicle/damage_fx/customization/wheel_sets.h"
#include "vehicle/driving/stability.h"
#include "vehicle/effects/dashboard.h"
#include "vehicle/effects/wheel_slip_particles.h"
#include "vehicle/showcase_car.h"

namespace {

constexpr Color kRed = {1, 0, 0, 1}, kGreen = {0, 1, 0, 1};

class CustomizerTest : public ShowcaseCarTest {
protected:
    // The saved text has to go before the car is made, because a waking car would otherwise put on
    // what an earlier test had chosen.
    void SetUp() override {
        ShowcaseCarTest::SetUp();
        Preferences::Delete("Coupe");
        Restart();
    }
    void Restart() {
        if (car) DestroyNow(car->object);
        customizer = Make().Customizer();
        // The template's own loadout is emptied before waking, so that whatever the car then wears
        // comes from the saved text.
        customizer->loadout = {};
        Wake();
    }
    // Reads the stored text anew on each call and not the customizer's memory, so it shows what
    // was really written.
    static Torvex_CustomizationLoadout Saved() {
        Torvex_CustomizationLoadout saved;
        RecordFromJson(saved, Preferences::GetText("Coupe"));
        return saved;
    }
    static Ref<Material> Look(const char* name) { return Assets::Load<Material>(name); }
    Color ColorOf(const char* path) {
        return car->transform->Find(path)->GetInChildren<Renderer>(true)->SharedMaterial()->GetColor("_BaseColor");
    }
    Torvex_WheelCollider& FrontRight() { return *car->FrontAxle()->rightWheelCollider; }

    // All that a choice can change, in words.
    std::string Appearance() {
        std::string all;
        for (const Ref<Renderer>& renderer : car->GetAllInChildren<Renderer>()) {
            const Ref<Material> material = renderer->SharedMaterial();
            // Disabled renderers and those with the material M_NoProjection add no line, so they
            // cannot make two looks differ.
            if (renderer->IsEnabled() && material && material != Look("M_NoProjection"))
                all += renderer->object->name + " " + material->GetColor("_BaseColor").ToHex() + "\n";
        }
        // One front wheel stands for the wheel settings. After the renderers come radius, spring
        // force, target position, camber, torque, top speed, rear brake torque and headlight
        // colour, in that order; the expected text in the first test depends on it.
        const WheelCollider& wheel = *FrontRight().WheelCollider();
        return all + Format("{0:F3} {1:F0} {2:F3} {3} {4:F0} {5:F0} {6:F0} {7}", wheel.radius, wheel.suspensionSpring.spring,
                            wheel.suspensionSpring.targetPosition, FrontRight().camber, car->Engine()->maximumTorqueAsNM,
                            car->Engine()->maximumSpeed, car->RearAxle()->maxBrakeTorque,
                            car->Lights()->Headlights()[0]->GetLightColor().ToHex());
    }
    void ChooseEverything() {
        customizer->SpoilerManager()->Upgrade(1);
        customizer->PaintManager()->Paint(kRed);
        customizer->WheelManager()->UpdateWheel(1);
        customizer->SirenManager()->Upgrade(0);
        customizer->NeonManager()->Upgrade(Look("M_NeonPink"));
        customizer->DecalManager()->Upgrade(0, Look("M_StartNumber"));
        customizer->DecalManager()->Upgrade(2, Look("M_StartNumber"));
        // Raises each kind by one level, which is why the saved engineLevel is 1.
        for (const UpgradeClass kind : EnumValues<UpgradeClass>()) customizer->UpgradeManager()->Upgrade(kind);
        Torvex_VehicleUpgrade_CustomizationManager& tuning = *customizer->CustomizationManager();
        tuning.SetFrontCambers(4);
        tuning.SetAllSuspensionsTargetPos(0.8f);
        tuning.SetFrontSuspensionsSpringForce(60000);
        tuning.SetHeadlightsColor(kGreen);
    }

    Ref<Torvex_Customizer> customizer;
};

TEST_F(CustomizerTest, ChoicesOutliveTheCarUntilTheyAreDeleted) {
    const std::string stock = Appearance();
    // The target position is turned round as 1 - x when set, and the template's 0.4 passes through
    // this twice. The expectation repeats the float arithmetic, since the result need not be
    // exactly 0.4f.
    EXPECT_EQ(FrontRight().WheelCollider()->suspensionSpring.targetPosition, 1 - (1 - 0.4f)) << "as the template has it";
    ChooseEverything();
    const std::string chosen = Appearance();
    EXPECT_THAT(chosen, testing::HasSubstr("SaloonBody FF0000FF"));
    // The target 0.8 appears as 1 - 0.8 = 0.200. One level brings 3% torque, 2% speed and 4%
    // brake: 370 becomes 381.1, 294.74 becomes 300.6 and 3240 becomes 3369.6, all rounded here.
    EXPECT_THAT(chosen, testing::EndsWith("0.350 60000 0.200 4 381 301 3370 00FF00FF"));
    EXPECT_THAT(
        Preferences::GetText("Coupe"),
        testing::StartsWith(R"({"paint":{"r":1.0,"g":0.0,"b":0.0,"a":1.0},"spoiler":1,"siren":0,"wheel":1,"engineLevel":1,)"));
    EXPECT_EQ(Saved(), customizer->loadout);

    // The new car knows the choices from the saved text alone and must look the same to the
    // letter.
    Restart();
    EXPECT_EQ(Appearance(), chosen);
    customizer->Delete();
    EXPECT_EQ(Appearance(), stock);
    // A new choice saves the loadout again. If Delete had cleared the car but not the loadout in
    // memory, the old front decal and paint would come back with it.
    customizer->DecalManager()->Upgrade(1, Look("M_StartNumber"));
    EXPECT_EQ(Saved().decalIndexFront, -1) << "deleted ones stay away";
    EXPECT_EQ(Saved().paint, Torvex_CustomizationLoadout::kNoPaint);
}

TEST_F(CustomizerTest, ALoadoutThatDoesNotFitLeavesTheCarAsItWas) {
    const std::string stock = Appearance();
    // The first text can be read, but its indices and its level are out of range: they are skipped
    // one by one, and only the wheel is reported. The level 6 is not cut down to 5, as the torque
    // would then differ from stock. The other texts cannot be read as a whole, so even their valid
    // spoiler 1 must not be fitted.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"wheel":2,"spoiler":2,"siren":1,"neonIndex":9,"decalIndexLeft":-5,"engineLevel":6})", "doesn't have wheelIndex 2"},
        {R"({"spoiler":1,"wheel":)", "cannot read the loadout"},
        {R"({"spoiler":1,"siren":"loud"})", "cannot read the loadout"},
        {R"({"customizationData":{"initialized":true,"suspensionDamperRear":"NaN"}})", "cannot read the loadout"}};
    for (const auto& [text, message] : cases) {
        LogCapture log;
        Preferences::SetText("Coupe", text);
        Restart();
        EXPECT_EQ(Appearance(), stock) << text;
        EXPECT_THAT(log.messages, testing::ElementsAre(testing::HasSubstr(message))) << text;
    }
}

TEST_F(CustomizerTest, WhatTheTemplateLacksIsTold) {
    const Ref<Torvex_VehicleUpgrade_Paint> painter = customizer->PaintManager()->paints[0];
    painter->paintMaterial = nullptr;
    customizer->SpoilerManager()->spoilers[0]->bodyRenderer = nullptr;
    // Done before the capture begins, so that the log holds just what Paint and UpdateWheel say.
    // Paint reports the painter first and then the spoiler.
    customizer->SpoilerManager()->Upgrade(1);
    Torvex_Shared::TorvexChangableWheels()->wheels[0].wheel = nullptr;
    LogCapture log;
    customizer->PaintManager()->Paint(kRed);
    customizer->WheelManager()->UpdateWheel(0);
    EXPECT_THAT(log.messages, testing::ElementsAre("Body material is not selected for this painter, disabling this painter!",
                                                   "Body renderer of this spoiler is not selected!",
                                                   "Torvex_ChangableWheels wheel at index 0 is null"));
    EXPECT_FALSE(painter->IsEnabled());
    // A wheel that could not be fitted must not be saved either.
    EXPECT_EQ(Saved().wheel, -1);
}

TEST_F(CustomizerTest, WhatIsOnlyTriedOnOrTakenOffIsNotAlwaysKept) {
    ChooseEverything();
    const Torvex_CustomizationLoadout kept = Saved();
    customizer->PaintManager()->PaintWithoutSave(kGreen);
    EXPECT_EQ(ColorOf("Body"), kGreen);
    EXPECT_EQ(ColorOf("Customizer/Spoilers/Wing"), kGreen);
    // The colour goes to the car's own material; the shared asset keeps its colour, or other cars
    // would be painted too.
    EXPECT_NE(Look("M_Bodycolor")->GetColor("_BaseColor"), kGreen);
    // Taking the spoiler off with -1 changes the car but not the saved text. Spoiler 7, wheel -1
    // and decal 4 leave the text alone as well.
    customizer->SpoilerManager()->Upgrade(-1);
    customizer->SpoilerManager()->Upgrade(7);
    customizer->WheelManager()->UpdateWheel(-1);
    customizer->DecalManager()->Upgrade(4, Look("M_StartNumber"));
    EXPECT_FALSE(car->GetInChildren<Torvex_VehicleUpgrade_Spoiler>());
    EXPECT_EQ(Saved(), kept);

    // Unlike the spoiler, a siren taken off is saved as -1.
    customizer->SirenManager()->Upgrade(-1);
    // This material has no index among the neons: it is shown all the same, but saved as -1.
    customizer->NeonManager()->Upgrade(Look("M_StartNumber"));
    EXPECT_EQ(Saved().siren, -1);
    EXPECT_EQ(Saved().neonIndex, -1);
    EXPECT_EQ(customizer->NeonManager()->Neon().Projector().GetMaterial(), Look("M_StartNumber"));
    EXPECT_EQ(customizer->NeonManager()->Neon().Projector().drawDistance, 500);
    customizer->autoSave = false;
    // The text still says -1 from the step above, which shows that nothing is written while
    // autoSave is off.
    customizer->SirenManager()->Upgrade(0);
    EXPECT_EQ(Saved().siren, -1);

    customizer->HideAll();
    EXPECT_EQ(customizer->GetAllInChildren<Renderer>().Count(), 0);
    // Shows all that the template offers and not just what is fitted, hence two spoilers.
    customizer->ShowAll();
    EXPECT_EQ(customizer->GetAllInChildren<Torvex_VehicleUpgrade_Spoiler>().Count(), 2);
}

TEST_F(CustomizerTest, FittedWheelsReplaceEachOtherAndSpin) {
    // Covers a wheel without and with a separate spinning part. In both cases the fitted wheel has
    // to turn, and the one before it has to be gone.
    for (const bool withHub : {false, true}) {
        if (withHub) FrontRight().spinModel = SceneObject::Make("Hub", FrontRight().wheelModel.Get())->transform;
        customizer->WheelManager()->UpdateWheel(1);
        customizer->WheelManager()->UpdateWheel(0);
        const List<Ref<MeshRenderer>> shown = FrontRight().wheelModel->GetAllInChildren<MeshRenderer>();
        ASSERT_EQ(shown.Count(), 1);
        // The wheels of the right side are mirrored through a negative x scale on the parent.
        EXPECT_EQ(shown[0]->transform->Parent()->LocalScale().x, -1);
        EXPECT_NEAR(FrontRight().WheelCollider()->radius, 0.32f, 0.002f);
        car->Rigid()->SetVelocity({0, 0, 5});
        // Half a second lets the wheel take up the car's speed. At 5 m/s and a radius of 0.32 m it
        // turns by about 15.6 rad/s, so roughly 90 degrees in the next 0.1 s, well above the 30
        // asked for.
        RunSeconds(0.5);
        const Vector3 up = shown[0]->transform->Up();
        RunSeconds(0.1);
        EXPECT_GT(Angle(up, shown[0]->transform->Up()), 30);
    }
}

TEST_F(CustomizerTest, FiveLevelsAddTheWholeGainToWhatTheCarFirstHad) {
    Torvex_VehicleUpgrade_UpgradeManager& upgrades = *customizer->UpgradeManager();
    // The gain is worked out from the torque the car first had, 370, so this 999 must leave no
    // trace in the result.
    car->Engine()->maximumTorqueAsNM = 999;
    for (int i = 0; i < 5; ++i) upgrades.UpgradeEngine();
    // With the text deleted, a sixth call that still saved would bring the key back. At the top
    // level it does nothing.
    Preferences::Delete("Coupe");
    upgrades.UpgradeEngine();
    EXPECT_FALSE(Preferences::Has("Coupe"));
    EXPECT_FLOAT_EQ(car->Engine()->maximumTorqueAsNM, 370 * 1.15f);

    car->Engine()->autoCalculateDifferentialRatio = true;
    // Levels are held within 0 to 5: 7 counts as 5 and gives the full 10%, and -1 gives none.
    for (const auto& [level, share] : {std::pair(5, 1.1f), {7, 1.1f}, {-1, 1}}) {
        upgrades.UpgradeSpeedWithoutSave(level);
        RunFrames(3);
        EXPECT_NEAR(car->maximumSpeed, 294.74f * share, 3) << level;
    }

    LogCapture log;
    // Three frames without the part must give one message, not one for each frame.
    DestroyNow(car->Stability()->object);
    RunFrames(3);
    EXPECT_THAT(log.messages, testing::ElementsAre(testing::StartsWith("Stability component couldn't found")));
    // Just this component is destroyed, not its object, so the reference to the upgrade manager
    // can still be used.
    DestroyNow(customizer);
    upgrades.UpgradeBrake();
    EXPECT_TRUE(log.Has("Customizer component couldn't found on the Coupe"));
}

TEST_F(CustomizerTest, TyreSmokeKeepsItsNewColourAsTheTyresWarm) {
    Torvex_WheelSlipParticles& smoke = *FrontRight().GetInChildren<Torvex_WheelSlipParticles>();
    smoke.Emit(true, 1, 0.5f);
    customizer->CustomizationManager()->SetSmokeColor(kRed);
    // The new colour is set between two Emit calls with different last values, so the second must
    // not bring the old colour back. The colour keeps the smoke's alpha of 0.35 although kRed is
    // opaque, and is saved that way.
    smoke.Emit(true, 1, 1);
    EXPECT_EQ(smoke.WheelParticles()->startColor.At(0), kRed.WithAlpha(0.35f));
    EXPECT_EQ(Saved().customizationData.wheelSmokeColor, kRed.WithAlpha(0.35f));
}

TEST_F(CustomizerTest, ItBeginsWhenItIsToldToAndAlwaysHasAKey) {
    using Method = Torvex_Customizer::InitializeMethod;
    customizer->WheelManager()->UpdateWheel(0);
    for (const Method method : EnumValues<Method>()) {
        DestroyNow(car->object);
        // The method has to be set before the object is activated, because the first ones act
        // during that call.
        Make().Customizer()->initializeMethod = method;
        car->object->SetActive(true);
        // Methods up to OnEnable have put on the saved wheel by now; the later ones still stand at
        // -1 and follow within the three frames below.
        EXPECT_EQ(car->Customizer()->WheelManager()->wheelIndex, method <= Method::OnEnable ? 0 : -1);
        RunFrames(3);
        EXPECT_EQ(FrontRight().wheelModel->GetAllInChildren<MeshRenderer>().Count(), 1);
    }
    LogCapture log;
    Make().Customizer()->saveFileName = "";
    Wake();
    const std::string key = car->Customizer()->saveFileName;
    // The expression has to match the whole key, so it is exactly 32 hexadecimal digits.
    EXPECT_THAT(key, testing::MatchesRegex("[0-9a-f]{32}"));
    EXPECT_TRUE(log.Has("had an empty saveFileName - assigned a unique runtime key '" + key));
    EXPECT_EQ(Torvex_Customizer::UserOfSaveKey(key), car->Customizer());
    car->Customizer()->ReleaseSaveKey();
    EXPECT_FALSE(Torvex_Customizer::UserOfSaveKey(key));
}

TEST_F(CustomizerTest, AStationOpensThePanelWhoseRowsTellWhatALevelBrings) {
    const Ref<SceneObject> showcase = Clone(Assets::Load<SceneObject>("Showcase"));
    // A trigger box around the car, so the car is already inside the station and the panel opens
    // without any driving.
    const Ref<SceneObject> station = Wall({0, 1, 0}, {5, 2, 5});
    station->Get<Collider>()->SetTrigger(true);
    station->Add<Torvex_CustomizationStation>();
    RunFrames(3);
    const List<Ref<Torvex_UI_Upgrade>> rows = showcase->GetAllInChildren<Torvex_UI_Upgrade>();
    ASSERT_EQ(rows.Count(), 4);
    // Each row shows the present value and that of the next level, for example 3240 * 1.04 =
    // 3369.6, shown as 3370.
    const char* lines[] = {"370 > 381 Nm", "100 > 104%", "3240 > 3370 Nm", "295 > 301 km/h"};
    for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i]->statText->Text(), lines[i]);

    // Five levels of 4% make 120%. No level is left after that, so the text has no second value
    // and the preview bar is off.
    for (int i = 0; i < 5; ++i) rows[1]->OnClick();
    EXPECT_EQ(rows[1]->statText->Text(), "120%");
    EXPECT_EQ(rows[1]->levelText->Text(), "5");
    EXPECT_FALSE(rows[1]->previewFill->IsEnabled());

    // Without a player's car the buttons have nothing to work on, so neither click may reach the
    // saved loadout.
    Torvex::DeRegisterPlayerVehicle();
    rows[0]->OnClick();
    showcase->GetInChildren<Torvex_UI_Wheel>()->OnClick();
    EXPECT_EQ(Saved().engineLevel, 0);
    EXPECT_EQ(Saved().wheel, -1);
}

TEST_F(CustomizerTest, TheShowroomTakesACarOnceUntilItHasBeenAway) {
    const auto trigger = SceneObject::Make("Entrance")->Add<Torvex_CustomizationTrigger>();
    trigger->trigger = SceneObject::Make("Marker");
    Collider& body = *car->GetInChildren<BoxCollider>();
    {
        LogCapture log;
        trigger->OnTriggerEnter(body);
        SceneObject::Make("Station")->Add<Torvex_CustomizationStation>()->OnTriggerEnter(body);
        EXPECT_THAT(log.messages, testing::ElementsAre("Torvex_CustomizationDemo couldn't be found in the scene.",
                                                       "Torvex_UIManager couldn't be found in the scene."));
    }
    const auto showroom = SceneObject::Make("Showroom")->Add<Torvex_CustomizationDemo>();
    showroom->location = showroom->transform;
    // The entrance stands at the origin, so the showroom is 29 m away from it. The later move to
    // 31 m shows that the distance at which a car counts as gone lies between the two.
    showroom->transform->SetPosition({29, 0, 0});
    trigger->OnTriggerEnter(body);
    RunFrames(3);
    EXPECT_FALSE(car->canControl);
    EXPECT_NEAR(car->transform->Position().x, 29, 0.1f);

    showroom->DisableCustomization();
    // The car has not been far enough away yet, so this entry must be ignored and the driver keeps
    // control.
    trigger->OnTriggerEnter(body);
    EXPECT_TRUE(car->canControl);
    Torvex::Transport({31, 0, 0}, {});
    RunFrames(3);
    EXPECT_TRUE(trigger->trigger->IsActive());
}

}  // namespace
