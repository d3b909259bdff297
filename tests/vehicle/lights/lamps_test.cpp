/*
 * Checks the car's lamps and what goes with them: fading, blinking, breaking, glass and flares,
 * police lights, the dashboard and the rainbow glow. Lamps and other parts are added to a car that
 * is still asleep. Wake then activates it and returns its switches, which the test sets before
 * running frames and reading the brightness of the light sources. The rainbow test does without
 * the car.
 */
#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/lights/police_lights.h"
#include "vehicle/damage_fx/lights/rainbow_emission.h"
#include "vehicle/damage_fx/lights/visual_dashboard.h"
#include "vehicle/floating_car.h"

class SimulatedLampsTest : public FloatingCarTest {
protected:
    using Type = Torvex_Light::LightType;

    Ref<Torvex_Light> AddLamp(Type type) {
        // The light source is added while the car is inactive, so it is there when the lamp wakes.
        const Ref<Torvex_Light> lamp = Part<Torvex_Light>(*unwoken->object);
        lamp->object->Add<Light>()->type = LightType::Point;
        lamp->lightType = type;
        return lamp;
    }
    Torvex_Lights& Wake() {
        unwoken->object->SetActive(true);
        RunFrames(2);
        return *unwoken->Lights();
    }
    static float Shines(const Ref<Torvex_Light>& lamp) { return lamp->LightSource().intensity; }
    void SetUp() override {
        FloatingCarTest::SetUp();
        unwoken = Make();
    }

    Ref<Torvex_CarController> unwoken;
};

TEST_F(SimulatedLampsTest, LampsFadeTowardsTheirSwitches) {
    const auto low = AddLamp(Type::Headlight_LowBeam), high = AddLamp(Type::Headlight_HighBeam),
               brake = AddLamp(Type::Brakelight);
    Torvex_Lights& switches = Wake();
    // The high beam is switched on, but it depends on the low beam, which is still off.
    switches.highBeamWithLowBeamOnly = switches.highBeamHeadlights = true;
    RunFrames(5);
    EXPECT_EQ(Shines(high), 0);

    switches.lowBeamHeadlights = true;
    RunFrames();
    // One frame takes the lamp most of the way, and the next ten finish the fade.
    EXPECT_NEAR(Shines(low), 0.83f, 0.01f);
    RunFrames(10);
    EXPECT_NEAR(Shines(high), 1, 0.01f);
    EXPECT_NEAR(Shines(brake), 0.3f, 0.01f) << "it stands in for the tail lights";
    // Once a tail light is known, the brake lamp no longer has to glow at 0.3 in its place, and
    // goes dark while nobody brakes.
    switches.tailLightFound = true;
    RunFrames(10);
    EXPECT_NEAR(Shines(brake), 0, 0.01f);
    EXPECT_EQ(switches.Headlights().Count(), 2);
}

TEST_F(SimulatedLampsTest, AnIndicatorIsLitForHalfOfEachSecond) {
    const auto left = AddLamp(Type::IndicatorLeftLight), right = AddLamp(Type::IndicatorRightLight);
    Wake().indicatorsLeft = true;
    // The readings fall at about 0.4, 0.8 and 1.2 seconds: in the lit half, in the dark half, and
    // in the lit half of the next second.
    for (const float lit : {1.f, 0.f, 1.f}) {
        RunSeconds(0.4);
        EXPECT_NEAR(Shines(left), lit, 0.01f);
        EXPECT_EQ(Shines(right), 0);
    }
}

TEST_F(SimulatedLampsTest, ALampBreaksOnceAndIsRepaired) {
    const auto lamp = AddLamp(Type::Taillight);
    Wake().lowBeamHeadlights = true;
    lamp->OnCollision(3);
    EXPECT_FALSE(lamp->broken);
    // The end value of 35 fits a loss of 20 for each unit: the first blow takes 60 and leaves the
    // lamp whole at 40, this one takes 5 and breaks it. The third comes to a broken lamp and takes
    // nothing more.
    lamp->OnCollision(0.25f);
    lamp->OnCollision(1);
    RunFrames(10);
    EXPECT_EQ(lamp->strength, 35);
    EXPECT_EQ(Shines(lamp), 0);
    lamp->OnRepair();
    RunFrames(10);
    EXPECT_EQ(lamp->strength, 100);
    EXPECT_NEAR(Shines(lamp), 1, 0.01f);
}

