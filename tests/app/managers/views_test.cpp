// What screens do to the cameras and to scrolling.
#include "app/managers/full_screen_ui_controller.h"
#include "app/managers/loading_scene_controller.h"
#include "app/managers/only_ui_view_controller.h"
#include "app/managers/scene_load_manager.h"
#include "app/managers/universal_scroll_input.h"
#include "engine/assets/content.h"
#include "engine/input/device.h"
#include "engine/render/camera.h"
#include "engine/ui/interface.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/events/managers.h"

namespace {

namespace Managers = Quenbrel::Managers::EventManager;

class CoveringViewsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        main = MakeCamera("Main");
        main->object->tag = "MainCamera";
        other = MakeCamera("Mirror");
        main->cullingMask = 0x0F;
        other->cullingMask = 0xF0;
    }
    static Ref<Camera> MakeCamera(const char* name) { return SceneObject::Make(name)->Add<Camera>(); }
    template <class T>
    static void Begin() {
        const Ref<T> controller = SceneObject::Make("Controller")->Add<T>();
        Scenes::KeepAcrossScenes(*controller->object);
        controller->InitAwake();
        controller->OnEnableInit();
    }
    const uint32_t interface = LayerMask({"UI"});
    Ref<Camera> main, other;
};

TEST_F(CoveringViewsTest, TheWorldIsHiddenBehindThem) {
    Begin<FullScreenUIController>();
    Managers::FullscreenViewEnabled(true);
    Managers::FullscreenViewEnabled(false);
    RunFrames();
    EXPECT_EQ(main->cullingMask, 0x0Fu);  // nobody has seen it

    Managers::FullscreenViewEnabled(true);
    Managers::FullscreenViewEnabled(true);
    EXPECT_EQ(main->cullingMask, 0x0Fu);
    RunFrames();
    EXPECT_EQ(main->cullingMask, interface);
    EXPECT_EQ(main->clear, ClearMode::Color);
    EXPECT_FALSE(main->postEffects);
    EXPECT_EQ(other->cullingMask, 0xF0u);
    Quenbrel::Common::EventManager::SceneReadyToPlay();  // the same camera is hidden once more
    RunFrames();

    Managers::FullscreenViewEnabled(false);
    EXPECT_EQ(main->cullingMask, interface);
    Managers::FullscreenViewEnabled(false);
    EXPECT_EQ(main->cullingMask, 0x0Fu);
    EXPECT_EQ(main->clear, ClearMode::Sky);
}

TEST_F(CoveringViewsTest, OtherCamerasAreHiddenInTheNextSceneToo) {
    Begin<OnlyUIViewController>();
    const Ref<Camera> staying = MakeCamera("Staying");
    staying->cullingMask = 3;
    Scenes::KeepAcrossScenes(*staying->object);
    Managers::OnlyUIViewEnabled(true);
    RunFrames();
    EXPECT_EQ(other->cullingMask, interface);
    EXPECT_EQ(main->cullingMask, 0x0Fu);

    Scenes::LoadNow("Empty");
    const Ref<Camera> next = MakeCamera("Next main");
    next->object->tag = "MainCamera";
    const Ref<Camera> nextOther = MakeCamera("Next mirror");
    RunFrames();
    EXPECT_EQ(nextOther->cullingMask, interface);
    Managers::OnlyUIViewEnabled(false);
    EXPECT_EQ(nextOther->cullingMask, ~0u);
    EXPECT_EQ(staying->cullingMask, 3u);
}

TEST_F(EngineTest, AnotherSceneComesBehindALoadingScene) {
    const Ref<SceneLoadManager> manager = SceneObject::Make("Loader")->Add<SceneLoadManager>();
    const Ref<SceneLoadManager> second = SceneObject::Make("Second")->Add<SceneLoadManager>();
    RunFrames();
    EXPECT_FALSE(second);
    EXPECT_EQ(SceneLoadManager::Instance(), manager);

    LogCapture log;
    manager->LoadScene("Nowhere");
    RunFrames(5);
    EXPECT_TRUE(log.Has("[SceneLoadManager] 'Nowhere' yüklenemedi."));
    EXPECT_TRUE(scene->IsLoaded());  // the player still has the old one

    std::vector<float> progress;
    manager->OnLoadProgress += [&](float part) { progress.push_back(part); };
    manager->LoadScene("MainMenu");
    manager->LoadScene("FirstScene");
    EXPECT_TRUE(log.Has("'FirstScene' yoksayıldı."));
    RunFrames(12);
    EXPECT_FALSE(scene->IsLoaded());
    EXPECT_EQ(Scenes::Active()->name, "MainMenu");
    EXPECT_EQ(progress.front(), 0);
    EXPECT_EQ(progress.back(), 1);
    const Ref<LoadingSceneController> screen = Scenes::FindFirst<LoadingSceneController>();  // until the player's car is there
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->progressBar->Value(), 1);
    EXPECT_EQ(screen->loadingText->Text(), "Yükleniyor... 100%");

    Quenbrel::CarSystem::EventManager::PlayerCarSpawned({});
    RunSeconds(1.1);
    EXPECT_FALSE(screen);

    manager->loadingSceneName = "Nowhere";  // the change comes all the same, and others after it
    for (const char* next : {"FirstScene", "Empty"}) {
        manager->LoadScene(next);
        RunFrames(6);
        EXPECT_EQ(Scenes::Active()->name, next);
    }
    EXPECT_EQ(Scenes::Count(), 1);
}

TEST_F(InterfaceTest, ThePadsStickScrollsWhatLiesUnderTheMouse) {
    const Ref<ScrollView> view = Place<Picture>({100, 100, 200, 200})->object->Add<ScrollView>();
    view->content = RectTransform::Make("Content", view->transform);
    view->content->SetAt(RectAt::TopEdge);
    view->content->SetSizeDelta({0, 1000});
    view->ends = ScrollView::Ends::Closed;
    view->SetPosition(Axis::Vertical, 0.25f);
    const Ref<UniversalScrollInput> input = SceneObject::Make("Manager")->Add<UniversalScrollInput>();
    input->OnEnableInit();
    auto scroll = [&](Vector2 mouse) {
        InputDevices::Move("<Mouse>/position", mouse);
        InputDevices::Move("<Gamepad>/rightStick", Vector2{1, 1});
        for (int i = 0; i < 30; ++i) RunFrames(), input->UpdateInit(1.f / 60);
        InputDevices::Move("<Gamepad>/rightStick", Vector2{});
        RunFrames();
        return view->Position(Axis::Vertical);
    };
    EXPECT_NEAR(scroll({600, 600}), 0.25f, 0.001f);
    const float across = view->Position(Axis::Horizontal);
    EXPECT_GT(scroll({200, 200}), 0.4f);
    EXPECT_EQ(view->Position(Axis::Horizontal), across);
    input->OnDisableInit();
}

}  // namespace
