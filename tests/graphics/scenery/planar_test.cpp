/*
 * Draws a polished floor through a tilted camera and checks what its mirror shows and how often
 * the mirror is drawn anew. The fixture counts finished reflection cameras through a render event,
 * and the tests either read the middle pixel or compare that count over a number of frames. A
 * mirror picture is kept while nothing changes, so a test that alters the scene has to mark the
 * content as changed.
 */
#include "cars/paint/car_material_name.h"
#include "engine/render/camera.h"
#include "engine/render/drawing.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "foundation/events/subscriptions.h"
#include "graphics/scenery/planar_reflection.h"
#include "support/engine_test.h"

namespace {

class PolishedFloor : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Clone(Assets::Load<SceneObject>("Daylight"));
        floor = Clone(Assets::Load<SceneObject>("ShowroomFloor"))->Get<PlanarReflection>();
        camera = Clone(Assets::Load<SceneObject>("Camera"), {0, 1, -4}, Quaternion::Euler(20, 0, 0))->Get<Camera>();
        camera->postEffects = false;
        camera->target = New<RenderTarget>(64, 64);
        hearing.Add(Camera::OnAfterRender, [this](Camera& drawn) { mirrorings += drawn.kind == CameraKind::Reflection; });
    }
    void TearDown() override {
        // The handler captures the fixture, so it goes before the base takes the scene down.
        hearing.Clear();
        EngineTest::TearDown();
    }
    int MirroringsIn(int frames, float step) {
        mirrorings = 0;
        for (int i = 0; i < frames; ++i) {
            RunFrames();
            camera->transform->SetPosition(camera->transform->Position() + Vector3{step, 0, 0});
            camera->Render();
        }
        return mirrorings;
    }
    Color Middle() {
        // Without this a camera at rest would show the mirror picture from before the box was
        // placed or moved.
        ReflectionContent::MarkChanged();
        camera->Render();
        return camera->target->Read().ColorAt(32, 32);
    }

    Ref<PlanarReflection> floor;
    Ref<Camera> camera;
    Subscriptions hearing{nullptr};
    int mirrorings = 0;
};

TEST_F(PolishedFloor, MirrorsWhatStandsOnItAndNothingBelowIt) {
    const Color bare = Middle();
    // The look meets the floor at z = -1.25, and from there rises again.
    const Ref<SceneObject> box = Clone(Assets::Load<SceneObject>("Box"), {0, 1.2f, 2}, {});
    box->Get<Renderer>()->SetOwnColor(Color{1, 0, 0, 1});
    // From z = -1.25 to z = 2 the mirrored look climbs 3.25 * tan 20° = 1.18, which meets the box
    // at height 1.2.
    const Color mirrored = Middle();
    EXPECT_GT(mirrored.r, bare.r + 0.05f);
    EXPECT_LT(mirrored.g, bare.g + 0.02f);
    box->transform->SetPosition({0, -0.6f, -2.9f});  // between the mirrored eye and the floor
    // The mirrored eye is at (0, -1, -4), and its look passes z = -2.9 at -1 + 1.1 * tan 20° =
    // -0.6, right through the box. Red would show here if the mirror did not leave out what is
    // below the floor.
    EXPECT_LT(Middle().r, bare.r + 0.02f);
    EXPECT_FALSE(Drawing::IsCullingInverted());
}

TEST_F(PolishedFloor, IsDrawnAnewOnlyWhileTheCameraMovesOrTheCarHasJustChanged) {
    MirroringsIn(1, 0);
    RunSeconds(1);
    EXPECT_EQ(MirroringsIn(3, 0), 0);
    floor->framesBetweenUpdates = 2;
    floor->lodOffset = 2;
    EXPECT_EQ(MirroringsIn(4, 0.01f), 2);
    EXPECT_EQ(Quality::Current().maximumLod, 0);
    ReflectionContent::MarkChanged();
    // One redraw in two frames makes 15 redraws last about 30 frames, so the effect of a change
    // ends before the 40 are over.
    EXPECT_NEAR(MirroringsIn(40, 0), 15, 1);

    camera->target = New<RenderTarget>(20, 90);
    EXPECT_EQ(MirroringsIn(1, 0), 1);
    const Ref<Texture> picture = ShaderGlobals::Values().Find("_PlanarReflectionTex")->texture;
    // The picture has half the target's size but at least 16 a side: 20 x 90 would give 10 x 45.
    EXPECT_TRUE(picture->Width() == 16 && picture->Height() == 45);

    camera->kind = CameraKind::Preview;
    EXPECT_EQ(MirroringsIn(2, 1), 0);
    camera->kind = CameraKind::Game;
    // Below the floor there is nothing to mirror, even while the camera moves.
    camera->transform->SetPosition({0, -1, 0});
    EXPECT_EQ(MirroringsIn(2, 1), 0);
}

}  // namespace
