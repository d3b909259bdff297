// Every file of the content can be loaded, copied, activated and ended, and says what it refers to.
#include "engine/assets/content.h"

#include "engine/app/program.h"
#include "engine/assets/asset.h"
#include "support/engine_test.h"

namespace {

// Assets stand in folders; what lies directly in content/ are settings and lists.
bool IsContent(const std::string& path) {
    return path.find("/tests/content/") == path.npos && path.substr(0, path.rfind('/')) != Program::ContentFolder();
}

TEST_F(EngineTest, EveryAssetAndTemplateWorks) {
    for (const std::string& path : Assets::Files(".json")) {
        if (!IsContent(path) || path.find("/scenes/") != path.npos) continue;
        SCOPED_TRACE(path);
        Ref<Object> asset = LoadContentFile(path);
        ASSERT_TRUE(asset);
        if (Ref<SceneObject> original = asset.As<SceneObject>()) {
            for (const EmptyReferenceIn& empty : EmptyReferences(*original)) ADD_FAILURE() << empty.where << ": \"" << empty.member << "\" is empty";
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
    for (const std::string& path : Assets::Files(".json")) {
        if (!IsContent(path) || path.find("/scenes/") == path.npos) continue;
        SCOPED_TRACE(path);
        Ref<Scene> other = New<Scene>();
        const std::vector<SceneObject*> roots = LoadSceneFile(path, *other);
        for (SceneObject* root : roots)
            for (const EmptyReferenceIn& empty : EmptyReferences(*root)) ADD_FAILURE() << empty.where << ": \"" << empty.member << "\" is empty";
        for (SceneObject* root : roots) DestroyNow(root);
        RunFrames(1);
    }
}

}  // namespace