TEST_F(SimulatedLampsTest, GlassAndFlareFollowTheLamp) {
    const auto lamp = AddLamp(Type::Headlight_LowBeam);
    const auto flare = lamp->object->Add<LensFlare>();
    lamp->emissiveRenderer = SceneObject::Make("Glass")->Add<MeshRenderer>();
    lamp->emissiveRenderer->SetSharedMaterials({New<Material>("Lit")});
    lamp->intensity = 2;
    // The camera stands 8 away and 30 degrees off the lamp's axis. The flare's 0.7 belongs to this
    // place, so moving the camera changes the expected value.
    SceneObject::Make("Eye")->Add<Camera>()->transform->SetPosition(Quaternion::Euler(0, 30, 0) * Vector3{0, 0, 8});
    Wake().lowBeamHeadlights = true;
    RunFrames(10);
    EXPECT_NEAR(flare->intensity, 0.7f, 0.01f);
    // The glass glows as strongly as the lamp's intensity of 2, not just up to 1.
    EXPECT_NEAR(lamp->emissiveRenderer->SharedMaterial()->GetColor("_EmissionColor").g, 2, 0.01f);
}

TEST_F(SimulatedLampsTest, PoliceLightsFlashRedAndBlueInTurn) {
    const auto police = Part<Torvex_PoliceLights>(*unwoken->object);
    const Ref<Light> red = SceneObject::Make("Red")->Add<Light>(), blue = SceneObject::Make("Blue")->Add<Light>();
    police->redLights = {red};
    police->blueLights = {blue};
    Wake();
    police->SetSiren(Torvex_PoliceLights::SirenMode::On);
    std::array<int, 2> reds{}, blues{};  // frames, by whether the second is odd
    for (int frame = 0; frame < 240; ++frame) {
        RunFrames();
        // Red belongs to the even seconds and blue to the odd ones. Within its second a colour
        // flashes, so it is bright in just a part of the frames.
        reds[ToInt(Time::Now()) % 2] += red->intensity > 0.5f;
        blues[ToInt(Time::Now()) % 2] += blue->intensity > 0.5f;
    }
    EXPECT_NEAR(reds[0], 40, 5);
    EXPECT_NEAR(blues[1], 40, 5);
    EXPECT_EQ(reds[1], 0);
}

TEST_F(SimulatedLampsTest, TheDashboardTurnsFromItsRestAndBack) {
    const auto dashboard = Part<Torvex_Visual_Dashboard>(*unwoken->GetInChildren<Torvex_OtherAddons>(true)->object);
    const Ref<Transform> wheel = dashboard->steeringWheel = SceneObject::Make("Wheel")->transform;
    dashboard->speedDial.dial = SceneObject::Make("Needle");
    dashboard->interiorLights = {{SceneObject::Make("Lamp")->Add<Light>(), 0.5f}};
    Wake().lowBeamHeadlights = true;
    for (const float steer : {10.f, 0.f}) {
        unwoken->steerAngle = steer;
        unwoken->speed = 100;
        // Update is called directly and no frames are run, so the car cannot replace the steering
        // angle and speed set above.
        for (int frame = 0; frame < 60; ++frame) dashboard->Update();
        // The wheel turns three degrees against each degree of steering: 10 gives -30, and 0
        // brings it back to its rest. DeltaAngle is needed because local angles do not go below
        // zero.
        EXPECT_NEAR(DeltaAngle(0, wheel->LocalAngles().z), -3 * steer, 0.1f);
    }
    // 355 is the same angle as -5.
    EXPECT_NEAR(dashboard->speedDial.dial->transform->LocalAngles().z, 355, 0.01f);
    EXPECT_EQ(dashboard->interiorLights[0].lightSource->intensity, 0.5f);
}

TEST_F(SimulatedLampsTest, TheRainbowNeedsItsObject) {
    const auto renderer = SceneObject::Make("Plane")->Add<MeshRenderer>();
    renderer->SetSharedMaterials({New<Material>("Lit")});
    // This one keeps its default target name, which leads it to the Plane.
    SceneObject::Make("Found")->Add<Torvex_RainbowEmission>();
    const auto lost = SceneObject::Make("Lost")->Add<Torvex_RainbowEmission>();
    lost->targetName = "Nothing";
    LogCapture log;
    // A third of the colour circle leads from red to green, and it is covered in 4/3 seconds.
    RunSeconds(4.0 / 3);
    EXPECT_NEAR(renderer->SharedMaterial()->GetColor("_EmissionColor").r, 0, 0.05f);
    EXPECT_NEAR(renderer->SharedMaterial()->GetColor("_EmissionColor").g, 1, 0.05f);
    EXPECT_TRUE(log.Has("'Nothing'"));
    // The one without a target names it in the log and switches itself off.
    EXPECT_FALSE(lost->IsEnabled());
}
