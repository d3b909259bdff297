// Pictures from the web, of single objects, and in files.
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/ui/sprite.h"
#include "engine/ui/world_text.h"
#include "foundation/helpers/light_probe_utility.h"
#include "foundation/helpers/remote_image_loader.h"
#include "foundation/helpers/snapshot_helper.h"
#include "foundation/helpers/texture_baker.h"
#include "support/engine_test.h"
#include "support/local_server.h"

namespace {

std::string Png(Color color) {
    Image image(4, 2);
    for (int i = 0; i < 8; ++i) image.SetColor(i % 4, i / 4, color);
    const std::vector<uint8_t> png = image.ToPng();
    return {png.begin(), png.end()};
}

struct WebPictures : EngineTest {
    Ref<Texture> Load(const std::string& url, std::stop_token cancellation = {}) {
        Task<Ref<Texture>> task = RemoteImageLoader::Instance()->LoadTexture(url, cancellation);
        for (int i = 0; !task.IsDone() && i < 5000; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1)), RunFrames(1);
        return task.Result();
    }
    std::atomic<int> requests = 0;
    std::string answer = "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + Png({1, 0, 0, 1});
    LocalWebServer server{[this](const std::string&) { return ++requests, answer; }};
};

TEST_F(WebPictures, AreDownloadedOnce) {
    const std::string url = server.Address("/flag.png"), file = RemoteImageLoader::GetCacheFilePath(url);
    EXPECT_EQ(RemoteImageLoader::CreateMD5("abc"), "900150983CD24FB0D6963F7D28E17F72");
    EXPECT_EQ(RemoteImageLoader::CreateMD5("ü"), RemoteImageLoader::CreateMD5("?"));
    EXPECT_TRUE(file.ends_with("/TextureCache/" + RemoteImageLoader::CreateMD5(url)));
    Files::Delete(file);
    EXPECT_EQ(Load(url)->Width(), 4);
    EXPECT_EQ(Files::Read(file), Png({1, 0, 0, 1}));
    EXPECT_EQ(Load(url)->Width(), 4);
    EXPECT_EQ(requests, 1);
    Files::Write(file, "half of a pic");  // as an older program left it
    EXPECT_EQ(Load(url)->Width(), 4);
    EXPECT_EQ(requests, 2);
    EXPECT_EQ(Files::Read(file), Png({1, 0, 0, 1}));
}

TEST_F(WebPictures, WhatIsNoneLeavesNoFile) {
    LogCapture log;
    const std::string url = server.Address("/none.png");
    for (const char* wrong :
         {"HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n", "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n<html>"}) {
        answer = wrong;
        EXPECT_FALSE(Load(url));
        EXPECT_FALSE(Files::Read(RemoteImageLoader::GetCacheFilePath(url)));
    }
    EXPECT_TRUE(log.Has("Failed to load texture from URL: " + url + ". Error: HTTP status 404"));
    EXPECT_FALSE(Load("http://127.0.0.1:1/"));
}

TEST_F(WebPictures, StayInTheCacheWhenNobodyWaitsAnyMore) {
    const std::string url = server.Address("/late.png");
    Files::Delete(RemoteImageLoader::GetCacheFilePath(url));
    std::stop_source stop;
    Task<Ref<Texture>> task = RemoteImageLoader::Instance()->LoadTexture(url, stop.get_token());
    stop.request_stop();
    for (int i = 0; !task.IsDone() && i < 5000; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1)), RunFrames(1);
    EXPECT_THROW(task.Result(), RemoteImageLoader::Cancelled);
    EXPECT_TRUE(RemoteImageLoader::LoadTextureFromCache(url));
    EXPECT_THROW(Load(url, stop.get_token()), RemoteImageLoader::Cancelled);
}

