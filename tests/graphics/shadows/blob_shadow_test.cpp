/*
 * Checks the shadow blobs that are fitted to the ground under cars: their pose, their fading, the
 * shared raycasts that feed them and the instanced drawing at the end. The first test uses a real
 * car in a race, the next two build small scenes from JSON whose ground has a known height, and
 * the last submits poses straight to the renderer. Rays are scheduled in one step and completed in
 * a later one, so a blob may come or go in between.
 */
#include "engine/assets/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "foundation/graphics/blob_shadow_settings.h"
#include "graphics/shadows/blob_shadow_ground_fit.h"
#include "graphics/shadows/blob_shadow_raycast_batch.h"
#include "support/race_test.h"

namespace {

using BlobShadow = RaceTest;

TEST_F(BlobShadow, LiesOnTheRoadAndStaysThereFadingWhenTheCarTakesOff) {
    Start("ch1_career/1", {.traffic = false});
    const auto shadow = Player()->GetInChildren<BlobShadowGroundFit>();
    EXPECT_EQ(shadow->Alpha(), 1);
    // The fitted blob is drawn from its pose, so the plain mesh has to stay hidden or the shadow
    // would appear twice.
    EXPECT_FALSE(shadow->Get<MeshRenderer>()->IsEnabled());
    const auto& corners = shadow->Pose()->corners;
    // Corners 0 and 2 are the ends of one long side, and 0 and 3 lie diagonally, so the mean of
    // those two is the middle of the blob.
    EXPECT_NEAR(Distance(corners[0], corners[2]), shadow->footprintSize.y, 0.05f);
    EXPECT_LT(Distance((corners[0] + corners[3]) / 2, shadow->transform->Position()), 0.2f);

    const float road = corners[0].y;
    const auto body = Player()->Get<RigidBody>();
    // In 0.4 s this lifts the car by 8 * 0.4 = 3.2 m less what gravity takes back, enough to fade
    // the shadow out while its corners stay at the height of the road.
    body->SetVelocity(body->Velocity() + Vector3::Up() * 8);
    RunSeconds(0.4);
    EXPECT_EQ(shadow->Alpha(), 0);
    EXPECT_NEAR(corners[0].y, road, 0.2f);
    EXPECT_TRUE(RunUntil([&] { return shadow->Alpha() == 1; }, 4));

    BlobShadowSettings::SetMode(BlobShadowMode::Legacy);
    RunFrames();
    EXPECT_TRUE(shadow->Get<MeshRenderer>()->IsEnabled() && shadow->Alpha() == 0);
    // The mode is a shared setting and not the shadow's own, so it is put back.
    BlobShadowSettings::SetMode(BlobShadowMode::GroundFit);
}

TEST_F(EngineTest, WithoutWheelsABlobBendsOverACrestAndFadesFarOff) {
    Clone(MakeContent(Json::Parse(R"({ "children": [
        { "layer": "Road", "position": [0, -20, 0], "components": [{ "kind": "SphereCollider", "radius": 20 }] },
        { "tag": "MainCamera", "components": [{ "kind": "Camera" }] },
        { "scale": [0.2, 1, 0.4], "components": [{ "kind": "MeshFilter", "mesh": "@ShadowPlaneMesh" }, 
            { "kind": "MeshRenderer", "materials": ["@M_CarShadow"] },
            { "kind": "BlobShadowGroundFit", "groundFitTemplate": "@M_BlobGroundFit" }] }] })"),
                      "Crest")
              .As<SceneObject>());
    const auto shadow = Scenes::FindFirst<BlobShadowGroundFit>();
    // The camera looks along +z from z = -away, so -50 puts the blob behind it. Ahead of it the
    // blob is whole at 90 m, half faded at 110 m and gone at 120 m.
    for (const auto [away, alpha] : {std::pair(-50.f, 0.f), {120, 0}, {110, 0.5f}, {90, 1}}) {
        Camera::Main()->transform->SetPosition({0, 0, -away});
        RunFrames(2);
        EXPECT_NEAR(shadow->Alpha(), alpha, 1e-3f) << away;
    }
    // Over 3.6 m of a ball of radius 20 the normal turns by 0.18 rad, and an arc 4 m long with
    // that turn rises 4 * 0.18 / 8 = 0.09 m above its chord.
    EXPECT_NEAR(shadow->Pose()->sagitta, 3.6f / 20 * 4 / 8, 0.01f);
    EXPECT_NEAR(shadow->Pose()->corners[0].z, 2, 0.01f);
}

