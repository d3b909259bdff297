// The cameras and the customizer in the scene CrashTest, on a car whose metal gives way.
#include "vehicle/damage_fx/cameras/crash_camera.h"
#include "vehicle/test_car.h"

namespace {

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
    Hold(0, 1);
    EXPECT_LT(Until([&] { return panel.object->IsActive(); }), 4);
}

TEST_F(ShowcaseSceneTest, AShotEndsWhenTheMetalHasComeToRest) {
    const Ref<Torvex_CrashCamera> crash = Torvex_CrashCamera::Instance();
    crash->maximumDuration = 30;
    crash->slowMotionScale = 1;  // fewer steps of the soft body
    Hold(1);
    ASSERT_LT(Until([&] { return crash->InSequence(); }), 10);
    Hold(0);
    RunSeconds(0.9);
    EXPECT_TRUE(crash->InSequence());
    Until([&] { return !crash->InSequence(); }, 30);
    EXPECT_EQ(crash->LastExitReason(), "settled");
}

}  // namespace
