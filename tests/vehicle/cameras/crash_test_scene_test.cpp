// The cameras and the customizer in the scene CrashTest, on a car whose metal gives way.
#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/render/renderer.h"
#include "vehicle/core/torvex.h"
#include "vehicle/damage_fx/cameras/crash_camera.h"
#include "vehicle/damage_fx/customization/customizer.h"
#include "vehicle/damage_fx/customization/paint.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/test_car.h"

namespace {

// Loads CrashTest beside the running scene and takes the car from it, so the scene has to be
// loaded before the car is looked up. SetUp calls EngineTest directly and passes over DriveTest's
// own; TearDown unloads the scene first and then goes through DriveTest.
class ShowcaseSceneTest : public DriveTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        scene = Scenes::LoadNow("CrashTest", SceneMode::Additive);
        car = Scenes::FindFirst<Torvex_CarController>();
        driver = New<Torvex_Inputs>();
        RunFrames(5);
    }
    void TearDown() override {
        Scenes::Unload(scene);
        DriveTest::TearDown();
    }

    Ref<Scene> scene;
};

TEST_F(ShowcaseSceneTest, TheBluePadOpensTheCustomizer) {
    const Transform& panel = *Scenes::FindObject("Dashboard")->transform->Find("Panel");
    EXPECT_FALSE(panel.object->IsActive());
    // The second value drives the car backwards from where it stands until it reaches the pad.
    Hold(0, 1);
    EXPECT_LT(Until([&] { return panel.object->IsActive(); }), 4);
}

TEST_F(ShowcaseSceneTest, AShotEndsEarlyOnlyWhenThereIsNoDentToShow) {
    const Ref<Torvex_CrashCamera> crash = Torvex_CrashCamera::Instance();
    crash->slowMotionScale = 1;  // fewer steps of the soft body
    crash->maximumDuration = 1.5f;
    RunSeconds(0.5);
    // Triggered on an undamaged car, the shot ends after 1 second as "settled". The second one
    // follows a real crash at full throttle and uses up its 1.5 seconds.
    ASSERT_TRUE(Torvex::TriggerCrashCam());
    EXPECT_NEAR(Until([&] { return !crash->InSequence(); }), 1, 0.05);
    EXPECT_EQ(crash->LastExitReason(), "settled");

    Hold(1);
    ASSERT_LT(Until([&] { return crash->InSequence(); }), 10);
    EXPECT_NEAR(Until([&] { return !crash->InSequence(); }), 1.5, 0.05);
    EXPECT_EQ(crash->LastExitReason(), "duration");
}

TEST_F(ShowcaseSceneTest, ADragOverThePictureTurnsTheCamera) {
    const Vector2 middle = Vector2{static_cast<float>(Window::Width()), static_cast<float>(Window::Height())} / 2;
    InputDevices::Move("<Mouse>/position", middle);
    RunFrames();
    InputDevices::Move("<Mouse>/leftButton", 1.f);
    // Step 0 keeps the pointer at the middle, so the drag starts there. The four moves of 50 make
    // 200 pixels, which turn the orbit by 20, a tenth of a degree for a pixel.
    for (int step = 0; step <= 4; ++step) {
        InputDevices::Move("<Mouse>/position", middle + Vector2{50.f * static_cast<float>(step), 0});
        RunFrames();
    }
    InputDevices::Move("<Mouse>/leftButton", 0.f);
    RunFrames();
    EXPECT_NEAR(Scenes::FindFirst<Torvex_Camera>()->orbitX, 20, 1);
}

TEST_F(ShowcaseSceneTest, ABumperThatWasOffWhileTheCarWasPaintedHasTheNewColour) {
    const Ref<Torvex_DetachablePart> bumper = car->transform->Find("Front Bumper")->Get<Torvex_DetachablePart>();
    // Knocks the bumper off before the paint goes on. Its material must take the new red even
    // though it no longer sits on the car.
    bumper->OnCollision(100);
    car->Customizer()->PaintManager()->PaintWithoutSave({1, 0, 0, 1});
    EXPECT_EQ(bumper->GetInChildren<Renderer>()->SharedMaterial()->GetColor("_BaseColor"), (Color{1, 0, 0, 1}));
}

}  // namespace
