/*
 * Checks that the driver puts the right cube on a track's reflection probe as the camera moves:
 * that of the nearest point, a blend between two points, or the probe's own when the set cannot be
 * used. The fixture builds a made-up track whose cubes have plain colours, so the colour seen in a
 * chrome ball tells which cube is in force. Other tests read the driver's counters and log for
 * loading, misses and retries. Two tests look at how a renderer picks probes or the track's
 * default, and the last one runs a real race.
 */
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/cube_capture.h"
#include "engine/render/gl.h"
#include "engine/render/light.h"
#include "engine/render/reflection_probe.h"
#include "engine/render/renderer.h"
#include "engine/text/format.h"
#include "foundation/graphics/track_default_reflection.h"
#include "graphics/road_reflections/track_reflection_debug_overlay.h"
#include "graphics/road_reflections/track_reflection_driver.h"
#include "graphics/road_reflections/track_reflection_set.h"
#include "support/race_test.h"

namespace {

using Holding = TrackReflectionDriver::Holding;

// The colour is captured by value because the drawing happens later, when the cube is needed and
// this call has long returned.
Ref<CubeTexture> CubeOf(Color color) {
    const Ref<CubeTexture> cube = New<CubeTexture>(16);
    cube->DrawWhenNeeded([color](CubeTexture& into, int face) {
        const Ref<RenderTarget> picture = New<RenderTarget>(16, 16);
        picture->Begin();
        picture->Clear(color);
        into.SetFace(face, *picture);
        into.BuildMips();
    });
    return cube;
}

// A straight track with a point every 100 m, red and green by turns, and a ball of chrome before the camera.
class Reflections : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        set = New<TrackReflectionSet>();
        set->closedLoop = false;
        for (int i = 0; i < 12; ++i) {
            set->points.push_back(
                {.id = i, .position = {0, 0, 100.f * i}, .distance = 100.f * i, .cube = Format("Straight{0}", i)});
            // Kept under the name the point carries, so the driver finds the cube by its key as it
            // would a real asset. Even points are red and odd ones green.
            Assets::Keep(CubeOf(i % 2 ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1}), set->points.back().cube);
        }
        Assets::Keep(set, "Straight");
        // Post effects are off so that the colours read back are those of the cubes. Full metal
        // and full smoothness make the ball a mirror.
        camera =
            Clone(MakeContent(Json::Parse(R"({ "tag": "MainCamera", "components": [{ "kind": "Camera", "postEffects": false }],
            "children": [{ "position": [0, 0, 2], "components": [{ "kind": "MeshFilter", "mesh": "@SphereMesh" }, { "kind": "MeshRenderer",
            "materials": [{ "kind": "Material", "shader": "Lit", "floats": { "_Metallic": 1, "_Smoothness": 1 } }] }] }] })"),
                              "Eye")
                      .As<SceneObject>())
                ->Get<Camera>();
        // Made inactive, so that the driver starts only once the probe has its own cube and the
        // driver its set. Blue stands for the probe's own, as no point uses it.
        const Ref<SceneObject> track = SceneObject::Make("Track", nullptr, false);
        probe = track->Add<ReflectionProbe>();
        probe->texture = own = CubeOf({0, 0, 1, 1});
        driver = track->Add<TrackReflectionDriver>();
        driver->standardSet = "Straight";
        track->SetActive(true);
    }
    void TearDown() override {
        // Asked before the base class tears down, while the errors of this test can still be read.
        if (HasGl()) EXPECT_EQ(gl.GetError(), GLenum{GL_NO_ERROR});
        EngineTest::TearDown();
        // Tests set DebugMode and DebugSetLevel, which are static and would carry over.
        TrackReflectionDriver::ResetStatics();
    }
    void StandAt(float z) const {
        camera->transform->SetPosition({0, 0, z});
        RunFrames(4);
    }
    // Speed is in metres a second at 60 frames a second: 60 moves the camera 1 m a frame, and 80
    // about 1.33 m.
    void Drive(float metres, float speed) const {
        for (float gone = 0; gone < metres; gone += speed / 60) {
            camera->transform->SetPosition(camera->transform->Position() + Vector3{0, 0, speed / 60});
            RunFrames();
        }
    }
    // The ball sits straight ahead of the camera, so the middle pixel shows its reflection.
    Color Chrome() const {
        const Ref<RenderTarget> picture = New<RenderTarget>(32, 32);
        camera->Render(*picture);
        return picture->Read().ColorAt(16, 16);
    }

    Ref<TrackReflectionSet> set;
    Ref<Camera> camera;
    Ref<ReflectionProbe> probe;
    Ref<CubeTexture> own;
    Ref<TrackReflectionDriver> driver;
    LogCapture log;
};