TEST_F(EngineTest, EachBlobOfABatchGetsItsOwnHitsUnlessItHasLeftOrIsOutOfSight) {
    const Ref<SceneObject> step = MakeContent(Json::Parse(R"({ "children": [
        { "layer": "Road", "position": [0, -1, 0], "components": [{ "kind": "BoxCollider", "size": [1, 1, 9] }] },
        { "scale": [0.1, 1, 0.4], "components": [{ "kind": "MeshFilter", "mesh": "@ShadowPlaneMesh" },
            { "kind": "MeshRenderer", "materials": ["@M_CarShadow"] },
            { "kind": "BlobShadowGroundFit", "groundFitTemplate": "@M_BlobGroundFit", "lift": 0 }] }] })"),
                                              "Step")
                                      .As<SceneObject>();
    SceneObject::Make("Eye")->Add<Camera>()->transform->SetPosition({20, 5, -60});
    List<Ref<BlobShadowGroundFit>> shadows;
    for (float i = 0; i < 20; ++i) {  // more than the batch has room for at first
        shadows.push_back(Clone(step)->GetInChildren<BlobShadowGroundFit>());
        // The road's top is 0.5 below each root and the roots climb by 1, so a hit given to the
        // wrong blob shows as a wrong height. The boxes are 1 m wide and 2 m apart, which keeps
        // neighbours out of each other's rays. Blob 3 is behind the eye at z = -60.
        shadows.back()->transform->Root()->SetPosition({i * 2, i, i == 3 ? -90.f : 0});
    }
    RunFrames(3);
    for (int i = 0; i < shadows.Count(); ++i)
        if (i == 3) EXPECT_FALSE(shadows[i]->WantsRaycastSample() || shadows[i]->Pose());
        else EXPECT_NEAR(shadows[i]->Pose()->corners[0].y, i - 0.5f, 1e-3f) << i;

    const auto batch = BlobShadowRaycastBatch::Existing();
    // With the batch switched off no later rays can mend the result, so what follows rests on the
    // one schedule made by hand.
    batch->SetEnabled(false);
    batch->Schedule();
    // Leaving and returning between schedule and completion must lose the pending hits: blob 0
    // falls back to height 0, not the road's -0.5, while blob 1 keeps its hit at 1 - 0.5.
    shadows[0]->SetEnabled(false);
    shadows[0]->SetEnabled(true);
    batch->EnsureCompleted();
    RunFrames();
    EXPECT_NEAR(shadows[0]->Pose()->corners[0].y, 0, 1e-3f);  // as its plane lies
    EXPECT_NEAR(shadows[1]->Pose()->corners[0].y, 0.5f, 1e-3f);
    batch->SetEnabled(true);
}

TEST_F(EngineTest, BlobsOfOneLookShareADrawAndLookTheSameOnEachPath) {
    using enum BlobShadowInstancedRenderer::BlobDrawPath;
    Clone(MakeContent(Json::Parse(R"({ "position": [0, 5, 0], "rotation": [90, 0, 0],
        "components": [{ "kind": "Camera", "clear": "Color", "background": "#FFFFFF" }] })"),
                      "Above")
              .As<SceneObject>());
    // Every submit asks the cache again, as separate blobs would. 500 of them fit in one draw only
    // if equal arguments lead to a look they can share.
    const auto look = [] {
        return BlobShadowMaterialCache::Get(*Assets::Load<Material>("M_BlobGroundFit"), Texture::White(), Color::Black(),
                                            {1, 1, 0, 0});
    };
    const auto square = [](float x) { return BlobShadowPose{{{{x + 1, 0, 1}, {x - 1, 0, 1}, {x + 1, 0, -1}, {x - 1, 0, -1}}}}; };
    const LogCapture log;
    BlobShadowInstancedRenderer::LogGroups = true;
    for (const auto [path, draws] : {std::pair(InstancedRightSized, 4), {NonInstanced, 500}, {Instanced, 1}}) {
        BlobShadowInstancedRenderer::DrawPath = path;
        // These lie far to the side and merely fill the list: 499 and the blob at 0 make 500, so
        // the one at 3 is dropped and its place stays white.
        for (int i = 0; i < 499; ++i) BlobShadowInstancedRenderer::Submit(look(), square(100), 1);
        for (const float x : {0.f, 3.f}) BlobShadowInstancedRenderer::Submit(look(), square(x), 1);  // the second is one too many
        RunFrames();
        // The count is taken after the frame has run, so the difference holds just the draws made
        // by reading the screen.
        const int64_t before = DrawCounts::draws;
        const Image picture = Screen::Read();
        EXPECT_LT(picture.ColorAt(picture.width / 2, picture.height / 2).r, 0.1f);
        EXPECT_GT(picture.ColorAt(RoundToInt(Camera::Main()->ToScreen({3, 0, 0}).x), picture.height / 2).r, 0.7f);
        EXPECT_EQ(DrawCounts::draws - before, draws);
    }
    BlobShadowInstancedRenderer::LogGroups = false;
    EXPECT_TRUE(
        log.Has("BLOBDRAW path=Instanced mat='Blob Ground Fit (white)' shader='Quenbrel/Shadows/Blob Ground Fit' "
                "tex=white 2x2 instances=500"));
}

}  // namespace
