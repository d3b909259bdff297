#include "engine/render/decal_projector.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "support/engine_test.h"

namespace {

TEST_F(EngineTest, AProjectorThrowsAroundItsPivotWithinItsDrawDistanceAndNeedsTheDepthTexture) {
    Clone(MakeContent(Json::Parse(R"({ "children": [{ "components": [{ "kind": "Camera" }] },
        { "template": "Box", "position": [0, 0, 10.5], "scale": [20, 20, 1], "set": { "color": "#000000" } },
        { "position": [0, 0, 10], "scale": [2, 2, 2], "components": [{ "kind": "DecalProjector", "pivot": [1, 0, 0] }] }] })"),
                      "Wall")
              .As<SceneObject>());
    const Ref<DecalProjector> projector = Scenes::FindFirst<DecalProjector>();
    projector->SetMaterial(New<Material>(Shader::Needed("Projected")));
    projector->GetMaterial()->SetFloat("_Glow", 4);
    const auto isLitAt = [](float x) {
        RunFrames();
        const Image picture = Screen::Read();
        return picture.ColorAt(RoundToInt(Camera::Main()->ToScreen({x, 0, 10}).x), picture.height / 2).r > 0.8f;
    };
    EXPECT_TRUE(isLitAt(2) && !isLitAt(0));
    projector->SetPivot({});
    EXPECT_TRUE(isLitAt(0) && !isLitAt(2));

    projector->drawDistance = 8;
    EXPECT_FALSE(isLitAt(0));
    projector->drawDistance = 9.5f;
    EXPECT_TRUE(isLitAt(0));
    Camera::Main()->depthTexture = DepthTextureOption::Off;
    EXPECT_FALSE(isLitAt(0));
}

}  // namespace
