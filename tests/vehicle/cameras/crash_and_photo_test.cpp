/*
 * Checks the slow-motion crash shot and the photo mode, which both take over the global time scale
 * and the view and have to give them back. The crash tests start a shot by a real collision, a
 * computed impact or a direct trigger, then follow how it ends and how time recovers.
 * ExpectNormalTime is their common check on scale, physics step, mixer pitch and the static flags.
 * The photo tests drive the orbit and the free camera by sticks and keys up to their limits, and
 * look at the saved files.
 */
#include "camera_scene.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_mixer.h"
#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/render/image.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/cameras/crash_camera.h"
#include "vehicle/damage_fx/cameras/photo_mode.h"

namespace {

class CrashCameraTest : public CameraSceneTest {
protected:
    void SetUp() override {
        CameraSceneTest::SetUp();
        crash = Torvex_CrashCamera::Instance();
    }
    // Multiplies by the car's mass, since the method takes an impulse; the camera divides it out
    // again, and 11.9 comes back as LastDeltaV.
    bool Impact(float deltaV) { return crash->EvaluateImpact(car, deltaV * car->Rigid()->Mass(), kNose, Vector3::Forward()); }
    // The value is read without a check, so the mixer must expose this parameter.
    static float Pitch() { return *Assets::Load<AudioMixer>("GameMixer")->GetFloat("Torvex_Pitch"); }
    static void ExpectNormalTime() {
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Time::PhysicsDelta(), 0.02f);
        EXPECT_EQ(Pitch(), 1);
        EXPECT_FALSE(Torvex_CrashCamera::IsActive || Torvex_CrashCamera::OwnsTimeNow);
    }

    static constexpr Vector3 kNose = {0, 0.7f, 2.3f};
    Ref<Torvex_CrashCamera> crash;
};

TEST_F(CrashCameraTest, ARealCrashIsShownSlowlyAndAllComesBack) {
    Show(Mode::FPS);
    // The wall is 1 deep around z = 10, so its near face lies at 9.5. At 25 per second the nose,
    // at about 2.3, gets there in some 0.3 seconds.
    Wall({0, 1, 10}, {20, 2, 1});
    car->Rigid()->SetVelocity({0, 0, 25});
    ASSERT_LT(Until(Torvex::IsCrashCamActive), 1);
    EXPECT_EQ(Time::Scale(), 0.25f);
    // The physics step shrinks with the time scale, 0.02 * 0.25 = 0.005, so the steps stay as
    // dense in real time as before.
    EXPECT_EQ(Time::PhysicsDelta(), 0.005f);
    EXPECT_EQ(Pitch(), 0.65f);
    EXPECT_EQ(rig->actualCamera->fieldOfView, 21);

    // Stops shortly before the shot ends at 3 seconds, when the camera still has to be near its
    // anchor and look at it.
    RunSeconds(2.9);
    EXPECT_LT(Eye().Position().z, 9.5f) << "on this side of the wall";
    EXPECT_NEAR(Distance(Eye().Position(), crash->AnchorPoint()), 3.75f, 0.1f);
    EXPECT_LT(Angle(Eye().Forward(), crash->AnchorPoint() - Eye().Position()), 3);

    // The first 0.1 completes the 3 seconds and 0.375 leads half way through the recovery: (0.25 +
    // 1) / 2 = 0.625. The physics step is back at once, while the scale still climbs.
    RunSeconds(0.1 + 0.375);
    EXPECT_EQ(crash->LastExitReason(), "duration");
    EXPECT_EQ(rig->cameraMode, Mode::FPS);
    EXPECT_EQ(Time::PhysicsDelta(), 0.02f);
    EXPECT_NEAR(Time::Scale(), 0.625f, 0.05f);
    RunSeconds(0.45);
    ExpectNormalTime();
}