TEST_F(Reflections, ChromeShowsTheNearestCubeABlendHalfWayAndTheProbesOwnWhenItIsOff) {
    StandAt(10);
    EXPECT_EQ(driver->Current(), Holding::A);
    EXPECT_TRUE(Chrome().r > 0.7f && Chrome().g < 0.1f && Chrome().b < 0.1f);
    EXPECT_TRUE(log.Has("TRACKREFL cubes ready pair=000-001"));
    StandAt(40);
    // Blending takes up the middle 50 m between two points, from 25 to 75: (40 - 25) / 50 = 0.3.
    // That is why 10 shows pure red and 80 pure green.
    EXPECT_NEAR(driver->Alpha(), 0.3f, 1e-3f);
    EXPECT_TRUE(Chrome().r > Chrome().g + 0.1f && Chrome().g > 0.4f);
    EXPECT_THAT(driver->StateText(),
                testing::HasSubstr("seg=0 pair=0-1 ids=000-001 d=40.0 off=0.0 a=0.300 hold=Blend tex=RT16/r11"));
    EXPECT_THAT(TrackReflectionDebugOverlay::Lines()[2], testing::HasSubstr("blend RT 16 px"));
    StandAt(80);
    EXPECT_TRUE(Chrome().g > 0.7f && Chrome().r < 0.1f);

    // Mode 0 switches the driver off while it runs. The probe goes back to blue, and the set, the
    // blend texture and the held cubes must be let go, down to graphics memory.
    TrackReflectionDriver::DebugMode = 0;
    RunFrames();
    EXPECT_TRUE(Chrome().b > 0.7f && Chrome().g < 0.1f);
    EXPECT_TRUE(!driver->Set() && !driver->BlendTexture() && driver->HeldCubes() == 0);
    EXPECT_FALSE(Assets::Load<CubeTexture>("Straight1")->IsInGraphicsMemory());
}

TEST_F(Reflections, CubesAreHeldByTheSpeedAndBlendedAtTheRateWithoutDrawingAnything) {
    // Read before the driver holds a cube; the same count must stand again at the end.
    const int64_t textures = GraphicsMemory::textures;
    StandAt(300);
    EXPECT_EQ(driver->HeldCubes(), 4);
    Drive(300, 80);
    EXPECT_EQ(driver->Reach, 3);
    const int before = driver->Updates();
    Drive(100, 80);
    // One stretch of 100 m has one blend of 50 m. At 80 m a second that lasts 0.625 s, and at 15
    // updates a second it makes about 9.4.
    EXPECT_NEAR(driver->Updates() - before, 50.0 / 80 * 15, 1);
    EXPECT_EQ(driver->WindowMisses + driver->HoldMisses, 0);
    EXPECT_EQ(driver->MaxHeldCubes(), 9);  // one that is behind stays for a second

    // A jump from far down the track back to 10 m cannot be followed from the last segment, so it
    // costs exactly one search through the whole track.
    const int searches = driver->FullSearches;
    StandAt(10);
    EXPECT_EQ(driver->FullSearches, searches + 1);
    EXPECT_LE(driver->HeldCubes(), 6);
    EXPECT_EQ(GraphicsMemory::textures, textures);
}

TEST_F(Reflections, AMissingCubeIsToldOnceAndTheProbeShowsItsOwnThere) {
    // The key leads to no asset. The drive ends at 95 m, well past the blend and nearest to this
    // point.
    set->points[1].cube = "Nowhere";
    StandAt(10);
    Drive(85, 60);
    EXPECT_EQ(probe->texture, own);
    EXPECT_TRUE(log.Has("TRACKREFL cube P001 has no valid key") && log.Has("TRACKREFL miss window seg=0 id=001"));
    // The missing cube is wanted over many frames, yet each counter goes up just once.
    EXPECT_TRUE(driver->WindowMisses == 1 && driver->HoldMisses == 1);
}