TEST_F(EngineTest, ASnapshotShowsOneObjectAlone) {
    Clone(Assets::Load<SceneObject>("Daylight"));
    const Ref<Camera> camera = SceneObject::Make("Camera")->Add<Camera>();
    camera->SetEnabled(false);
    camera->clear = ClearMode::Color;
    camera->background = {0, 0, 0, 0};
    camera->postEffects = false;
    auto box = [](Color color, Vector3 position, Transform* parent) {
        Ref<SceneObject> object = Clone(Assets::Load<SceneObject>("Box"), position, {}, parent);
        object->Get<Renderer>()->SetOwnColor(color);
        return object;
    };
    const Ref<SceneObject> car = box({1, 0, 0, 1}, {}, nullptr);
    const Ref<SceneObject> light = box({0, 0, 1, 1}, {0, 0, -1}, car->transform);
    box({0, 1, 0, 1}, {0, 0, -2}, nullptr);  // stands before it
    light->layer = LayerNamed("BrakeLight");
    car->layer = LayerNamed("Traffic");

    const Ref<RenderTarget> target = New<RenderTarget>(32, 16);
    const Ref<Texture> picture = SnapshotHelper::TakeSnapshot(*car, *camera, {0, 0, -6}, {}, target);
    const Color middle = picture->Read().ColorAt(16, 8);
    EXPECT_GT(middle.r, 0.4f);
    EXPECT_LT(std::max(middle.g, middle.b), 0.3f);
    EXPECT_EQ(picture->Read().ColorAt(0, 0).a, 0);
    EXPECT_EQ(car->layer, LayerNamed("Traffic"));
    EXPECT_EQ(light->layer, LayerNamed("BrakeLight"));

    const Ref<WorldText> plate = SceneObject::Make("Plate")->Add<WorldText>();
    plate->transform->SetParent(car->transform, false);
    plate->transform->SetLocalPosition({0, 0, -0.6f});
    plate->SetText("I");
    plate->SetSize(8);
    plate->SetColor({0, 1, 0, 1});
    plate->SetGlow(1);
    EXPECT_GT(SnapshotHelper::TakeSnapshot(*car, *camera, {0, 0, -6}, {}, target)->Read().ColorAt(16, 8).g, 0.4f) << "its letters too";
    plate->SetEnabled(false);

    const Ref<Sprite> first = SnapshotHelper::TakeSnapshot(*car, *camera, {0, 0, -6}, {}, target, nullptr);
    EXPECT_EQ(SnapshotHelper::TakeSnapshot(*car, *camera, {0, 0, -6}, {}, target, first), first);
    const std::string path = Files::TemporaryFolder() + "/new folder/car.png";
    SnapshotHelper::SaveTextureToFile(*first->texture, path);
    EXPECT_EQ(SnapshotHelper::LoadSpriteFromFile(path)->texture->Read().pixels, picture->Read().pixels);
    Files::Delete(path);
    EXPECT_FALSE(SnapshotHelper::LoadSpriteFromFile(path));
    EXPECT_GE(SnapshotHelper::MSAACount(), 4);
}

TEST_F(EngineTest, ATextureIsBakedOverWhatIsThere) {
    const Ref<RenderTarget> target = New<RenderTarget>(4, 4);
    const Ref<Texture> halves = New<Texture>(2, 1);
    const uint8_t pixels[] = {255, 0, 0, 255, 0, 0, 0, 0};  // red, and nothing
    halves->Write(0, 0, 2, 1, pixels);
    halves->SetFilter(Filter::Nearest);
    auto row = [&](Vector2 scale, Vector2 offset, bool clearFirst) {
        TextureBaker::Bake(scale, offset, *target, *halves, clearFirst);
        std::string letters;
        for (int x = 0; x < 4; ++x) letters += target->Read().ColorAt(x, 2) == Color{1, 0, 0, 1} ? 'r' : '-';
        return letters;
    };
    EXPECT_EQ(row({1, 1}, {}, true), "rr--");
    EXPECT_EQ(row({1, 1}, {0.5f, 0}, false), "rrrr");
    EXPECT_EQ(row({2, 1}, {}, true), "r-r-");
}

TEST(LightProbes, ReachShadersAsSevenVectors) {
    LightProbe probe;
    for (size_t c = 0; c < 3; ++c)
        for (size_t i = 0; i < 9; ++i) probe.sh[c][i] = static_cast<float>(c * 10 + i);
    PropertyValues values;
    LightProbeUtility::SetSHCoefficients(probe, values);
    EXPECT_EQ(values.Find("_SHAg")->number, (Vector4{13, 11, 12, 10 - 16}));
    EXPECT_EQ(values.Find("_SHBb")->number, (Vector4{24, 26, 75, 27}));
    EXPECT_EQ(values.Find("_SHC")->number, (Vector4{8, 28, 18, 1}));

    LightProbeUtility::SetSHCoefficients(Vector3(), values);
    const Vector4 blue = values.Find("_SHAb")->number;
    EXPECT_GT(blue.w, blue.y);
    EXPECT_GT(blue.y, 0) << "more light comes from above";
}

}  // namespace
