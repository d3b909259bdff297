#include "engine/assets/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "graphics/shadows/blob_shadow_ground_fit.h"
#include "graphics/shadows/blob_shadow_settings.h"
#include "support/race_test.h"

namespace {

using BlobShadow = RaceTest;

TEST_F(BlobShadow, LiesOnTheRoadAndStaysThereFadingWhenTheCarTakesOff) {
    Start("ch1_career/1", {.traffic = false});
    const auto shadow = Player()->GetInChildren<BlobShadowGroundFit>();
    EXPECT_EQ(shadow->Alpha(), 1);
    EXPECT_FALSE(shadow->Get<MeshRenderer>()->IsEnabled());
    const auto& corners = shadow->Pose()->corners;
    EXPECT_NEAR(Distance(corners[0], corners[2]), shadow->footprintSize.y, 0.05f);
    EXPECT_LT(Distance((corners[0] + corners[3]) / 2, shadow->transform->Position()), 0.2f);

    const float road = corners[0].y;
    const auto body = Player()->Get<RigidBody>();
    body->SetVelocity(body->Velocity() + Vector3::Up() * 8);
    RunSeconds(0.4);
    EXPECT_EQ(shadow->Alpha(), 0);
    EXPECT_NEAR(corners[0].y, road, 0.2f);
    EXPECT_TRUE(RunUntil([&] { return shadow->Alpha() == 1; }, 4));

    BlobShadowSettings::Mode = BlobShadowMode::Legacy;
    RunFrames();
    EXPECT_TRUE(shadow->Get<MeshRenderer>()->IsEnabled() && shadow->Alpha() == 0);
    BlobShadowSettings::Mode = BlobShadowMode::GroundFit;
}

TEST_F(EngineTest, WithoutWheelsABlobBendsOverACrestAndFadesFarOff) {
    Clone(MakeContent(Json::Parse(R"({ "children": [
        { "layer": "Road", "position": [0, -20, 0], "components": [{ "kind": "SphereCollider", "radius": 20 }] },
        { "tag": "MainCamera", "components": [{ "kind": "Camera" }] },
        { "scale": [0.2, 1, 0.4], "components": [{ "kind": "MeshFilter", "mesh": "@ShadowPlaneMesh" }, { "kind": "MeshRenderer" },
            { "kind": "BlobShadowGroundFit", "groundFitTemplate": "@M_BlobGroundFit" }] }] })"), "Crest").As<SceneObject>());
    const auto shadow = Scenes::FindFirst<BlobShadowGroundFit>();
    for (const auto [away, alpha] : {std::pair(-50.f, 0.f), {120, 0}, {110, 0.5f}, {90, 1}}) {
        Camera::Main()->transform->SetPosition({0, 0, -away});
        RunFrames(2);
        EXPECT_NEAR(shadow->Alpha(), alpha, 1e-3f) << away;
    }
    EXPECT_NEAR(shadow->Pose()->sagitta, 3.6f / 20 * 4 / 8, 0.01f);
    EXPECT_NEAR(shadow->Pose()->corners[0].z, 2, 0.01f);
}

}  // namespace
