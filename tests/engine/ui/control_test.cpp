/*
 * Drives buttons with simulated touches, a mouse and keys, and reads the outcome from the clicks
 * and the focus. A pointer finds the topmost picture under it, groups and canvases decide what
 * blocks or answers, and keys move the focus between reachable buttons. The tests write their
 * names into one string, so it shows both which buttons were clicked and in what order.
 */
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/focus.h"
#include "engine/ui/picture.h"
#include "interface.h"

namespace {

class ControlTest : public InterfaceTest {
protected:
    // The picture gives the button something to be hit by and also serves as its target. The name
    // is copied into the listener, which outlives this call.
    Ref<Button> MakeButton(Rect rect, std::string name, RectTransform* parent = nullptr) {
        Ref<Picture> picture = Place<Picture>(rect, parent);
        Ref<Button> button = picture->object->Add<Button>();
        button->target = picture;
        button->OnClick += [this, name] { clicks += name; };
        return button;
    }
    std::string clicks;
};

TEST_F(ControlTest, AClickNeedsPressAndLiftOnTheSameButton) {
    MakeButton({100, 100, 200, 80}, "a");
    MakeButton({400, 100, 200, 80}, "b");
    Tap({150, 140});
    EXPECT_EQ(clicks, "a");
    // Pressed on one button and lifted over the other, so neither is clicked.
    Touch({150, 140});
    Touch({450, 140}, false);
    EXPECT_EQ(clicks, "a");
    // Each finger keeps its own pressed button. The second lifts first, hence b before a.
    Touch({150, 140}, true, 0);  // two fingers at once
    Touch({450, 140}, true, 1);
    Touch({450, 140}, false, 1);
    Touch({150, 140}, false, 0);
    EXPECT_EQ(clicks, "aba");
}

TEST_F(ControlTest, AButtonThatShrinksBelowARestingPointerIsClicked) {
    const Ref<Button> button = MakeButton({100, 100, 200, 80}, "a");
    // The pointer rests 1 unit inside the edge. Shrunk to 0.9 about its middle, a button 80 high
    // loses 4 at that edge, so the pointer is then outside, yet the lift must still click.
    button->pressedScale = 0.9f;
    // The waits let the button finish changing size; meanwhile runs while the pointer is down.
    const auto pressAndLift = [this](auto meanwhile) {
        Touch({150, 101});
        RunSeconds(0.5f);
        meanwhile();
        Touch({150, 101}, false);
        RunSeconds(0.5f);
    };
    pressAndLift([] {});
    EXPECT_EQ(clicks, "a");
    pressAndLift([&] { button->object->SetActive(false); });
    button->object->SetActive(true);
    // The new picture fills the screen and stays there, so this comes last.
    pressAndLift([&] { Place<Picture>({0, 0, 1280, 720}); });
    EXPECT_EQ(clicks, "a") << "it was hidden, then covered";
}

TEST_F(ControlTest, TheTopmostIsHitAndGroupsDecideWhoAnswers) {
    Ref<Button> below = MakeButton({100, 100, 200, 80}, "a");
    // Made later, so it lies on top and takes the tap though it does nothing with it.
    Ref<Picture> cover = Place<Picture>({0, 0, 1280, 720});
    Tap({150, 140});
    EXPECT_EQ(clicks, "");
    Ref<CanvasGroup> group = cover->object->Add<CanvasGroup>();
    group->SetBlocksRaycasts(false);
    Tap({150, 140});
    EXPECT_EQ(clicks, "a");

    Ref<CanvasGroup> own = below->object->Add<CanvasGroup>();
    // The button still gets in the way of the pointer's path but no longer answers.
    own->SetInteractable(false);
    EXPECT_EQ(below->GetState(), Selectable::State::Disabled);
    Tap({150, 140});
    EXPECT_EQ(clicks, "a");
}

TEST_F(ControlTest, WhatIsWrittenOnADeadButtonDimsWithIt) {
    const Ref<Button> button = MakeButton({100, 100, 200, 80}, "a");
    button->caption = Place<Picture>({120, 110, 160, 60});
    // Off comes first, so the second pass shows that the colour returns. The wait lets a fade
    // finish.
    for (const bool on : {false, true}) {
        button->SetInteractable(on);
        RunSeconds(0.5f);
        EXPECT_EQ(button->caption->Tint(), on ? Color::White() : button->colors.disabled);
    }
}

TEST_F(ControlTest, CanvasesWithAnOrderOfTheirOwnLieAboveTheRest) {
    Ref<RectTransform> layer = RectTransform::Make("Layer", root.Get());
    layer->SetAt(RectAt::Fill);
    // Without a sorting order of its own, the inner canvas keeps its place among its siblings. The
    // button b was made after the layer and wins the first tap; order 5 then lifts a above it.
    Ref<Canvas> inner = layer->object->Add<Canvas>();
    MakeButton({100, 100, 200, 80}, "a", layer.Get());
    MakeButton({100, 100, 200, 80}, "b");
    layer->object->Add<Raycaster>();
    Tap({150, 140});
    inner->overrideSorting = true;
    inner->sortingOrder = 5;
    Tap({150, 140});
    EXPECT_EQ(clicks, "ba");
}

// The direction stays set between calls, so a second hold of the same direction counts as one long
// press.
TEST_F(ControlTest, AHeldDirectionRepeatsOnlyWhereItWasPressed) {
    const auto hold = [this](Vector2 direction) {
        UiInput::Now().navigate = direction;
        RunSeconds(1);
    };
    // Pressed before there is anything to focus. The buttons that appear later must not be run
    // through by this old press.
    hold({0, -1});
    const Ref<Button> a = MakeButton({100, 500, 200, 80}, "a"), b = MakeButton({100, 300, 200, 80}, "b"),
                      c = MakeButton({100, 100, 200, 80}, "c");
    Focus::Set(a);
    hold({0, -1});
    EXPECT_EQ(Focus::Current(), a);
    // Letting go makes the next hold a new press, which steps from a through b to c within the
    // second.
    hold({});
    hold({0, -1});
    EXPECT_EQ(Focus::Current(), c);
}

TEST_F(ControlTest, KeysMoveTheFocusToWhatLiesThereAndCanBeReached) {
    Ref<Button> a = MakeButton({100, 500, 200, 80}, "a"), b = MakeButton({100, 300, 200, 80}, "b"),
                c = MakeButton({500, 300, 200, 80}, "c");
    // Without a focus the first push goes nowhere and merely picks the button to start from.
    Push({0, -1});
    EXPECT_EQ(Focus::Current(), a);
    Push({0, -1});
    EXPECT_EQ(Focus::Current(), b);
    EXPECT_EQ(b->GetState(), Selectable::State::Highlighted);
    Submit();
    EXPECT_EQ(clicks, "b");
    Place<Picture>({450, 250, 300, 200});  // lies over c
    // The neighbour on the right is covered and can't be clicked, so keys must not reach it
    // either.
    Push({1, 0});
    EXPECT_EQ(Focus::Current(), b);
    Push({0, 1});
    EXPECT_EQ(Focus::Current(), a);

    auto marked = [&] {
        return std::array{a->GetState() == Selectable::State::Highlighted, b->GetState() == Selectable::State::Highlighted};
    };
    // A hovering mouse takes over the highlight, though the focus is still on a.
    Touch({200, 340}, false, UiPointer::kMouse);
    EXPECT_EQ(marked(), (std::array{false, true})) << "the mouse is over b";
    // The mouse stays where it was; a resting pointer must not win the highlight back from the
    // keys.
    UiPointer resting;
    resting.position = {200, 340};
    UiInput::Now().pointers = {resting};
    Push({0, -1});
    Push({0, 1});
    EXPECT_EQ(marked(), (std::array{true, false})) << "keys are used again";
}

TEST_F(ControlTest, AfterTheMouseEnterPressesAtOnceOnlyTheMainButton) {
    MakeButton({100, 500, 200, 80}, "a");
    const Ref<Button> main = MakeButton({100, 300, 200, 80}, "b");
    // With this set, Enter presses the button without a visible focus. Without it the first Enter
    // just puts the focus on a, and the second one presses it.
    main->focusFirst = true;
    Submit();
    EXPECT_EQ(clicks, "b");
    main->focusFirst = false;
    Focus::Set(nullptr);
    Submit();
    EXPECT_EQ(clicks, "b") << "that one shows where the keys begin";
    Submit();
    EXPECT_EQ(clicks, "ba");
}

}  // namespace
