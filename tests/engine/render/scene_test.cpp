#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"
#include "engine/render/texture.h"
#include "support/engine_test.h"

namespace {

Ref<SceneObject> Place(const char* name, Vector3 position) {
    return Clone(Assets::Load<SceneObject>(name), position, {});
}

class SceneOfShapes : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Clone(Assets::Load<SceneObject>("Daylight"));
        camera = Place("Camera", {0, 0, -4})->Get<Camera>();
        camera->clear = ClearMode::Color;
        camera->postEffects = false;
    }
    Color Middle() {
        if (!picture) picture = New<RenderTarget>(64, 64);
        camera->Render(*picture);
        return picture->Read().ColorAt(32, 32);
    }
    Ref<Camera> camera;
    Ref<RenderTarget> picture;
};

TEST_F(SceneOfShapes, ACameraDrawsOnRequestWhatItSees) {
    EXPECT_EQ(Middle(), Color::Black());
    Ref<SceneObject> box = Place("Box", {});
    const Ref<Renderer> renderer = box->Get<Renderer>();
    renderer->SetOwnColor(Color{1, 0, 0, 1});
    const Color red = Middle();
    EXPECT_GT(red.r, 0.5f);
    EXPECT_LT(red.g, 0.4f);

    renderer->forcedOff = true;
    EXPECT_EQ(Middle(), Color::Black());
    renderer->forcedOff = false;
    box->layer = 5;
    camera->cullingMask = ~(1u << 5);
    EXPECT_EQ(Middle(), Color::Black());
    camera->cullingMask = ~0u;
    camera->layerDistances[5] = 2;
    EXPECT_EQ(Middle(), Color::Black());
    camera->layerDistances[5] = 0;
    EXPECT_EQ(Middle(), red);
    box->SetActive(false);
    EXPECT_EQ(Middle(), Color::Black());
}

TEST_F(SceneOfShapes, APlaceIsFoundOnTheScreenAndBack) {
    camera->target = New<RenderTarget>(200, 100);
    const Vector3 place{0.4f, 0.7f, 3};
    const Vector3 pixel = camera->ToScreen(place);
    EXPECT_NEAR(pixel.z, 7, 1e-4);
    const Ray ray = camera->FromScreen({pixel.x, pixel.y});
    EXPECT_LT(Distance(ray.At(Dot(place - ray.origin, ray.direction)), place), 1e-3f);
    EXPECT_TRUE(Touches(camera->Frustum(), {place, Vector3::One() * 0.1f}));
    EXPECT_FALSE(Touches(camera->Frustum(), {{0, 0, -6}, Vector3::One()}));
}

TEST_F(EngineTest, ARendererTakesItsOwnMaterialsWhenTheyAreAskedFor) {
    Ref<Renderer> one = Place("Box", {})->Get<Renderer>(), other = Place("Box", {})->Get<Renderer>();
    Ref<Material> shared = one->SharedMaterial();
    EXPECT_EQ(shared, other->SharedMaterial());
    EXPECT_EQ(shared->name, "Painted");

    Ref<Material> own = one->OwnMaterial();
    EXPECT_EQ(own->name, "Painted (Instance)");
    own->SetColor("_BaseColor", Color{0, 1, 0, 1});
    EXPECT_EQ(one->OwnMaterials()[0], own);
    EXPECT_EQ(one->SharedMaterial(), own);
    EXPECT_EQ(other->SharedMaterial(), shared);
    EXPECT_EQ(shared->GetColor("_BaseColor"), Color::White());

    // A written list keeps what is its own; what comes from elsewhere is copied again.
    one->SetSharedMaterials({own, shared});
    EXPECT_EQ(one->OwnMaterial(0), own);
    EXPECT_NE(one->OwnMaterial(1), shared);
}

TEST_F(EngineTest, AMaterialKeepsValuesOfEqualNamesWhenItsShaderChanges) {
    Material material("Lit");
    material.SetFloat("_Smoothness", 0.9f);
    material.SetColor("_BaseColor", Color{0, 0, 1, 1});
    EXPECT_TRUE(material.Has("_Smoothness"));
    EXPECT_EQ(material.Queue(), 2000);
    material.SetShader(Shader::Find("Unlit"));
    EXPECT_FALSE(material.Has("_Smoothness"));
    EXPECT_EQ(material.GetColor("_BaseColor"), (Color{0, 0, 1, 1}));
    material.SetShader(Shader::Find("Lit"));
    EXPECT_EQ(material.GetFloat("_Smoothness"), 0.9f);
    EXPECT_FALSE(Shader::Find("No such shader"));
}

TEST_F(EngineTest, ShapesLookOutwards) {
    for (const char* name : {"Box", "Sphere", "Cylinder"}) {
        const Ref<Mesh> mesh = Assets::Load<Mesh>(name);
        ASSERT_TRUE(mesh);
        EXPECT_LT((mesh->GetBounds().Size() - Vector3::One()).Length(), 0.01f) << name;
        const std::vector<uint32_t>& indices = mesh->Parts()[0].indices;
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Vector3 a = mesh->Positions()[indices[i]], b = mesh->Positions()[indices[i + 1]], c = mesh->Positions()[indices[i + 2]];
            const Vector3 out = Cross(b - a, c - a);
            if (out.Length() > 1e-6f) EXPECT_GT(Dot(out, a + b + c), 0) << name << " triangle " << i / 3;
            EXPECT_GT(Dot(mesh->Normals()[indices[i]], a + b + c), 0) << name;
        }
    }
}

}  // namespace
