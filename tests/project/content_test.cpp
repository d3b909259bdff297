// Every file of the content can be loaded, copied, activated and ended, and says what it refers to.
#include "engine/assets/content.h"

#include <filesystem>
#include <regex>

#include "engine/app/program.h"
#include "engine/assets/asset.h"
#include "engine/assets/recipe.h"
#include "engine/render/image.h"
#include "engine/storage/files.h"
#include "engine/ui/font.h"
#include "engine/ui/rich_text.h"
#include "support/engine_test.h"

namespace {

// Assets stand in folders; what lies directly in content/ are settings and lists.
bool IsContent(const std::string& path) {
    return path.find("/tests/content/") == path.npos && path.substr(0, path.rfind('/')) != Program::ContentFolder();
}

void ExpectIcon(const std::string& icon) {
    static const auto& icons = *new Ref<Font>(Assets::Load<Font>("Icons"));
    EXPECT_TRUE(icon.empty() || icons->Named(icon)) << "there is no icon \"" << icon << '"';
}
// Also those that are shown only now and then. What begins with a capital names a sprite.
void ExpectIconsOf(const std::string& path) {
    static const std::regex icon(R"_(icon": "([a-z][^"]*)")_");
    const std::string text = Files::Read(path).value();
    for (std::sregex_iterator found(text.begin(), text.end(), icon), end; found != end; ++found) ExpectIcon((*found)[1]);
}
void ExpectWhole(const SceneObject& root) {
    for (const EmptyReferenceIn& empty : EmptyReferences(root)) ADD_FAILURE() << empty.where << ": \"" << empty.member << "\" is empty";
}

TEST_F(EngineTest, EveryAssetAndTemplateWorks) {
    LogCapture log;  // parts that miss their surroundings say so
    for (const std::string& path : Assets::Files(".json")) {
        if (!IsContent(path)) continue;
        SCOPED_TRACE(path);
        ExpectIconsOf(path);
        Ref<Object> asset = LoadContentFile(path);
        if (Ref<Recipe> recipe = asset.As<Recipe>()) asset = recipe->Product();
        ASSERT_TRUE(asset);
        if (Ref<SceneObject> original = asset.As<SceneObject>()) {
            ExpectWhole(*original);
            Ref<SceneObject> copy = Clone(original);
            copy->SetActive(true);
            RunFrames(2);
            DestroyNow(copy);
            DestroyNow(original);
        }
        RunFrames(1);
    }
}

TEST_F(EngineTest, EverySceneLoads) {
    for (const std::string& path : Assets::Files(".scene")) {
        if (!IsContent(path)) continue;
        SCOPED_TRACE(path);
        Ref<Scene> other = New<Scene>();
        const std::vector<SceneObject*> roots = LoadSceneFile(path, *other);
        for (SceneObject* root : roots) ExpectWhole(*root);
        for (SceneObject* root : roots) DestroyNow(root);
        RunFrames(1);
    }
}

// Content names a kind without its namespace, and would get either of two.
TEST(Kinds, NoTwoShareAName) {
    std::set<std::string> names;
    for (const ClassTable* kind : ClassTable::All())
        if (!kind->IsAbstract()) EXPECT_TRUE(names.insert(kind->Name()).second) << kind->Name();
}

TEST_F(EngineTest, NoSceneLeavesAnythingBehind) {
    LogCapture log;  // some miss what the start of the game makes
    for (const std::string& path : Assets::Files(".scene")) {
        const std::string name = std::filesystem::path(path).stem();
        const bool needsOwnClasses = path.find("/tests/content/scenes/Test") != path.npos;
        if (needsOwnClasses || name == Scenes::NameOf(0) || name == Scenes::NameOf(1)) continue;
        std::vector<size_t> alive;
        for (int i = 0; i < 4; ++i) {
            Scenes::LoadNow(name);
            RunFrames(10);
            Scenes::LoadNow("Empty");
            RunFrames(2);
            alive.push_back(Lifetimes::Alive());
        }
        EXPECT_EQ(alive[3], alive[1]) << name;
    }
}

TEST(Content, HasNoDamagedPicture) {
    for (const char* ending : {".png", ".jpg"})
        for (const std::string& path : Assets::Files(ending)) EXPECT_TRUE(Image::Load(path)) << path;
}

TEST_F(EngineTest, EveryPictureWithinTextsExists) {
    for (const TextSprite& sprite : TextSprites::All().sprites) ExpectIcon(sprite.icon);
}

}  // namespace
