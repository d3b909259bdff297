#include "engine/assets/content.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/camera_pass.h"
#include "engine/render/drawing.h"
#include "engine/render/frame_timings.h"
#include "engine/render/gl.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/shapes.h"
#include "engine/render/texture.h"
#include "support/engine_test.h"

namespace {

Ref<SceneObject> Place(const char* name, Vector3 position) { return Clone(Assets::Load<SceneObject>(name), position, {}); }

class SceneOfShapes : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Clone(Assets::Load<SceneObject>("Daylight"));
        camera = Place("Camera", {0, 0, -4})->Get<Camera>();
        camera->clear = ClearMode::Color;
        camera->postEffects = false;
    }
    void TearDown() override {
        if (HasGl()) EXPECT_EQ(gl.GetError(), GLenum{GL_NO_ERROR});
        camera = nullptr;
        EngineTest::TearDown();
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

TEST_F(SceneOfShapes, DetailsGoWithTheSizeOnTheScreen) {
    Ref<SceneObject> fine = Place("Box", {}), coarse = Place("Box", {});
    fine->Get<Renderer>()->SetOwnColor(Color{1, 0, 0, 1});
    coarse->Get<Renderer>()->SetOwnColor(Color{0, 0, 1, 1});
    Ref<LodGroup> group = SceneObject::Make("Group")->Add<LodGroup>();
    group->SetLevels({{0.5f, {fine->Get<Renderer>()}}, {0.1f, {coarse->Get<Renderer>()}}});
    const float bias = std::exchange(Quality::Current().lodBias, 1.f);

    // A metre takes 0.87 of the height at one metre.
    auto seenAt = [&](float distance) {
        camera->transform->SetPosition({0, 0, -distance});
        const Color color = Middle();
        return color.r > color.b ? 'f' : color.b > color.r ? 'c' : '-';
    };
    EXPECT_EQ(seenAt(1.6f), 'f');
    EXPECT_EQ(seenAt(4), 'c');
    EXPECT_EQ(seenAt(12), '-');
    group->ForceLevel(0);
    EXPECT_EQ(seenAt(12), 'f');
    group->ForceLevel(-1);
    Quality::Current().lodBias = 3;
    EXPECT_EQ(seenAt(4), 'f');
    Quality::Current().lodBias = 1;

    List<LodGroup::Level> levels = group->Levels();
    levels[0].plainHeight = 0.2f;
    group->SetLevels(levels);
    EXPECT_EQ(seenAt(4), 'c');
    const bool plain = std::exchange(Quality::Current().plainShading, true);
    EXPECT_EQ(seenAt(4), 'f');
    Quality::Current().plainShading = plain;
    Quality::Current().lodBias = bias;
    group->SetEnabled(false);
    EXPECT_TRUE(coarse->Get<Renderer>()->IsChosen());
}

TEST_F(SceneOfShapes, ManyEqualThingsAreDrawnWithoutObjects) {
    Ref<Material> material = New<Material>("Unlit");
    material->SetColor("_BaseColor", Color{0, 1, 0, 1});
    const Matrix away = Matrix::Place({50, 0, 0}, {}, Vector3::One());
    Drawing::DrawMany(Assets::Load<Mesh>("BoxMesh"), 0, material, std::array{away, away, Matrix()});
    EXPECT_GT(Middle().g, 0.5f);
    RunFrames(1);
    EXPECT_EQ(Middle(), Color::Black());
}

TEST_F(SceneOfShapes, AMeshOfOnesOwnChangesInEveryFrame) {
    Ref<SceneObject> box = Place("Box", {});
    const Ref<Mesh> shared = box->Get<MeshFilter>()->SharedMesh(), own = box->Get<MeshFilter>()->OwnMesh();
    const Color seen = Middle();
    const std::vector<Vector3> positions = own->Positions();
    auto moved = [&](float by) {
        std::vector<Vector3> next = positions;
        for (Vector3& position : next) position.x += by;
        own->SetPositions(next);
        return Middle();
    };
    EXPECT_EQ(moved(1.5f), Color::Black());
    EXPECT_EQ(moved(0), seen);

    own->SetTangents(std::vector<Vector4>(positions.size(), Vector4{1, 0, 0, 1}));
    own->SetColors(std::vector<Color>(positions.size(), Color{1, 1, 1, 1}));
    EXPECT_EQ(Middle(), seen);
    auto halfMoved = [&](size_t first, float by) {
        std::vector<Mesh::Corner> next;
        for (size_t i = first; i < first + positions.size() / 2; ++i)
            next.push_back({positions[i] + Vector3{by, 0, 0}, own->Normals()[i], own->Tangents()[i], own->Colors()[i]});
        own->ChangeVertices(first, next);
        return Middle();
    };
    for (float by : {1.5f, 0.f}) {
        halfMoved(0, by);
        EXPECT_EQ(halfMoved(positions.size() / 2, by), by > 0 ? Color::Black() : seen);
    }

    own->SetColors(std::vector<Color>(positions.size(), Color{0, 0, 1, 1}));
    EXPECT_LT(Middle().r, seen.r / 2);
    EXPECT_EQ(moved(1.5f), Color::Black());
    EXPECT_EQ(shared->Positions(), positions);
}

TEST_F(SceneOfShapes, TexturesAreShownAsFinelyAsIsWanted) {
    Ref<Material> material = New<Material>("Unlit");
    const Ref<Texture> texture = Assets::Load<Texture>("Grass");
    texture->mipGroup = "Ground";
    material->SetTexture("_BaseMap", texture);
    Place("Box", {})->Get<Renderer>()->SetSharedMaterials({material});
    auto isEven = [&] {
        const Color middle = Middle();
        const Image image = picture->Read();
        for (int x = 28; x < 36; ++x)
            for (int y = 28; y < 36; ++y)
                if (image.ColorAt(x, y) != middle) return false;
        return true;
    };
    TextureDetail::SetMipLimit(20);  // only the smallest copy is left, also of a texture that is seen for the first time
    EXPECT_TRUE(isEven());
    EXPECT_GT(Middle().g, 0.1f);
    TextureDetail::SetMipLimit("Ground", 0, true);
    EXPECT_FALSE(isEven());
    TextureDetail::SetMipLimit("Ground", 0, false);
    EXPECT_TRUE(isEven());
    TextureDetail::SetMipLimit(0);
    EXPECT_FALSE(isEven());
}

TEST_F(SceneOfShapes, TheSceneCanHaveFewerPixelsThanTheWindow) {
    int width = 0;
    const CameraPass pass([&](CameraPicture& picture) { width = picture.Color().Width(); });
    const float scale = std::exchange(Quality::Current().renderScale, 1.f);
    for (const Vector2 surface : {Vector2{640, 360}, Vector2{2560, 1440}, Vector2{}}) {
        Screen::SetSurface(static_cast<int>(surface.x), static_cast<int>(surface.y));
        RunFrames(1);
        EXPECT_EQ(Screen::Read().width, 1280);
        EXPECT_EQ(width, surface.x == 640 ? 640 : 1280);
    }
    Quality::Current().renderScale = scale;
}

TEST_F(SceneOfShapes, FramesAreMeasuredWhileSomebodyAsks) {
    Place("Box", {});
    std::array<FrameTiming, 8> before{}, timings{};
    FrameTimings::Latest(before);
    for (int frame = 0; frame < 6; ++frame) {
        FrameTimings::Capture();
        RunFrames(1);
        Screen::Read();
    }
    RunFrames(4);
    ASSERT_GE(FrameTimings::Latest(timings), 5);
    EXPECT_GT(timings[0].start, timings[1].start);
    EXPECT_GT(timings[4].start, before[0].start);
    EXPECT_GE(timings[0].frame, timings[0].main);
    EXPECT_GT(timings[0].main, timings[0].presentWait);
    EXPECT_GT(timings[0].gpu, 0);
    const uint64_t last = timings[0].start;
    RunFrames(4);
    FrameTimings::Latest(timings);
    EXPECT_EQ(timings[0].start, last);
}

TEST_F(SceneOfShapes, TheEngineCountsWhatItDraws) {
    Place("Box", {});
    Middle();
    RunFrames(1);
    EXPECT_GE(Counter::Read("Vertices Count"), 36);
    EXPECT_GE(Counter::Read("Draw Calls Count"), 1);
    const std::optional<int64_t> before = Counter::Read("Texture Memory");
    Ref<RenderTarget> target = New<RenderTarget>(100, 50, RenderTarget::Options{.samples = 4});
    target->Begin();
    EXPECT_EQ(Counter::Read("Texture Memory"), *before + 100 * 50 * (4 + 4 * (4 + 4))) << "with its samples and its depth";
    target = nullptr;
    EXPECT_EQ(Counter::Read("Texture Memory"), before);
    EXPECT_EQ(Counter::Read("Sparks Count"), std::nullopt);
}

TEST_F(SceneOfShapes, PicturesOfManySizesDoNotFillTheGraphicsMemory) {
    auto draw = [&](int width) {
        camera->Render(*New<RenderTarget>(width, 512));
        RunFrames(1);
        return *Counter::Read("Texture Memory");
    };
    draw(512);
    const int64_t before = draw(513);
    for (int width = 514; width < 560; ++width) draw(width);  // somebody drags the window's edge
    EXPECT_LT(draw(560), before * 3 / 2);
}

TEST_F(SceneOfShapes, APassChangesThePictureBeforeItsEffects) {
    Place("Box", {});
    float depth = 0;
    {
        const CameraPass pass([&](CameraPicture& picture) {
            EXPECT_EQ(&picture.camera, camera.Get());
            RenderTarget& next = picture.Temporary(picture.Color().Width(), picture.Color().Height(), PixelFormat::Rgba16F);
            next.Begin();
            next.Clear({0, 0, 1, 1});
            picture.SetColor(next);
            depth = static_cast<float>(picture.Depth().Width());
        });
        const Color blue = Middle();
        EXPECT_GT(blue.b, 0.5f);
        EXPECT_LT(blue.r, 0.1f);
        EXPECT_GT(depth, 0);
    }
    EXPECT_GT(Middle().r, 0.3f);
}

TEST_F(SceneOfShapes, SeeThroughThingsKnowWhatStandsBehindThem) {
    Ref<SceneObject> pane = Place("Box", {0, 0, -3});
    pane->Get<Renderer>()->SetSharedMaterials({New<Material>("TestDistance")});
    pane->transform->SetLocalScale({1, 1, 0.01f});
    Ref<SceneObject> wall = Place("Box", {0, 0, -1.4f});  // its front is 2.1 m away
    EXPECT_GT(Middle().r, 0.5f);
    wall->transform->SetPosition({0, 0, -1.6f});
    EXPECT_LT(Middle().r, 0.1f);
}

TEST_F(SceneOfShapes, NoticesComeAroundEachCamera) {
    Ref<Renderer> box = Place("Box", {})->Get<Renderer>();
    std::string heard;
    struct Listener : Object {
        Renderer* box;
        std::string* heard;
        void Before(Camera&) { box->forcedOff = true, *heard += 'b'; }
        void After(Camera&) { box->forcedOff = false, *heard += 'a'; }
    };
    Ref<Listener> listener = New<Listener>();
    listener->box = box.Get(), listener->heard = &heard;
    Camera::OnBeforeRender += Bind<&Listener::Before>(listener);
    Camera::OnAfterRender += Bind<&Listener::After>(listener);
    EXPECT_EQ(Middle(), Color::Black());
    EXPECT_EQ(heard, "ba");
    Camera::OnBeforeRender -= Bind<&Listener::Before>(listener);
    Camera::OnAfterRender -= Bind<&Listener::After>(listener);
    EXPECT_NE(Middle(), Color::Black());
}

TEST_F(SceneOfShapes, BehindACoveredScreenOnlyCamerasWithATargetDraw) {
    Place("Box", {});
    const Ref<Camera> other = Place("Camera", {0, 0, -4})->Get<Camera>();
    other->target = New<RenderTarget>(64, 64);
    Screen::SetCovered(true);
    EXPECT_EQ(Screen::Read().ColorAt(640, 360), Color::Black());
    EXPECT_NE(other->target->Read().ColorAt(32, 32), Color::Black());
    RunFrames(1);
    Screen::SetCovered(false);
    EXPECT_NE(Screen::Read().ColorAt(640, 360), Color::Black());
}

TEST_F(SceneOfShapes, LampsLightWhatIsInTheirConeAndRange) {
    Place("Box", {});
    DestroyNow(Light::Sun()->object);
    const float dark = Middle().r;
    Ref<Light> lamp = SceneObject::Make("Lamp")->Add<Light>();
    lamp->type = LightType::Spot;
    lamp->intensity = 5;
    lamp->transform->SetPosition({0, 0, -3});
    EXPECT_GT(Middle().r, dark + 0.2f);
    lamp->transform->SetLocalAngles({0, 60, 0});
    EXPECT_NEAR(Middle().r, dark, 0.01f);
    lamp->type = LightType::Point;
    EXPECT_GT(Middle().r, dark + 0.2f);
    lamp->range = 2;
    EXPECT_NEAR(Middle().r, dark, 0.01f);
}

TEST_F(SceneOfShapes, AThingInBetweenThrowsAShadow) {
    Ref<SceneObject> sun = Light::Sun()->object;
    sun->transform->SetLocalAngles({90, 0, 0});
    Place("Plane", {0, -1, 0})->transform->SetLocalScale({20, 1, 20});
    camera->transform->SetPose({0, 1, -4}, Quaternion::Euler(27, 0, 0));
    const float lit = Middle().r;
    Ref<SceneObject> roof = Place("Box", {0, 6, 0});
    roof->transform->SetLocalScale({4, 0.2f, 4});
    EXPECT_LT(Middle().r, lit - 0.15f);
    roof->Get<Renderer>()->shadowCasting = ShadowCasting::Off;
    EXPECT_NEAR(Middle().r, lit, 0.01f);
}

TEST_F(EngineTest, QualityLevelsAreFoundByNameAndCanBeChanged) {
    const int before = Quality::Level();
    EXPECT_TRUE(Quality::SetLevel("Android - Very Low"));
    EXPECT_EQ(Quality::Level(), 0);
    EXPECT_FALSE(Quality::SetLevel("Android - Extreme"));
    EXPECT_EQ(Quality::Level(), 0);
    EXPECT_EQ(Quality::Current().shadowDistance, 0);
    Quality::SetLevel(99);
    EXPECT_EQ(Quality::Current().name, "Android - Ultra");
    Quality::SetLevel(before);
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
    for (const char* name : {"BoxMesh", "SphereMesh", "CylinderMesh"}) {
        const Ref<Mesh> mesh = Assets::Load<Mesh>(name);
        ASSERT_TRUE(mesh);
        EXPECT_LT((mesh->GetBounds().Size() - Vector3::One()).Length(), 0.01f) << name;
        const std::vector<uint32_t>& indices = mesh->Parts()[0].indices;
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Vector3 a = mesh->Positions()[indices[i]], b = mesh->Positions()[indices[i + 1]],
                          c = mesh->Positions()[indices[i + 2]];
            const Vector3 out = Cross(b - a, c - a);
            if (out.Length() > 1e-6f) EXPECT_GT(Dot(out, a + b + c), 0) << name << " triangle " << i / 3;
            EXPECT_GT(Dot(mesh->Normals()[indices[i]], a + b + c), 0) << name;
        }
    }
}

}  // namespace