TEST_F(CrashCameraTest, OnlyHardImpactsOfThePlayerCountAndNotTooOften) {
    EXPECT_FALSE(Impact(11.9f));
    EXPECT_FLOAT_EQ(crash->LastDeltaV(), 11.9f);
    // The block encloses the point of impact and hides it from the places for the camera. The
    // refusal starts no cooldown, as the same impact counts once the block is gone.
    const Ref<SceneObject> roof = Wall(kNose, {0.5f, 0.5f, 0.5f});
    EXPECT_FALSE(Impact(12)) << "no place sees it";
    DestroyNow(roof);
    EXPECT_TRUE(Impact(12));
    EXPECT_GT(crash->transform->Position().z, 7) << "where the surface faces";
    RunSeconds(4);
    // Four seconds after the last shot began, even a hard impact comes too early; 1.1 seconds
    // later the wait is over, and what refuses the next one is the missing player car.
    EXPECT_FALSE(Impact(30));
    RunSeconds(1.1);
    Torvex::DeRegisterPlayerVehicle();
    EXPECT_FALSE(Impact(30));
    EXPECT_FALSE(Torvex::TriggerCrashCam());
    Torvex::RegisterPlayerVehicle(car);
    EXPECT_TRUE(Impact(30));
    Spawn("TrackCoupe", {20, 0, 0});
    EXPECT_EQ(crash->LastExitReason(), "vehicle-changed");
}

TEST_F(CrashCameraTest, AShotDuringTheRecoveryKeepsTheFirstTime) {
    ASSERT_TRUE(Torvex::TriggerCrashCam());
    Torvex::CancelCrashCam();
    RunSeconds(0.3);
    ASSERT_TRUE(crash->IsRecoveringTime());
    // The second shot starts while the scale is still on its way up. If it took that value for the
    // normal one, the time would stay slow after the camera is disabled.
    ASSERT_TRUE(Torvex::TriggerCrashCam());
    EXPECT_EQ(Time::Scale(), 0.25f);
    crash->SetEnabled(false);
    ExpectNormalTime();
    EXPECT_EQ(rig->cameraMode, Mode::TPS);
}

TEST_F(CrashCameraTest, OnlyAFreshPressEndsAShot) {
    crash->cancelOnInput = true;
    // The pedal is down before the shot begins, and neither holding it nor letting go ends the
    // shot. The new press comes 2 seconds in, before the duration of 3 could end it.
    Hold(1);
    RunSeconds(0.5);
    ASSERT_TRUE(Torvex::TriggerCrashCam());
    RunSeconds(0.5);
    Hold(0);
    RunSeconds(1.5);
    EXPECT_TRUE(crash->InSequence());
    Hold(1);
    RunSeconds(0.5);
    EXPECT_EQ(crash->LastExitReason(), "input");
}

TEST_F(CrashCameraTest, ASceneThatEndsInAShotOrAPhotoLeavesTheTimeAlone) {
    ASSERT_TRUE(Torvex::TriggerCrashCam());
    Scenes::LoadNow("Empty");
    ExpectNormalTime();

    // Loading the empty scene took the first rig and car away, so the photo half needs its own.
    Clone(Assets::Load<SceneObject>("SimulationCamera"));
    Spawn("TrackCoupe");
    Torvex::EnterPhotoMode();
    Scenes::LoadNow("Empty");
    ExpectNormalTime();
    EXPECT_FALSE(Torvex_PhotoMode::IsActive || AudioListener::IsPaused());
}

TEST_F(CrashCameraTest, PhotoModeWinsAndGivesBackTheTimeFromBeforeTheShot) {
    ASSERT_TRUE(Impact(20));
    Torvex::EnterPhotoMode();
    RunFrames(5);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_TRUE(AudioListener::IsPaused());
    EXPECT_EQ(Camera::Main()->object->name, "Torvex_PhotoCamera");
    // Clears the cooldown, so that the refusals below come from the photo mode and not from the
    // shot just before.
    crash->ResetCooldownForTesting();
    EXPECT_FALSE(Impact(20) || Torvex::TriggerCrashCam());
    Torvex::ExitPhotoMode();
    RunFrames();
    // The shot had the scale at 0.25 when the photo mode began. Leaving must lead to 1, not to
    // that.
    ExpectNormalTime();
    EXPECT_FALSE(AudioListener::IsPaused());
    EXPECT_THAT(Camera::All(), testing::ElementsAre(rig->actualCamera.Get()));
}

