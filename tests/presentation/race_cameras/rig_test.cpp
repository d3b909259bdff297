// The rig on the player's car, without a race around it.
#include "engine/camera/camera_brain.h"
#include "engine/camera/parts/camera_follow.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "foundation/holders/race_camera_tuning.h"
#include "presentation/race_cameras/feel/camera_dynamics.h"
#include "presentation/race_cameras/feel/speed_lines.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "presentation/race_cameras/rig/camera_buttons.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "presentation/race_cameras/rig/camera_mode_set.h"
#include "presentation/race_cameras/rig/camera_switcher.h"
#include "presentation/race_cameras/rig/camera_tuning_applier.h"
#include "presentation/race_cameras/rig/cockpit_visibility.h"
#include "vehicle_bridge/bridged_car.h"

namespace {

using enum RaceCameraMode;

struct RigTest : BridgedCarTest {
    void Mount(const std::string& name = "Tessen", RaceCameraMode preferred = Unset) {
        if (camera) DestroyNow(camera->object);
        camera = SceneObject::Make("Camera")->Add<Camera>();
        camera->object->Add<CameraBrain>();
        Build(name);
        AddPart<PlayerCamRigCameraBinder>();
        AddPart<RaceCameraCockpitVisibility>();
        Wake();
        switcher = object->GetInChildren<InRaceCamRigCameraSwitcher>(true);
        director = switcher->director;
        director->SetTrackingTarget(object->transform);
        switcher->Configure(Assets::Load<RaceCameraModeSet_SO>("Race Camera Modes"), preferred, tuning,
                            New<RaceCameraTuningRanges_SO>());
        switcher->OnEnableInit();
        RunSeconds(0.1);
    }
    Vector3 Eye() const { return object->transform->ToLocal(camera->transform->Position()); }
    bool LooksBack() const { return camera->transform->Forward().z < -0.9f; }
    bool IsInsideTheCar() const {
        return std::ranges::any_of(
            object->transform->Find("ColliderMesh")->GetAllInChildren<Collider>(),
            [&](const Ref<Collider>& box) { return box->GetBounds().Contains(camera->transform->Position()); });
    }

