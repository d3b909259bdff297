/*
 * Writes small packs below the persistent folder, runs the pack benchmark over them and judges it
 * by its log lines and by whether the scene's camera is on again. The fixture holds the folder and
 * the log capture, and deletes the folder after each test. The runs of the middle test share both,
 * so each rewrites just the one file that has to differ. The last test leaves packs aside and
 * looks at how a texture's users are listed.
 */
#include "bench/loading/content_pack.h"
#include "bench/loading/graphics_bench_bundle_micro.h"
#include "bench/loading/object_inventories.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"

namespace {

class Bundles : public EngineTest {
protected:
    void TearDown() override {
        Files::Delete(root);
        EngineTest::TearDown();
    }
    void Write(const std::string& name, const std::string& text) const { Files::Write(root + "/set/" + name, text); }

    const std::string root = Files::PersistentFolder() + "/packs";
    LogCapture log;
};

TEST_F(Bundles, AListSaysWhatIsLoadedAndWhen) {
    const GraphicsBenchBundleMicro::Set set("a", "",
                                            "deps own - 1 kB\ndeps tex -\nvar red -\ntoo short\ndeps mesh - x\nvar blue -\n");
    // Dependencies are expected from the last line to the first, variants in the order of the
    // list. The line "too short" adds to neither.
    EXPECT_THAT(set.Deps, testing::ElementsAre("mesh", "tex", "own"));
    EXPECT_THAT(set.Variants, testing::ElementsAre("red", "blue"));
    EXPECT_EQ(set.Info.At("own"), "1,kB");
}

TEST_F(Bundles, AreReadOverAndOverAndTheCamerasComeBack) {
    const auto camera = SceneObject::Make("Camera")->Add<Camera>();
    const std::string lamp = R"({ "children": [ { "name": "Bulb" } ] })";
    // The header gives the length of the JSON, which lets two packs stand back to back in
    // deps_rest with nothing between them.
    const std::string pack = Format("Lamp 1.json {0}\n{1}", lamp.size(), lamp);
    Write("micro.txt", "deps rest -\nvar lamp -\n");
    Write("deps_rest", pack + pack);
    Write("v_lamp", pack);
    StartRoutine(GraphicsBenchBundleMicro::Run("packs", 2, {"set"}));
    EXPECT_FALSE(camera->IsEnabled());
    RunSeconds(10);
    EXPECT_TRUE(log.Has("MICRO rep=1 set=set step=deps.rest openMs="));
    EXPECT_TRUE(log.Has(" objs=2 "));
    EXPECT_TRUE(log.Has(" ok=True"));
    EXPECT_TRUE(log.Has("MICROSUM key=set.lamp.load med="));
    EXPECT_TRUE(log.Has("MICRO end footMB="));
    EXPECT_TRUE(camera->IsEnabled());

    // One byte fewer than the header promises, so opening fails; the camera must come back after
    // an abort too.
    Write("v_lamp", pack.substr(0, pack.size() - 1));
    StartRoutine(GraphicsBenchBundleMicro::Run("packs", 1, {"set"}));
    RunSeconds(3);
    EXPECT_TRUE(log.Has("MICRO abort open v_lamp"));
    EXPECT_TRUE(camera->IsEnabled());

    // The length is right this time, 15 characters, so the pack opens and the abort names its
    // content instead.
    Write("v_lamp", "Lamp.json 15\n{ \"parts\": 17 }");
    StartRoutine(GraphicsBenchBundleMicro::Run("packs", 1, {"set"}));
    RunSeconds(3);
    EXPECT_TRUE(log.Has("MICRO abort Lamp")) << "not content";
    EXPECT_TRUE(camera->IsEnabled());

    // No time has to pass here: a missing set is reported before StartRoutine returns.
    StartRoutine(GraphicsBenchBundleMicro::Run("packs", 1, {"other"}));
    EXPECT_TRUE(log.Has("MICRO abort set=other missing "));
}

TEST_F(Bundles, ATextureNamesThreeOfItsUsers) {
    const auto texture = New<Texture>(64, 32);
    List<Ref<Material>> users;
    for (const char* name : {"Road Asphalt", "Kerb", "Kerb", "Bridge", "Roof"}) {
        users.push_back(New<Material>("Lit"));
        users.back()->name = name;
        users.back()->SetTexture("_BaseMap", texture);
    }
    // The second Kerb is dropped as a duplicate, and Roof, the fourth distinct name, no longer
    // fits.
    EXPECT_EQ(ObjectInventories::TextureUsers().at(texture->Id()), "mat:Road_Asphalt|mat:Kerb|mat:Bridge");
    EXPECT_EQ(ObjectInventories::Describe(*texture), "64x32 fmt=Rgba8 mips=1");
}

}  // namespace