using PhotoModeTest = CameraSceneTest;

TEST_F(PhotoModeTest, TheOrbitBeginsWhereTheCameraIsAndKeepsToItsLimits) {
    Torvex_PhotoMode& photo = *Torvex_PhotoMode::Instance();
    // The camera starts 30 away, beyond the reach of the orbit, and is drawn in to 20.
    rig->transform->SetPosition({30, 1, 0});
    rig->actualCamera->far = 700;
    photo.EnterPhotoMode();
    RunFrames();
    EXPECT_LT(Distance(Eye().Position(), {20, 1, 0}), 0.1f);
    EXPECT_EQ(Camera::Main()->far, 700);

    for (const auto& [stick, pitch] : {std::pair(-1.f, 80.f), {1, -10}}) {
        photo.touchLeftStick.y = stick;
        RunSeconds(3);
        // DeltaAngle brings angles from 0 to 360 into signed ones, so 350 reads as -10.
        EXPECT_NEAR(DeltaAngle(0, Eye().Rotation().EulerAngles().x), pitch, 0.1f);
    }
    photo.touchRightStick.y = 1;
    Torvex::SetPhotoCameraMode(PhotoCameraMode::AutoOrbit);
    RunSeconds(9);
    EXPECT_NEAR(Eye().Position().x, -2.46f, 0.05f) << "half way round, and as near as it gets";
    // After AutoOrbit the cycle begins again with Orbit.
    Torvex::CyclePhotoCameraMode();
    EXPECT_EQ(photo.CurrentModeName(), "Orbit");
    // The field of view is held between 20 and 90: 10 becomes 20, and 120 becomes 90.
    for (const auto& [wanted, got] : {std::pair(10.f, 20.f), {120, 90}}) {
        Torvex::SetPhotoFieldOfView(wanted);
        EXPECT_EQ(Camera::Main()->fieldOfView, got);
    }
}

TEST_F(PhotoModeTest, TheFreeCameraFliesOnALeashAndALostCarEndsIt) {
    Torvex::EnterPhotoMode();
    Torvex::CyclePhotoCameraMode();
    const Vector3 from = Eye().Position();
    InputDevices::Move("<Keyboard>/d", 1.f);
    RunSeconds(1);
    EXPECT_NEAR(Eye().Position().x - from.x, 3.6f, 0.1f);
    InputDevices::Move("<Keyboard>/leftShift", 1.f);
    RunSeconds(5);
    // With the shift key held the camera would fly on, but stops 40 from the car.
    EXPECT_NEAR(EyeFromCar().Length(), 40, 0.01f);
    InputDevices::Move("<Keyboard>/d", 0.f);
    InputDevices::Move("<Keyboard>/leftShift", 0.f);

    DestroyNow(car->object);
    // The loss of the car is noticed while frames run, and the time must move again without a call
    // to ExitPhotoMode.
    RunFrames(2);
    EXPECT_EQ(Time::Scale(), 1);
    LogCapture log;
    Torvex::EnterPhotoMode();
    EXPECT_TRUE(log.Has("skipped: no active player vehicle."));
    EXPECT_FALSE(Torvex_PhotoMode::IsActive);
}

TEST_F(PhotoModeTest, TwoPhotosOfOneSecondAreTwoFiles) {
    Torvex_PhotoMode& photo = *Torvex_PhotoMode::Instance();
    const std::string first = photo.CapturePhoto(), second = photo.CapturePhoto();
    RunFrames();
    EXPECT_THAT(first, testing::MatchesRegex(".*/Photos/Torvex_Photo_[0-9-]{10}_[0-9-]{8}\\.png"));
    // The name goes down to the second, so a second photo in the same one gets "_2" instead of
    // overwriting the first.
    EXPECT_THAT(second, testing::EndsWith("_2.png"));
    for (const std::string& path : {first, second}) EXPECT_EQ(Image::LoadSize(path).value_or(Image()).width, 2 * Window::Width());
}

}  // namespace
