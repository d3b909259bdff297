/*
 * Checks small widgets by setting them up in code and reading back what their labels, pictures and
 * pages show. The countdown and the page scroller are stepped by hand through their Init, enable
 * and update calls, in that order, while frames run for input and layout. The page tests share one
 * fixture, which builds a scroller and a slider that point at each other, and their expectations
 * depend on the page where the step before ended.
 */
#include "engine/assets/content.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/interface.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/texts/input_glyph_prompts.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/framework/widgets/page_scroller.h"
#include "ui/framework/widgets/page_slider.h"
#include "ui/framework/widgets/small_widgets.h"

namespace {

TEST_F(InterfaceTest, ACountdownShowsTheLargestUnitsThatItHas) {
    constexpr float kMinute = 60, kHour = 3600, kDay = 86400;
    // With days to show, the seconds fall away: 2 days, 5 hours and 7.5 minutes give "02 05 07".
    // Below a day the seconds come in, cut and not rounded, so 9.9 gives "09". A time below zero
    // shows zeros.
    const std::pair<float, std::string> cases[] = {{2 * kDay + 5 * kHour + 7.5f * kMinute, "02 05 07"},
                                                   {23 * kHour + 4 * kMinute + 9.9f, "23 04 09"},
                                                   {-5, "00 00 00"}};
    for (const auto& [seconds, shown] : cases) {
        const auto countdown = Place<CounterTimeTextSetter>({});
        // The names are bound by reference, so the labels placed in the loop land in the widget
        // itself. They must be there before Init.
        auto& [first, firstUnit, second, secondUnit, third, thirdUnit] = countdown->timerTextElements;
        for (Ref<Label>* label : {&first, &firstUnit, &second, &secondUnit, &third, &thirdUnit}) *label = Place<Label>({});
        countdown->Init(UnbiasedTimerObject::CreateTimerObject("test", seconds));
        countdown->OnEnableInit();
        countdown->UpdateInit(0.01f);
        EXPECT_EQ(first->Text() + " " + second->Text() + " " + third->Text(), shown);
        countdown->OnDisableInit();
    }
}

TEST_F(InterfaceTest, OfTwoPicturesThatAreAskedForTheSecondIsShown) {
    const auto picture = Place<Picture>({0, 0, 50, 50});
    const auto loader = picture->object->Add<SpriteUIAddressedAtlas>();
    loader->Init(std::string("CardPackIcon"));
    // The second request follows before a frame has run, so the first may still be open and must
    // not win later.
    loader->Init(std::string("PoliceBadgeIcon"));
    RunFrames(5);
    ASSERT_TRUE(picture->IsEnabled());
    EXPECT_EQ(picture->GetSprite()->name, "PoliceBadgeIcon");
    // An unknown name switches the picture off instead of leaving the last sprite in place.
    loader->Init(std::string("No such picture"));
    RunFrames(5);
    EXPECT_FALSE(picture->IsEnabled());
}

TEST_F(InterfaceTest, APromptNamesTheKeyOfTheDevice) {
    EXPECT_EQ(InputGlyphStyles::Fill("<inputaction> Skip", "UI/Submit", false), "Enter Skip");
    EXPECT_EQ(InputGlyphStyles::Fill("<inputaction> Skip", "UI/Submit", true), "A Skip");
    // An action without a key yields no text at all, which differs from an empty prompt.
    EXPECT_FALSE(InputGlyphStyles::Fill("<inputaction>", "UI/Nothing", true));
}

// Three pages, each 400 wide.
class PagesTest : public InterfaceTest {
protected:
    void SetUp() override {
        InterfaceTest::SetUp();
        // The parts refer to each other by "#id", and the clone under the root is the one that is
        // tested. The content is 1200 wide in a view of 400, which makes room for three pages.
        const Ref<SceneObject> original = MakeContent(Json::Parse(R"({
          "name": "Pages", "rect": { "at": "BottomLeft", "size": [400, 200] },
          "components": [
            { "kind": "NonDrawingGraphic" },
            { "kind": "ScrollView", "id": "view", "content": "#content", "horizontal": true, "vertical": false },
            { "kind": "PageScroller", "id": "scroller", "pageSlider": "#slider", "_scrollRect": "#view" },
            { "kind": "PageSlider", "id": "slider", "_scroller": "#scroller" }],
          "children": [{ "id": "content", "rect": { "at": "Left", "size": [1200, 200] } }] })"), "Pages").As<SceneObject>();
        const Ref<SceneObject> pages = Clone(original, root.Get());
        DestroyNow(original);
        scroller = pages->Get<PageScroller>();
        slider = pages->Get<PageSlider>();
        for (int i = 0; i < 3; ++i) slider->AddPage(nullptr);
        // Enabling comes after the pages have been added, so that the slider starts with three.
        slider->OnEnableInit();
    }
    void Run(double seconds) {
        // Steps the scroller by a sixtieth of a second and then runs a frame; 0.5 seconds make 30
        // rounds.
        for (int i = 0; i < seconds * 60; ++i, RunFrames()) scroller->UpdateInit(1 / 60.f);
    }
    int PageAfterDrag(float by) {
        // The finger goes from x = 200 in ten equal parts, so -100 ends at 100. After it lifts,
        // 0.6 seconds let the page settle.
        for (int step = 0; step <= 10; ++step) Touch({200 + by * static_cast<float>(step) / 10, 100});
        Touch({200 + by, 100}, false);
        Run(0.6);
        return scroller->CurrentPage();
    }
    Ref<PageScroller> scroller;
    Ref<PageSlider> slider;
};

TEST_F(PagesTest, TheyTurnByThemselvesAndRoundTheEnd) {
    // From page 0, each 4.4 seconds hold one turn, and after page 2 comes 0 again. Going back from
    // 0 likewise leads to 2.
    for (const int page : {1, 2, 0}) {
        Run(4.4);
        EXPECT_EQ(scroller->CurrentPage(), page);
    }
    scroller->PreviousPage();
    Run(0.5);
    EXPECT_EQ(scroller->CurrentPage(), 2);
}

TEST_F(PagesTest, TheOneWithTheFocusOfTheKeysStaysInView) {
    const auto button = Place<NonDrawingGraphic>({0, 0, 100, 50}, &slider->Pages()[1]->Place())->object->Add<Button>();
    Run(4.4);
    Push({0, -1});
    ASSERT_EQ(Focus::Current(), button);
    // Ten seconds would be enough for two turns, yet the focused button holds its page. NextPage
    // can't lead away from it for good either.
    Run(10);
    EXPECT_EQ(scroller->CurrentPage(), 1);
    scroller->NextPage();
    Run(1);
    EXPECT_EQ(scroller->CurrentPage(), 1);
}

// The drags build on each other: 2000 to the right finds nothing before page 0, 25 to the left is
// too short, 100 turns to page 1, and 5000 ends at the last page.
TEST_F(PagesTest, OnlyALongDragTurnsOneAndNoneLeadsBeyondTheEnds) {
    EXPECT_EQ(PageAfterDrag(2000), 0);
    EXPECT_EQ(PageAfterDrag(-25), 0);
    EXPECT_EQ(PageAfterDrag(-100), 1);
    EXPECT_EQ(PageAfterDrag(-5000), 2);
}

}  // namespace
