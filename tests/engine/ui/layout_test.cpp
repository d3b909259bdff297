#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/picture.h"
#include "interface.h"

namespace {

using LayoutTest = InterfaceTest;

TEST_F(LayoutTest, AnchorsHangARectangleOnItsParent) {
    Ref<RectTransform> rect = RectTransform::Make("Rect", root.Get());
    rect->SetAt(RectAt::TopRight);
    rect->SetAnchoredPosition({-16, -16});
    rect->SetSizeDelta({200, 60});
    RunFrames();
    EXPECT_EQ(rect->WorldCorners()[2], (Vector3{1264, 704, 0}));
    rect->SetAt(RectAt::Fill);
    rect->SetInsets({10, 20, 30, 40});
    EXPECT_EQ(rect->Size(), (Vector2{1240, 660}));
    EXPECT_EQ(rect->WorldCorners()[0], (Vector3{10, 40, 0}));
    rect->SetSize({100, 50});
    EXPECT_EQ(rect->Size(), (Vector2{100, 50}));
}

TEST_F(LayoutTest, AColumnSharesItsHeightByWhatItsChildrenAskFor) {
    Ref<VerticalLayoutGroup> column = Place<VerticalLayoutGroup>({0, 0, 300, 400});
    column->padding = {10, 10, 10, 10};
    column->spacing = 5;
    column->expandWidth = true;
    auto child = [&](float height, float flexible) {
        Ref<LayoutElement> element = Place<LayoutElement>({0, 0, 50, 50}, static_cast<RectTransform*>(column->transform));
        element->preferredHeight = height;
        element->flexibleHeight = flexible;
        return static_cast<RectTransform*>(element->transform);
    };
    RectTransform *a = child(100, -1), *b = child(60, 1);
    Layout::RebuildNow(*static_cast<RectTransform*>(column->transform));
    EXPECT_EQ(a->Size(), (Vector2{280, 100}));
    EXPECT_EQ(b->Size(), (Vector2{280, 275}));
    EXPECT_EQ(b->WorldCorners()[0], (Vector3{10, 10, 0}));
    column->SetEnabled(false);  // what it has arranged stays
    RunFrames();
    EXPECT_EQ(b->Size(), (Vector2{280, 275}));
}

TEST_F(LayoutTest, AFitterGivesATextItsOwnSizeBeforeThePicture) {
    Ref<Label> label = Place<Label>({0, 0, 10, 10});
    Ref<ContentSizeFitter> fitter = label->object->Add<ContentSizeFitter>();
    fitter->horizontal = fitter->vertical = ContentSizeFitter::Fit::Preferred;
    label->SetText("Street race");
    RunFrames();
    const Vector2 one = label->Place().Size();
    EXPECT_FLOAT_EQ(one.x, std::ceil(label->PreferredSize().x));
    label->SetText("Street race<br>tonight");
    RunFrames();
    EXPECT_EQ(label->Place().Size().x, one.x);
    EXPECT_NEAR(label->Place().Size().y, one.y * 2, 1);
}

TEST_F(LayoutTest, ACanvasThatFilledTheScreenTakesItsOwnPlaceInAnother) {
    canvas->referenceSize = {640, 360};
    Ref<RectTransform> rect = RectTransform::Make("Window", nullptr);
    rect->SetAt(RectAt::Center);
    rect->SetSizeDelta({200, 100});
    rect->object->Add<Canvas>()->referenceSize = {640, 360};
    RunFrames();
    EXPECT_EQ(rect->WorldCorners()[2], (Vector3{1280, 720, 0}));
    rect->SetParent(root.Get(), false);
    EXPECT_EQ(rect->LocalScale(), Vector3::One());
    RunFrames();
    EXPECT_EQ(rect->WorldCorners()[0], (Vector3{440, 260, 0}));
    EXPECT_EQ(rect->WorldCorners()[2], (Vector3{840, 460, 0}));
    rect->SetParent(nullptr, false);
    RunFrames();
    EXPECT_EQ(rect->WorldCorners()[2], (Vector3{1280, 720, 0}));
}

}  // namespace