TEST_F(Reflections, WhatCannotBeUsedLeavesTheProbeItsOwnAndSaysWhy) {
    // The driver is off during the change and looks at its set afresh when it comes back on. At 50
    // m a working driver shows a blend, so the probe holding its own cube must go together with
    // being invalid.
    const auto after = [&](const std::function<void()>& change) {
        driver->SetEnabled(false);
        change();
        driver->SetEnabled(true);
        StandAt(50);
        EXPECT_EQ(probe->texture == own, !driver->IsValid());
        return driver->Invalid().value_or("");
    };
    // The changes pile up from line to line unless one takes an earlier one back, as the empty
    // shader does for "Lit".
    EXPECT_EQ(after([&] { driver->blendShader = Shader::Find("Lit"); }), "blend shader missing or unsupported");
    EXPECT_EQ(after([&] { driver->blendShader = nullptr; }), "");
    EXPECT_EQ(after([&] { TrackReflectionDriver::DebugSetLevel = 1; }), "");  // there is no high set
    // With no high set to load, the driver falls back to level 0 and stays valid.
    EXPECT_EQ(driver->LoadedLevel(), 0);
    // Point 2 also stands at 200, and distances have to rise from point to point; equal is not
    // enough.
    EXPECT_EQ(after([&] { set->points[3].distance = 200; }), "P003 not after P002");
    // The fault at point 3 is still there, but the points are checked in order, so point 2 is
    // named first.
    EXPECT_EQ(after([&] { set->points[2].cube.clear(); }), "P002 has no cubemap");
    EXPECT_EQ(after([&] { driver->standardSet.clear(); }), "no set");
    EXPECT_EQ(after([&] { driver->standardSet = "Nowhere"; }), "set load failed");
    // One second past the delay leaves room for a single retry: one line for the first failure and
    // one for the retry, not one a frame.
    RunSeconds(TrackReflectionDriver::RetryDelay + 1);
    EXPECT_EQ(std::ranges::count_if(log.messages,
                                    [](const std::string& line) { return line.starts_with("TRACKREFL set level=0 failed"); }),
              2);
}

TEST_F(Reflections, WhatOthersPutOnTheProbeBecomesItsOwnAndAnOverrideServesInPlaceOfTheSet) {
    StandAt(10);
    // Somebody else replaces the texture while the driver is at work. The driver takes this one as
    // the probe's own from now on and puts its cube back, which counts as one reassert.
    const Ref<CubeTexture> other = probe->texture = CubeOf(Color::White());
    const Ref<TrackReflectionSet> twoPoints = New<TrackReflectionSet>();
    twoPoints->points = {{.memory = CubeOf(Color::Black())},
                         {.position = {0, 0, 900}, .distance = 900, .memory = CubeOf(Color::Black())}};
    RunFrames();
    EXPECT_EQ(driver->Reasserts, 1);
    driver->OverrideSet(twoPoints);
    RunFrames();
    // Cubes given in memory are used as they are; nothing is loaded for them, so none count as
    // held.
    EXPECT_TRUE(probe->texture == twoPoints->points[0].memory && driver->HeldCubes() == 0);
    driver->OverrideSet(nullptr);
    StandAt(50);
    EXPECT_EQ(driver->Current(), Holding::Blend);
    driver->SetEnabled(false);
    // What comes back is the white cube put there later, not the blue one from SetUp.
    EXPECT_EQ(probe->texture, other);
}

TEST_F(Reflections, ACapturedCubeAndItsBlendShowEachThingWhereItStands) {
    const Ref<SceneObject> wall = Clone(Assets::Load<SceneObject>("Box"));
    // The wall is alone on layer 17 and the capture takes in just that layer, so red in the cube
    // can come only from the wall.
    wall->layer = 17;
    wall->transform->SetLocalScale({8, 8, 8});
    wall->Get<Renderer>()->SetOwnColor(Color{1, 0, 0, 1});
    const Ref<Camera> outside = SceneObject::Make("Outside", nullptr, false)->Add<Camera>();
    // The narrow view keeps the middle pixel on the centre of the ball, where the mirrored
    // direction points straight back.
    outside->fieldOfView = 5;
    const Vector3 ball = {0, 0, 52};
    // Each direction has another largest axis, so each of the six faces gets its turn. The smaller
    // parts are unequal and not zero, so a face that is turned or mirrored would put the wall
    // elsewhere.
    for (const Vector3 way :
         {Vector3{1, 0.6f, 0.5f}, {-1, 0.6f, 0.5f}, {0.5f, 1, 0.6f}, {0.5f, -1, 0.6f}, {0.5f, 0.6f, 1}, {0.5f, 0.6f, -1}}) {
        wall->transform->SetPosition(ball + way * 20);
        const Ref<TrackReflectionSet> captured = New<TrackReflectionSet>();
        const Ref<CubeTexture> cube = CubeCapture{.position = ball, .size = 32, .cullingMask = 1 << 17}.MakeCube();
        // Both points have the same cube, so at 50 m the blend must look like the capture itself,
        // and a face that blending turned would show.
        captured->points = {{.memory = cube}, {.position = {0, 0, 100}, .distance = 100, .memory = cube}};
        driver->OverrideSet(captured);
        StandAt(50);
        ASSERT_EQ(driver->Current(), Holding::Blend);
        // The middle of a ball mirrors what is behind the eye.
        outside->transform->SetPose(ball + way * 2, Quaternion::LookRotation(-way));
        const Ref<RenderTarget> picture = New<RenderTarget>(32, 32);
        outside->Render(*picture);
        EXPECT_GT(picture->Read().ColorAt(16, 16).r, picture->Read().ColorAt(16, 16).b * 2) << way.x << way.y << way.z;
    }
}

