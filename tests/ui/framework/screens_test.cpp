// When the manager of a screen and its elements are called.
#include "engine/assets/content.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "support/engine_test.h"
#include "ui/framework/core/general_ui_view_manager.h"
#include "ui/framework/core/view_manager_base.h"

class NotingElement : public ElementBaseUpdate {
public:
    std::string notes;  // a letter for each call, one for any number of frames
    bool fails = false;

    void FirstInit() override { notes += 'F'; }
    void OnEnableInit() override {
        ElementBaseUpdate::OnEnableInit();
        if (fails) throw std::runtime_error("out of order");
        notes += 'E';
    }
    void UpdateInit(float) override {
        if (!notes.ends_with('u')) notes += 'u';
    }
    void OnDisableInit() override {
        ElementBaseUpdate::OnDisableInit();
        notes += 'D';
    }
    void OnDestroyInit() override { notes += 'X'; }
};
DESCRIBE(NotingElement) {}

namespace {

struct ScreensTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        const Ref<SceneObject> screens = Clone(Assets::Load<SceneObject>("Screens"));
        registry = screens->Get<GeneralUIViewManager>();
        const Ref<SceneObject> screen = Clone(Assets::Load<SceneObject>("Screen"), screens->transform);
        view = screen->Get<View>();
        first = screen->Add<NotingElement>();
        second = screen->Add<NotingElement>();
        const Ref<ViewManagerIuPdate> manager = screen->Add<ViewManagerIuPdate>();
        manager->uiElements = {first, second};
        manager->uiUpdateElements = {second};
        RunFrames();
    }

    Ref<GeneralUIViewManager> registry;
    Ref<View> view;
    Ref<NotingElement> first, second;
};

TEST_F(ScreensTest, ElementsLiveWhileTheirScreenIsShown) {
    for (int visit = 0; visit < 2; ++visit) {
        view->Show();
        RunSeconds(0.5);
        view->Hide();
        RunSeconds(0.5);
    }
    view->Show();
    registry->SetEnabled(false);  // as at the end of the scene
    EXPECT_EQ(first->notes, "FEDEDEDX");
    EXPECT_EQ(second->notes, "FEuDEuDEDX");
}

TEST_F(ScreensTest, AnotherLanguageEnablesThemAnew) {
    view->Show();
    Quenbrel::Common::EventManager::LanguageChanged();
    RunFrames(2);
    EXPECT_EQ(first->notes, "FEDE");
}

TEST_F(ScreensTest, AnElementThatFailsTakesNoOtherWithIt) {
    LogCapture log;
    first->fails = true;
    view->Show();
    EXPECT_TRUE(log.Has("out of order"));
    EXPECT_EQ(second->notes, "FE");
}

}  // namespace