    Ref<Camera> camera;
    Ref<InRaceCamRigCameraSwitcher> switcher;
    Ref<RaceCameraDirector> director;
    RaceCameraTuning tuning;
};

TEST_F(RigTest, TheButtonGoesThroughAllViewsAndOverTheCar) {
    for (const char* name : {"Haulden", "Umbrel", "Ambulance"}) {
        Mount(name);
        const Ref<Renderer> windows = object->transform->FindDeep("Windows LOD1")->Get<Renderer>();
        for (RaceCameraMode next : {ChaseNear, Bonnet, Cockpit, ChaseFar}) {
            RaceHub::ChangeCamera();
            for (int frame = 0; frame < 40; ++frame) {
                RunFrames(1);
                ASSERT_TRUE(next == Cockpit || Eye().z > 0.3f || !IsInsideTheCar())
                    << name << " on the way to " << EnumName(next);
            }
            EXPECT_EQ(director->LiveChild(), director->GetCameraForMode(next));
            EXPECT_EQ(windows->IsEnabled(), next != Cockpit);
        }
        DestroyNow(object);
    }
}

TEST_F(RigTest, TheRoadAheadIsSeenOverEveryRoof) {
    for (const char* name : {"Wick", "Haulden", "Ambulance"})
        for (RaceCameraMode mode : {ChaseFar, ChaseNear}) {
            Mount(name, mode);
            const Vector3 eye = camera->transform->Position(), bumper = Position() + Vector3{0, 0.5f, 25};
            RayHit hit;
            EXPECT_FALSE(Physics::Raycast({eye, (bumper - eye).Normalized()}, hit, 20)) << name << ", " << EnumName(mode);
            DestroyNow(object);
        }
}

TEST_F(RigTest, LookingBackCutsAndOnlyTheFirstFingerCounts) {
    Mount("Tessen", Cockpit);
    ASSERT_EQ(switcher->ActiveMode(), Cockpit);
    LookBackCameraButton& button = *SceneObject::Make("Button")->Add<LookBackCameraButton>();
    PointerEvent first{.pointer = 0}, second{.pointer = 1};
    button.OnPointerDown(first);
    button.OnPointerDown(second);
    button.OnPointerUp(second);
    RunFrames(1);
    EXPECT_TRUE(LooksBack());
    button.SetEnabled(false);
    RunFrames(1);
    EXPECT_FALSE(LooksBack());
}

TEST_F(RigTest, ReversingSwingsTheViewRoundTheCarAndBack) {
    Mount();
    Move("<Keyboard>/s", 1);
    for (int frame = 0; frame < 240; ++frame) {
        RunFrames(1);
        ASSERT_GT(Eye().Flat().Length(), 4);
    }
    EXPECT_TRUE(LooksBack());
    EXPECT_EQ(RaceHub::ChangeDravikCameraMode("cockpit"), "ChaseFar");
    RunSeconds(1);
    EXPECT_FALSE(LooksBack());
}

TEST_F(RigTest, ACutIsOnlyKeptForTwoFrames) {
    Mount();
    const VirtualCameraBase &from = *director->GetCameraForMode(ChaseFar), &to = *director->GetCameraForMode(ChaseNear);
    for (int frames : {2, 3}) {
        director->RequestCut();
        RunFrames(frames);
        EXPECT_EQ(director->LookupBlend(from, to).IsCut(), frames == 2);
    }
    LogCapture log;
    director->PushOverride(RaceCameraOverrideMode::Tunnel, true);
    EXPECT_TRUE(log.Has("Tunnel icin override slot yok"));
    EXPECT_EQ(director->ActiveOverride, RaceCameraOverrideMode::None);
}

TEST_F(RigTest, TheSlidersMoveTheCamerasFromHowTheyWere) {
    using enum RaceCameraTuningParameter;
    Mount();
    const Vector3 before = Eye();
    tuning.Set(ChaseFar, Height, 1);
    tuning.Set(ChaseFar, Distance, 1);
    tuning.Set(ChaseFar, Shake, 0);
    for (int i = 0; i < 2; ++i) switcher->tuningApplier->ApplyAll(tuning);
    RunFrames(1);
    EXPECT_NEAR(Eye().y, before.y + 0.8f, 0.05f);
    EXPECT_NEAR(Eye().z, before.z - 2.5f, 0.05f);
    EXPECT_EQ(director->Get<RaceCameraDynamics>()->ShakeMultiplier, 0);
    switcher->CycleMode();
    EXPECT_EQ(director->Get<RaceCameraDynamics>()->ShakeMultiplier, 1);
    for (RaceCameraTuningParameter parameter : {Height, Distance, Pitch, Shake, Fov, Damping}) {
        EXPECT_EQ(switcher->tuningApplier->IsParameterSupported(Cockpit, parameter), parameter == Fov);
        EXPECT_EQ(switcher->tuningApplier->IsParameterSupported(Bonnet, parameter),
                  parameter == Fov || parameter == Pitch || parameter == Shake);
    }
}

TEST_F(RigTest, SpeedWidensTheViewAndTheCarStaysSteadyInIt) {
    Mount("Umbrel");
    const float standing = camera->fieldOfView;
    body->SetVelocity({0, 0, 75});
    Torvex_StartSpeedSync::MatchWheelsAndGear(car, 270);
    RunSeconds(4);
    EXPECT_GT(camera->fieldOfView, standing + 10);
    for (int frame = 0; frame < 60; ++frame) {  // frames and physics steps do not keep time with each other
        const Vector3 before = Eye();
        RunFrames(1);
        ASSERT_LT(Distance(Eye(), before), 0.02f);
    }
}

TEST_F(RigTest, TheViewSwingsAfterTheCarAlikeAtEveryFrameRate) {
    std::vector<Vector3> eyes;
    for (const int rate : {20, 60, 240}) {
        Mount();
        body->SetKinematic(true);
        body->SetInterpolation(Interpolation::None);
        const Vector3 start = Position();
        Clocks::DriveByHand(1.0 / rate);
        for (int frame = 1; frame <= rate / 2; ++frame) {
            const float time = static_cast<float>(frame) / static_cast<float>(rate);
            object->transform->SetPose(start + Vector3{0, time, 60 * time}, Quaternion::Euler(0, 60 * time, 0));
            RunFrames(1);
        }
        Clocks::DriveByHand(1 / 60.0);
        eyes.push_back(Eye());
        DestroyNow(object);
    }
    EXPECT_GT(std::abs(eyes[0].x), 0.5f) << "it lags";
    EXPECT_LT(Distance(eyes[0], eyes[1]), 0.05f);
    EXPECT_LT(Distance(eyes[2], eyes[1]), 0.05f);
}

TEST_F(RigTest, SpeedLinesStayWhileNitroOrAJumpLasts) {
    Mount();
    SpeedLineManager_Street& lines = *SceneObject::Make("Lines")->Add<SpeedLineManager_Street>();
    lines.particleObject = SceneObject::Make("Streaks", nullptr, false);
    CarHub::PlayerCarSpawned(object->GetInChildren<IDravikProxy>());
    RaceHub::RaceStarted();
    RunSeconds(0.5);
    EXPECT_FALSE(lines.particleObject->IsActive());
    body->SetVelocity({0, 5, 0});
    RunSeconds(0.5);
    EXPECT_TRUE(lines.particleObject->IsActive());
    RaceHub::PlayerCarUseNitro(true);
    RunSeconds(3);
    EXPECT_TRUE(lines.particleObject->IsActive());
    RaceHub::PlayerCarUseNitro(false);
    EXPECT_FALSE(lines.particleObject->IsActive());
}

TEST(RaceCameraModes, TheStartIsAlwaysOneOfTheList) {
    const Ref<RaceCameraModeSet_SO> modes = New<RaceCameraModeSet_SO>();
    modes->defaultMode = Bonnet;
    modes->cyclableModes = {ChaseFar, ChaseNear};
    EXPECT_EQ(modes->ResolveStartMode(Cockpit), ChaseFar);
    EXPECT_EQ(modes->ResolveStartMode(ChaseNear), ChaseNear);
    EXPECT_EQ(modes->TryGetNext(Cockpit), ChaseFar);
    modes->allowPlayerPreference = false;
    EXPECT_EQ(modes->ResolveStartMode(ChaseNear), ChaseFar);
}

float FirstPeak(JoltFeel& jolts, float frame) {
    float peak = 0;
    for (float time = 0; time < 4; time += frame) {
        jolts.Step(0, frame);
        peak = std::max(peak, jolts.kickOffset);
    }
    return peak;
}

TEST(CameraJolts, AnUpshiftKicksAsFarAsItShouldAtEveryFrameRate) {
    for (float frame : {1 / 25.f, 1 / 144.f}) {
        JoltFeel jolts;
        jolts.OnGearChanged(0, 15);
        jolts.OnGearChanged(1, 15);
        EXPECT_EQ(FirstPeak(jolts, frame), 0);
        jolts.OnGearChanged(2, 25);
        EXPECT_NEAR(FirstPeak(jolts, frame), 0.22f, 0.015f);
        EXPECT_NEAR(jolts.kickOffset, 0, 0.001f);
    }
}

TEST(CameraJolts, OfTwoImpactsInAMomentOnlyTheFirstCounts) {
    JoltFeel jolts;
    jolts.OnImpact(15, 50, 10);
    jolts.OnImpact(40, 50, 10.2);
    EXPECT_NEAR(FirstPeak(jolts, 1 / 60.f), 0.4f, 0.03f);
}

TEST_F(EngineTest, ANearMissWaitsUntilTheOtherCarIsAlongside) {
    const Ref<Transform> player = SceneObject::Make("Player")->transform, van = SceneObject::Make("Van")->transform;
    van->SetPosition({-2, 0, 6});
    NearMissFeel feel;
    const auto pass = [&](float seconds) {
        for (float time = 0; time < seconds; time += 0.01f) feel.Step(player, 0.01f);
    };
    feel.OnNearMiss(van, {-0.4f, 0, 6}, 200, player);
    pass(0.3f);
    EXPECT_EQ(feel.nearMissSigned, 0);
    van->SetPosition({-2, 0, -0.1f});
    pass(0.2f);
    EXPECT_LT(feel.nearMissSigned, -0.5f);
    pass(3);
    EXPECT_EQ(feel.nearMissSigned, 0);
}

}  // namespace