TEST_F(Reflections, AThingOnTheEdgeOfAProbeBlendsAsItsUsageSays) {
    using enum ReflectionProbeUsage;
    // Walks a copy, since switching off a probe's object may change the list itself.
    for (ReflectionProbe* roads : std::vector(ReflectionProbe::All())) roads->object->SetActive(false);
    Clone(Assets::Load<SceneObject>("Daylight"));
    Scenes::FindFirst<Environment>()->reflection = CubeOf({0, 0, 1, 1});
    const Ref<Renderer> ball = camera->GetInChildren<Renderer>();
    const auto probeAt = [&](float aside, float size, Color color) {
        const Ref<ReflectionProbe> probe = SceneObject::Make("Probe")->Add<ReflectionProbe>();
        probe->texture = CubeOf(color);
        probe->size = Vector3::One() * size;
        probe->transform->SetPosition(ball->GetBounds().center + Vector3{aside, 0, 0});
    };
    // Names the channels that are clearly present, so "rb" means that red and blue both show.
    const auto seenWith = [&](ReflectionProbeUsage usage) {
        ball->reflectionProbeUsage = usage;
        const Color seen = Chrome();
        return std::string(seen.r > 0.4f ? "r" : "") + (seen.g > 0.4f ? "g" : "") + (seen.b > 0.4f ? "b" : "");
    };
    // Half the size is 10, so the side of the box lies just 0.05 m beyond the middle of the ball,
    // and part of the ball stands outside. The rest is filled from the sky only where the usage
    // asks for it.
    probeAt(9.95f, 20, {1, 0, 0, 1});
    EXPECT_EQ(seenWith(Off), "b");
    EXPECT_EQ(seenWith(BlendProbes), "r");
    EXPECT_EQ(seenWith(BlendProbesAndSkybox), "rb");
    // This box holds the whole ball, so it takes the share that the small one leaves. Simple does
    // not mix and keeps to red.
    probeAt(0, 100, {0, 1, 0, 1});
    EXPECT_EQ(seenWith(Simple), "r");
    EXPECT_EQ(seenWith(BlendProbes), "rg");
    // With an anchor, a point is judged instead of the extent of the ball, and that point lies
    // inside the red box.
    ball->probeAnchor = ball->transform;
    EXPECT_EQ(seenWith(BlendProbes), "r");
}

TEST_F(Reflections, WhatTakesNoProbeMirrorsTheTracksDefaultWhileThatIsEnabled) {
    Clone(Assets::Load<SceneObject>("Daylight"));
    camera->GetInChildren<Renderer>()->reflectionProbeUsage = ReflectionProbeUsage::Off;
    std::vector<bool> told;
    Subscriptions hearing{nullptr};
    hearing.Add(TrackDefaultReflection::ActiveChanged, [&](bool on) { told.push_back(on); });
    const Ref<TrackDefaultReflection> usual = SceneObject::Make("Default")->Add<TrackDefaultReflection>();
    // Off while the cube and the strength are set. The list below has one true and one false, so
    // what happened before the cube was there told nobody.
    usual->SetEnabled(false);
    usual->cube = CubeOf({1, 0, 1, 1});
    usual->intensity = 0.5f;
    usual->SetEnabled(true);
    EXPECT_TRUE(Chrome().r > 0.5f && Chrome().g < 0.2f && TrackDefaultReflection::Active());
    usual->SetEnabled(false);
    EXPECT_TRUE(!Environment::Current().reflection && Environment::Current().reflectionIntensity == 1);
    EXPECT_THAT(told, testing::ElementsAre(true, false));
    // The handler writes into a local list, so it is dropped before that list goes.
    hearing.Clear();
}

TEST_F(RaceTest, ARoadBringsItsReflectionsAndARaceMissesNone) {
    Start("ch1_career/3", {.traffic = false});
    RunSeconds(12);
    const Ref<TrackReflectionDriver> driver = TrackReflectionDriver::Active;
    ASSERT_TRUE(driver && driver->IsValid());
    EXPECT_NE(driver->Current(), Holding::Original);
    // Both sides are squared, so this asks for less than 15 m between the sample and the line of
    // points.
    EXPECT_LT(driver->LastSample().sqrOffset, 15 * 15);
    // After 12 seconds the car must have left the first segment, which shows that the driver
    // follows the race.
    EXPECT_GT(driver->LastSample().segment, 0);
    EXPECT_EQ(driver->WindowMisses + driver->HoldMisses, 0);
    EXPECT_FALSE(driver->Set()->IsStale(0));
}

}  // namespace
