/*
 * Checks the driving camera in its modes: where it stands relative to the car, how wide it sees,
 * and when it gives up a view that it can't show. The tests change the car, the mounts or the
 * surroundings, let frames run until the smoothed values settle, and compare the eye in the car's
 * own space. Many waits are therefore part of the test, as a value read too early would still be
 * on its way. Input comes in through the static input calls, simulated devices or direct calls on
 * the rig.
 */
#include "camera_scene.h"
#include "engine/assets/content.h"
#include "engine/audio/audio_listener.h"
#include "engine/input/device.h"
#include "engine/physics/configurable_joint.h"
#include "engine/ui/pointer_event.h"
#include "support/listening.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/cameras/camera_mounts.h"
#include "vehicle/damage_fx/cameras/trackside_cameras.h"
#include "vehicle/driving/input_manager.h"
#include "vehicle/extras/trailer.h"

namespace {

class SimulationCameraTest : public CameraSceneTest {
protected:
    std::vector<Mode> Cycle(int times) {
        std::vector<Mode> modes;
        for (int i = 0; i < times; ++i) {
            Torvex::ChangeCamera();
            // The mode is noted before the frames run, because the camera may drop it within them.
            // So TRUCKTRAILER is listed on a car without a trailer, although the rig is back at
            // TPS two frames later.
            modes.push_back(rig->cameraMode);
            RunFrames(2);
        }
        return modes;
    }
    void Drag(Vector2 pixels) { rig->OnDrag({.delta = pixels}); }
    // The impulse points along the camera's view, so the kick shows up in the z of the pivot's
    // space.
    void Blow(float impulse) { Torvex_Events::OnTorvexCollision(car, {.impulse = rig->transform->Forward() * impulse}); }
};

TEST_F(SimulationCameraTest, BothChaseViewsStayBehindTheCarAndTurnRound) {
    for (const auto kind : {Torvex_Camera::TPSMode::TPS2, Torvex_Camera::TPSMode::TPS1}) {
        rig->tPSMode = kind;
        // The car is turned by 70 one way and then the other, so the camera has to swing round
        // before it can be behind again.
        Torvex::Transport({}, Quaternion::Euler(0, kind == Torvex_Camera::TPSMode::TPS1 ? -70 : 70, 0));
        RunSeconds(4);
        // The distance comes to 2.18 * 2.75, about 6, for this car.
        EXPECT_NEAR(rig->TPSDistance, 2.18f * 2.75f, 0.1f) << "by the car's size";
        EXPECT_NEAR(EyeFromCar().z, -rig->TPSDistance + 0.2f, 0.15f);
        EXPECT_NEAR(EyeFromCar().x, 0, 0.1f);
        EXPECT_NEAR(Eye().Rotation().EulerAngles().x, rig->TPSPitch, 0.5f);
        Torvex_InputManager::OnLookBackCamera(true);
        RunSeconds(4);
        EXPECT_GT(EyeFromCar().z, 5);
        Torvex_InputManager::OnLookBackCamera(false);
    }
    // Driving backwards turns the view as looking back does: the eye ends up in front of the car.
    Hold(0, 1);
    RunSeconds(5);
    EXPECT_GT(EyeFromCar().z, 5) << "in reverse gear";
}

TEST_F(SimulationCameraTest, TheViewWidensWithSpeedAndSwaysWhenDynamic) {
    RunSeconds(2.5);
    EXPECT_NEAR(rig->actualCamera->fieldOfView, 40, 0.1f);
    // Kept as the measure for the same car under throttle, where the dynamic view must fall back
    // by more than 0.1.
    const float standing = EyeFromCar().z;
    rig->TPSDynamic = true;
    Hold(1);
    RunSeconds(2);
    EXPECT_LT(EyeFromCar().z, standing - 0.1f);
    // A speed far beyond the range brings the target to its upper end, 60, from 40 at rest.
    car->Rigid()->SetVelocity({0, 0, 90});
    RunFrames(3);
    EXPECT_EQ(rig->targetFieldOfView, 60);
}

TEST_F(SimulationCameraTest, TheKeyGoesThroughTheViewsThatThereAre) {
    rig->useTopCameraMode = true;
    // Seven changes pass through the six other views and come back to TPS.
    EXPECT_THAT(Cycle(7), testing::ElementsAre(Mode::FPS, Mode::WHEEL, Mode::FIXED, Mode::CINEMATIC, Mode::TOP,
                                               Mode::TRUCKTRAILER, Mode::TPS));
    rig->useTopCameraMode = false;
    // Without these mounts the hood and wheel views have nothing to stand on, and the cycle skips
    // them.
    DestroyNow(car->GetInChildren<Torvex_Exterior_Cameras>()->object);
    EXPECT_THAT(Cycle(3), testing::ElementsAre(Mode::FIXED, Mode::CINEMATIC, Mode::TRUCKTRAILER));
    EXPECT_EQ(rig->cameraMode, Mode::TPS) << "there is no trailer";

    LogCapture log;
    // Asking for a view directly is refused with one message each and leaves the mode as it was.
    // CRASH is refused too, as the key's cycle leaves it out.
    for (const Mode refused : {Mode::FPS, Mode::WHEEL, Mode::CRASH}) rig->ChangeCamera(refused);
    EXPECT_EQ(rig->cameraMode, Mode::TPS);
    EXPECT_THAT(log.messages, testing::ElementsAre(
                                  testing::HasSubstr("ChangeCamera(FPS) ignored - the active vehicle has no Hood"),
                                  testing::HasSubstr("has no Wheel Camera"), testing::HasSubstr("ChangeCamera(CRASH) ignored")));
    rig->useAutoChangeCamera = true;
    RunSeconds(10.1);
    EXPECT_EQ(rig->cameraSwitchCount, 0);
}

TEST_F(SimulationCameraTest, AnotherCarWithoutTheMountIsSeenFromBehind) {
    Show(Mode::FPS);
    EXPECT_LT(Distance(EyeFromCar(), {0, 1.2f, 0.9f}), 0.01f);
    // The new car has no hood mount, so the FPS view can't carry over and the rig falls back to
    // TPS.
    Spawn("TrackCoupe", {20, 0, 0});
    EXPECT_EQ(rig->cameraMode, Mode::TPS);
    EXPECT_LT(EyeFromCar().z, -5);
    Torvex::DeRegisterPlayerVehicle();
    EXPECT_FALSE(rig->cameraTarget.playerVehicle);
}

TEST_F(SimulationCameraTest, AnOrbitStaysWhileStandingAndEndsTwoSecondsIntoADrive) {
    // A pixel turns the orbit by a tenth of a degree, so 900 give 90. The 2000 upwards would give
    // 200 and are held at 70.
    Drag({900, -2000});
    RunSeconds(3);
    EXPECT_NEAR(Eye().Rotation().EulerAngles().y, 90, 1);
    EXPECT_EQ(rig->orbitY, 70);
    Hold(1);
    ASSERT_LT(Until([&] { return car->speed > 10; }), 5);
    // A new drag at speed starts the wait again, and about 2 seconds later the orbit lets go.
    // While the car stood, 3 seconds did not end it.
    Drag({450, 0});
    EXPECT_NEAR(Until([&] { return !rig->IsOrbiting(); }), 2, 0.1);

    InputDevices::Move("<Mouse>/scroll", Vector2{0, -10});
    RunFrames(2);
    EXPECT_NEAR(rig->zoomScroll, -1, 0.01f);
}

TEST_F(SimulationCameraTest, NothingSolidComesBetweenItAndTheCar) {
    // The face towards the car lies at z = -3.5, and the camera stops 0.2 before it, at -3.3.
    const Ref<SceneObject> wall = Wall({0, 2, -4}, {10, 4, 1});
    RunFrames(2);
    EXPECT_NEAR(Eye().Position().z, -3.3f, 0.02f);
    // The same wall on this layer no longer holds the camera back, which returns to its full
    // distance.
    wall->layer = LayerNamed("Torvex_Prop");
    RunFrames(3);
    EXPECT_LT(Eye().Position().z, -5);

    // A thin wall beside the car hides it from the wheel camera, and the rig gives that view up
    // within a few frames.
    Wall({-1.15f, 0.5f, 0}, {0.1f, 1, 1});
    Show(Mode::WHEEL);
    RunFrames(2);
    EXPECT_EQ(rig->cameraMode, Mode::TPS);
}

TEST_F(SimulationCameraTest, ABlowKicksOnceAndTheSpringBringsItBack) {
    // An impulse of 499 lies below what moves the camera.
    Blow(499);
    EXPECT_EQ(rig->collisionRumbleDecay, 0);
    Blow(10000);
    // The second blow comes in the same frame and neither adds to the first nor replaces it: 10000
    // gives a velocity of 10, and it stays 10.
    Blow(20000);
    EXPECT_NEAR(rig->collisionPosVelocity.z, 10, 0.01f);
    RunSeconds(0.1);
    EXPECT_GT(rig->pivot->LocalPosition().z, 0.2f);
    RunSeconds(2);
    EXPECT_LT(rig->pivot->LocalPosition().Length(), 0.001f);

    rig->TriggerCollisionShake(1);
    RunFrames();
    // One frame of the shake narrows the view from 40 to about 38.5. If it went on narrowing in
    // the pause, 30 more frames would take it far below 36.
    EXPECT_NEAR(rig->actualCamera->fieldOfView, 38.5f, 0.05f);
    Time::SetScale(0);
    RunFrames(30);
    EXPECT_GT(rig->actualCamera->fieldOfView, 36) << "a pause does not go on narrowing it";
}

TEST_F(SimulationCameraTest, TheCabinMufflesTheSound) {
    const Ref<AudioSource> hiss = SceneObject::Make("Hiss")->Add<AudioSource>();
    std::vector<float> tone(48000);
    // One wave takes four samples, and 48000 / 4 = 12000 Hz. A second of it holds whole waves, so
    // the loop has no click.
    for (size_t i = 0; i < tone.size(); ++i) tone[i] = 0.2f * static_cast<float>(std::sin(2 * M_PI * static_cast<double>(i) / 4));
    hiss->SetClip(AudioClip::Make("12 kHz", tone, 1, 48000));
    hiss->loop = true;
    // Without spatial blend the level doesn't depend on where the camera is, so a change comes
    // from the filter.
    hiss->spatialBlend = 0;
    hiss->Play();
    for (const auto& [mode, level] : {std::pair(Mode::FPS, 0.f), {Mode::TPS, 0.2f}}) {
        Show(mode);
        RunSeconds(1);
        EXPECT_NEAR(Recording::Of(0.2).LevelAt(12000), level, 0.03f);
    }
    EXPECT_FALSE(rig->interiorLowPassFilter->IsEnabled());
}

TEST_F(SimulationCameraTest, TheFixedCameraZoomsAfterTheCarAndLeapsAheadOfIt) {
    Transform& fixed = *Torvex_Camera::FixedCamera()->transform;
    fixed.SetPosition(rig->GetPlayerPosition() + Vector3{4.9f, 0, 0});
    Show(Mode::FIXED);
    // The view narrows from 70 with the distance; at 4.9 to the side it is 70 - 7.35 = 62.65.
    EXPECT_NEAR(rig->targetFieldOfView, 70 - 50 * 0.147f, 0.2f);

    // At 60 behind, the car is out of reach, and the camera jumps to a place 45 ahead of it.
    fixed.SetPosition({0, 5, -60});
    RunFrames();
    EXPECT_NEAR(fixed.Position().Flat().Length(), 45, 0.3f);
    EXPECT_GT(fixed.Position().z, 43);
    // The near face stands at z = 20, so the new place is cut short to 17, 3 before the wall.
    Wall({0, 2, 20.5f}, {40, 4, 1});
    Torvex_Camera::FixedCamera()->ChangePosition();
    EXPECT_NEAR(fixed.Position().z, 17, 0.15f);
    Show(Mode::TPS);
    EXPECT_FALSE(Torvex_Camera::FixedCamera()->canTrackNow);
}

TEST_F(SimulationCameraTest, TheCinematicCameraLooksBackAndTheTopOneDown) {
    Show(Mode::CINEMATIC);
    // A lens below the cinematic camera sets the field of view, which the rig's own camera then
    // takes over.
    SceneObject::Make("Lens", Torvex_Camera::CinematicCamera()->transform)->Add<Torvex_FOVForCinematicCamera>()->FOV = 25;
    RunSeconds(3);
    EXPECT_NEAR(EyeFromCar().z, 10, 0.2f);
    EXPECT_NEAR(rig->actualCamera->fieldOfView, 25, 0.1f);

    rig->useOrthoForTopCamera = true;
    Show(Mode::TOP);
    RunSeconds(2);
    EXPECT_NEAR(EyeFromCar().y, 71.4f, 0.5f);
    EXPECT_TRUE(rig->actualCamera->orthographic);
    EXPECT_NEAR(rig->actualCamera->orthographicSize, 10, 0.1f);
    Show(Mode::TPS);
    // Leaving the top view must undo the orthographic projection, or the chase view would keep it.
    EXPECT_FALSE(rig->actualCamera->orthographic);
}

TEST_F(SimulationCameraTest, ItStepsBackForATrailer) {
    // The hitch has to be on the car before the trailer can be attached to it.
    SceneObject::Make("Hitch", car->OtherAddonsManager()->transform)->Add<Torvex_TrailerAttacher>();
    const auto trailer = Clone(Assets::Load<SceneObject>("TrackTrailer"), {0, 0, -5.5f}, {})->Get<Torvex_TrailerController>();
    RunSeconds(2.5);
    // Read after the distance has settled, so that it can serve for both comparisons: more than 3
    // further with the trailer, and the same again without it.
    const float alone = rig->TPSDistance;
    trailer->AttachTrailer(car);
    RunSeconds(3.5);
    EXPECT_EQ(rig->cameraMode, Mode::TRUCKTRAILER);
    EXPECT_GT(rig->TPSDistance, alone + 3);
    trailer->DetachTrailer();
    RunSeconds(2.5);
    EXPECT_EQ(rig->cameraMode, Mode::TPS);
    EXPECT_NEAR(rig->TPSDistance, alone, 0.1f);
}

TEST_F(SimulationCameraTest, AHoodCamerasJointFindsItsCarOrGoes) {
    const auto mount = [](Transform* parent) {
        const Ref<SceneObject> object = SceneObject::Make("Hood", parent);
        object->Add<RigidBody>()->SetInterpolation(Interpolation::Interpolate);
        object->Add<ConfigurableJoint>();
        return object->Add<Torvex_HoodCamera>();
    };
    LogCapture log;
    // One mount hangs on the car and the other on nothing. The first gets the car's body for its
    // joint and loses its interpolation; the second can't find a car, warns, and loses both joint
    // and body.
    const Ref<Torvex_HoodCamera> tied = mount(car->transform), loose = mount(nullptr);
    loose->CheckJoint();
    tied->FixShake();
    // Gives the corrections a few frames to take effect before the joints and bodies are looked
    // at.
    RunFrames(3);
    EXPECT_EQ(tied->Get<ConfigurableJoint>()->connectedBody, car->Rigid());
    EXPECT_EQ(tied->Get<RigidBody>()->GetInterpolation(), Interpolation::None);
    EXPECT_TRUE(log.Has("Hood camera on Hood has a ConfigurableJoint with no connected body"));
    EXPECT_FALSE(loose->Get<ConfigurableJoint>() || loose->Get<RigidBody>());
}

}  // namespace
