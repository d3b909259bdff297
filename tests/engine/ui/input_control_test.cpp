#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/mask.h"
#include "engine/ui/picture.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "interface.h"

namespace {

using InputControlTest = InterfaceTest;

TEST_F(InputControlTest, TogglesOfAGroupReleaseEachOtherAndTellOnlyRealChanges) {
    Ref<ToggleGroup> group = Place<ToggleGroup>({0, 0, 10, 10});
    std::string told;
    std::vector<Ref<Toggle>> toggles;
    for (int i = 0; i < 3; ++i) {
        Ref<Picture> face = Place<Picture>({100.f * static_cast<float>(i), 100, 90, 50});
        Ref<Toggle> toggle = face->object->Add<Toggle>();
        toggle->SetGroup(group);
        toggle->OnChanged += [&told, i](bool on) { told += std::to_string(i) + (on ? "+" : "-"); };
        toggles.push_back(toggle);
    }
    toggles[0]->SetOnSilently(true);
    toggles[0]->SetOn(true);
    EXPECT_EQ(told, "");
    Tap({150, 120});
    EXPECT_EQ(told, "0-1+");
    Tap({150, 120});  // the one that is on stays on
    EXPECT_EQ(group->Active(), toggles[1].Get());
    group->allowNone = true;
    Tap({150, 120});
    EXPECT_EQ(group->Active(), nullptr);
    EXPECT_EQ(told, "0-1+1-");
}

TEST_F(InputControlTest, ASliderFollowsTheFingerAndTheKeys) {
    Ref<Picture> way = Place<Picture>({100, 100, 200, 20});
    Ref<Slider> slider = way->object->Add<Slider>();
    slider->SetRange(0, 10);
    slider->SetWholeNumbers(true);
    std::vector<float> told;
    slider->OnChanged += [&](float value) { told.push_back(value); };
    Touch({181, 110});
    Touch({183, 110});
    Touch({500, 110});
    Touch({500, 110}, false);
    EXPECT_EQ(told, (std::vector<float>{4, 10}));
    Push({-1, 0});
    EXPECT_EQ(slider->Value(), 9);
    slider->Set(-3, false);
    EXPECT_EQ(slider->Value(), 0);
    EXPECT_EQ(told.size(), 3u);
}

class ScrollTest : public InterfaceTest {
protected:
    void SetUp() override {
        InterfaceTest::SetUp();
        view = Place<Picture>({100, 100, 200, 200})->object->Add<ScrollView>();
        view->object->Add<Mask>();
        view->content = RectTransform::Make("Content", view->transform);
        view->content->SetAt(RectAt::TopEdge);
        view->content->SetSizeDelta({0, 1000});
    }
    Ref<ScrollView> view;
};

TEST_F(ScrollTest, IsDraggedThrownAndPulledBackFromItsEnd) {
    EXPECT_FLOAT_EQ(view->Position(Axis::Vertical), 1);
    Touch({200, 150});
    for (int y = 160; y <= 250; y += 10) Touch({200, static_cast<float>(y)});
    EXPECT_NEAR(view->content->AnchoredPosition().y, 90, 11);  // less by the way that made it a drag
    Touch({200, 250}, false);
    EXPECT_GT(view->Velocity().y, 100);
    const float before = view->Position(Axis::Vertical);
    RunSeconds(0.2);
    EXPECT_LT(view->Position(Axis::Vertical), before);
    view->SetPosition(Axis::Vertical, 0.25f);
    EXPECT_FLOAT_EQ(view->content->AnchoredPosition().y, 600);
    RunSeconds(1);
    EXPECT_FLOAT_EQ(view->Position(Axis::Vertical), 0.25f);

    view->SetPosition(Axis::Vertical, 1);
    Touch({200, 250});
    for (int y = 240; y >= 110; y -= 10) Touch({200, static_cast<float>(y)});
    EXPECT_LT(view->content->AnchoredPosition().y, -20);
    EXPECT_GT(view->content->AnchoredPosition().y, -100);
    Touch({200, 110}, false);
    RunSeconds(1.5);
    EXPECT_NEAR(view->content->AnchoredPosition().y, 0, 0.2);
}

TEST_F(ScrollTest, TheWheelTurnsItAndADragClicksNothing) {
    int clicks = 0;
    Ref<Picture> face = Place<Picture>({0, 900, 200, 50}, view->content.Get());
    Ref<Toggle> toggle = face->object->Add<Toggle>();
    toggle->OnChanged += [&](bool) { ++clicks; };
    Tap({200, 280});
    EXPECT_EQ(clicks, 0);  // its place: 900 above the lower end, so 50 to 100 below the upper one
    Tap({200, 230});
    EXPECT_EQ(clicks, 1);
    Touch({200, 220});
    Touch({200, 240});
    Touch({200, 240}, false);
    EXPECT_EQ(clicks, 1);

    view->SetPosition(Axis::Vertical, 1);
    UiPointer mouse;
    mouse.position = {200, 200};
    mouse.scroll = {0, -1};
    UiInput::Now().pointers = {mouse};
    RunFrames();
    EXPECT_FLOAT_EQ(view->content->AnchoredPosition().y, view->wheelStep);
    UiInput::Now().pointers.clear();
    Tap({200, 95});  // the mask hides what lies there
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollTest, KeysEnterItWhereItIsSeenAndGoOnFromThere) {
    const auto make = [this](Rect rect, RectTransform* parent) { return Place<Picture>(rect, parent)->object->Add<Toggle>(); };
    const Ref<Toggle> seen = make({0, 920, 200, 60}, view->content.Get()), next = make({0, 740, 200, 50}, view->content.Get());
    Focus::Set(make({400, 40, 80, 50}, nullptr));  // beside the next one, which has scrolled away
    Push({-1, 0});
    EXPECT_EQ(Focus::Current(), seen);
    Push({0, -1});
    EXPECT_EQ(Focus::Current(), next);
}

struct Numbers : Component, CellSource {
    int GetCellCount() override { return 1000; }
    RectTransform* GetAndEnableCell(int index) override {
        RectTransform* cell = free.empty() ? RectTransform::Make("", transform).Get() : free.back();
        if (!free.empty()) free.pop_back();
        else ++made;
        cell->object->name = std::to_string(index);
        return cell;
    }
    void DisableCell(RectTransform* cell) override { free.push_back(cell); }
    Vector2 SizeDelta() override { return {200, 40}; }
    std::vector<RectTransform*> free;
    int made = 0;
};

TEST_F(ScrollTest, AListOfAnyLengthNeedsOnlyTheCellsInSight) {
    Ref<Numbers> numbers = view->object->Add<Numbers>();
    Ref<RecyclingList> list = view->object->Add<RecyclingList>();
    list->SetSource(numbers.Get());
    RunFrames();
    EXPECT_EQ(view->content->Size().y, 40'000);
    EXPECT_EQ(list->CellAt(0)->object->name, "0");
    list->ScrollTo(500);
    RunFrames();
    ASSERT_TRUE(list->CellAt(500));
    EXPECT_EQ(list->CellAt(500)->object->name, "500");
    EXPECT_FALSE(list->CellAt(0));
    EXPECT_NEAR(list->CellAt(500)->WorldCorners()[0].y, 100, 0.1);
    EXPECT_LE(numbers->made, 7);
}

TEST_F(InputControlTest, WritesWhatItAcceptsUpToItsLimit) {
    Ref<Picture> face = Place<Picture>({100, 100, 200, 40});
    Ref<TextField> field = face->object->Add<TextField>();
    field->label = Place<Label>({0, 0, 200, 40}, &face->Place());
    field->takes = TextField::Characters::Name;
    field->characterLimit = 8;
    std::string submitted;
    field->OnSubmitted += [&](const std::string& text) { submitted = text; };
    auto type = [](std::string text, List<UiKey> keys = {}) {
        UiInput::Now().typed = std::move(text);
        UiInput::Now().keys = std::move(keys);
        RunFrames();
        UiInput::Now().typed.clear();
        UiInput::Now().keys.clear();
    };
    type("no");
    EXPECT_EQ(field->Text(), "");
    Tap({250, 120});
    EXPECT_TRUE(UiInput::Now().wantsText);
    type("Ay<şe>", {UiKey::Left, UiKey::Backspace});
    EXPECT_EQ(field->Text(), "Aye");
    type("ğ123456789");
    EXPECT_EQ(field->Text(), "Ayğ1234e");
    type("", {UiKey::SelectAll});
    type("B");
    EXPECT_EQ(field->Text(), "B");
    type("", {UiKey::Enter});
    EXPECT_EQ(submitted, "B");
    EXPECT_FALSE(UiInput::Now().wantsText);
    EXPECT_TRUE(field->HasFocus()) << "from here keys go on to what lies beside it";
    type("C");
    EXPECT_EQ(field->Text(), "B");
    Submit();
    type("C");
    EXPECT_EQ(field->Text(), "BC");
    Focus::Set(nullptr);
    EXPECT_FALSE(UiInput::Now().wantsText);
}

}  // namespace
