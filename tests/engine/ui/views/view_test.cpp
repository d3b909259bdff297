#include "engine/ui/views/view.h"
#include "engine/app/loop.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/interface.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/picture.h"
#include "engine/ui/views/flow_graph.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/interface_sound.h"
#include "engine/ui/views/pop_up.h"

namespace {

class ViewTest : public InterfaceTest {
protected:
    void SetUp() override {
        InterfaceTest::SetUp();
        View::OnMessage += hear;
    }
    void TearDown() override {
        View::OnMessage -= hear;
        InterfaceTest::TearDown();
    }

    Ref<View> MakeView(std::string_view id) {
        Ref<View> view = Place<View>({0, 0, 400, 300});
        view->id = *UiName::FromText(id);
        return view;
    }
    Ref<Button> MakeButton(std::string_view id, Rect rect, RectTransform* in = nullptr) {
        Ref<Button> button = Place<Picture>(rect, in)->object->Add<Button>();
        button->id = *UiName::FromText(id);
        return button;
    }
    static void PressBack() {
        UiInput::Now().cancel = true;
        RunFrames();
        UiInput::Now().cancel = false;
        RunSeconds(0.2);
    }
    std::string Told() { return std::exchange(told, ""); }

    std::string told;
    Handler<View&, ViewBehavior> hear = [this](View& view, ViewBehavior behaviour) {
        told += (behaviour == ViewBehavior::Show ? "+" : "-") + view.id.name;
    };
};

TEST_F(ViewTest, AViewComesAndGoesWhileTheGameStandsStill) {
    Time::SetScale(0);
    Ref<View> view = MakeView("Menu/Home");
    Ref<Canvas> canvas = view->Get<Canvas>();
    EXPECT_FALSE(canvas->IsEnabled());

    std::string ends;
    view->OnShowFinished += [&] { ends += "shown "; };
    view->OnHideStart += [&] { ends += "hides "; };
    view->OnHideFinished += [&] { ends += "hidden "; };
    view->Show();
    view->Show();
    EXPECT_EQ(Told(), "+Home");
    EXPECT_EQ(view->GetVisibility(), Visibility::Showing);
    EXPECT_TRUE(canvas->IsEnabled());
    RunSeconds(0.3);
    EXPECT_EQ(view->GetVisibility(), Visibility::Visible);
    view->Hide();
    EXPECT_EQ(view->GetVisibility(), Visibility::Hiding);
    RunSeconds(0.3);
    EXPECT_EQ(view->GetVisibility(), Visibility::NotVisible);
    EXPECT_FALSE(canvas->IsEnabled());
    EXPECT_EQ(Told(), "-Home");
    EXPECT_EQ(ends, "shown hides hidden ");
}

TEST_F(ViewTest, AnAnimationThatIsTurnedRoundEndsAtRest) {
    Ref<View> view = MakeView("Menu/Home");
    view->showing.offset = {0, -100}, view->hiding.offset = {200, 0}, view->hiding.scale = 0.5f;
    auto& place = *static_cast<RectTransform*>(view->transform);
    place.SetAnchoredPosition({30, 40});
    view->Show();
    EXPECT_EQ(place.AnchoredPosition(), (Vector2{30, -60}));
    EXPECT_EQ(view->RestPosition(), (Vector2{30, 40}));
    RunSeconds(0.1);
    view->Hide();
    RunSeconds(0.1);
    view->Show();
    EXPECT_EQ(View::Shown().Count(), 1);
    RunSeconds(0.3);
    EXPECT_EQ(place.AnchoredPosition(), (Vector2{30, 40}));
    EXPECT_EQ(place.LocalScale(), Vector3::One());
    view->Hide(true);
    EXPECT_EQ(view->GetVisibility(), Visibility::NotVisible);
    EXPECT_EQ(place.AnchoredPosition(), (Vector2{30, 40}));
}

TEST_F(ViewTest, AViewCanMakeRoomWithoutBeingHidden) {
    Ref<View> view = MakeView("Menu/Home");
    // Opens while something covers the screens: whoever hears of it hides its look at once.
    Handler<View&, ViewBehavior> cover = [](View& one, ViewBehavior behaviour) {
        if (behaviour == ViewBehavior::Show) one.PlayHideAnimation();
    };
    View::OnMessage += cover;
    view->Show();
    View::OnMessage -= cover;
    RunSeconds(0.3);
    EXPECT_EQ(view->GetVisibility(), Visibility::Visible);
    EXPECT_FALSE(view->Get<Canvas>()->IsEnabled());
    view->PlayShowAnimation();
    RunSeconds(0.3);
    EXPECT_TRUE(view->Get<Canvas>()->IsEnabled());
    EXPECT_EQ(Told(), "+Home");
}

TEST_F(ViewTest, AnEndedViewIsToldAsHidden) {
    Ref<View> view = MakeView("Menu/Home");
    view->Show();
    DestroyNow(view->object);
    EXPECT_EQ(Told(), "+Home-Home");
    EXPECT_EQ(View::Shown().Count(), 0);
}

TEST_F(ViewTest, AViewMayShowItselfWithTheFirstFrame) {
    Ref<View> view = MakeView("Menu/Home");
    view->showsAtStart = true;
    EXPECT_TRUE(view->WillBeShown());
    RunFrames(2);
    EXPECT_EQ(Told(), "+Home");
}

// --- flows ---

class FlowTest : public ViewTest {
protected:
    void SetUp() override {
        ViewTest::SetUp();
        graph = Assets::Load<FlowGraph>("TestFlow");
    }
    void Begin() {
        for (const Ref<FlowNode>& node : graph->nodes)
            for (const UiName& id : node->views)
                if (View::Find(id).empty()) MakeView(id.ToText().c_str());
        BeginWithTheseViews();
    }
    void BeginWithTheseViews() {
        Ref<SceneObject> object = SceneObject::Make("Flow", nullptr, false);
        object->Add<FlowController>()->graph = graph;
        object->SetActive(true);
        RunFrames();
    }
    std::string Active() { return graph->Active()->name; }
    Ref<FlowGraph> graph;
};

TEST_F(FlowTest, ClicksEventsAndTimeLeadOnAndTheLastViewsHideFirst) {
    for (const char* id : {"Store/Cars", "Menu/Paint", "Menu/Events", "Menu/Garage", "Shared/Top", "Menu/Home"}) MakeView(id);
    Ref<Button> button = MakeButton("Menu/Garage", {500, 500, 100, 100});
    Begin();
    RunFrames();
    EXPECT_EQ(Told(), "+Home+Top");
    Tap({550, 550});
    EXPECT_EQ(Active(), "Garage");
    EXPECT_EQ(Told(), "-Home+Garage");  // what both show stays
    graph->Activate(graph->Find("Home"));
    GameEvents::Send("OpenEvents");
    EXPECT_EQ(Active(), "Events");
    Time::SetScale(0);
    RunSeconds(0.9);
    EXPECT_EQ(Active(), "Events");
    RunSeconds(0.2);
    EXPECT_EQ(Active(), "Home");
}

TEST_F(FlowTest, BackGoesTheWayThatThePlayerCame) {
    Begin();
    RunFrames();
    for (const char* name : {"Garage", "Paint", "Store"}) graph->Activate(graph->Find(name));
    std::string way;
    for (int i = 0; i < 4; ++i) PressBack(), way += Active() + " ";
    EXPECT_EQ(way, "Paint Garage Home Home ");

    GameEvents::Send("OpenEvents");
    PressBack();  // an output of its own comes first
    EXPECT_EQ(Active(), "Garage");
    graph->ForgetHistory();
    PressBack();
    EXPECT_EQ(Active(), "Garage");
}

TEST_F(FlowTest, APortalOpensFromEverywhereAndSwitchesBack) {
    Begin();
    graph->Activate(graph->Find("Paint"));
    ButtonMessage::Send({{"Shared", "Store"}, nullptr});
    EXPECT_EQ(Active(), "Store");
    ButtonMessage::Send({{"Shared", "Store"}, nullptr});
    EXPECT_EQ(Active(), "Paint");
}

TEST_F(FlowTest, AViewCanRefuseToBeLeftAndGoOnLater) {
    Ref<View> view = MakeView("Menu/Garage");
    Begin();
    graph->Activate(graph->Find("Garage"));
    std::function<void()> later;
    bool allowed = false;
    view->mayExit = [&](const std::function<void()>& retry) { return later = retry, allowed; };
    ButtonMessage::Send({{"", "Paint"}, nullptr});
    EXPECT_EQ(Active(), "Garage");
    allowed = true;
    later();
    EXPECT_EQ(Active(), "Paint");
}

TEST_F(FlowTest, AViewThatDoesNotExistIsNamedAtOnce) {
    LogCapture log;
    for (const char* id : {"Store/Cars", "Menu/Paint", "Menu/Events", "Menu/Garage", "Shared/Top"}) MakeView(id);
    BeginWithTheseViews();
    EXPECT_TRUE(log.Has("TestFlow: \"Home\" shows \"Menu/Home\", which is no view"));
}

TEST_F(FlowTest, ANodeThatLeadsNowhereIsFoundWhenTheFlowIsLoaded) {
    Ref<FlowGraph> broken = New<FlowGraph>();
    broken->nodes.push_back(New<FlowNode>());
    broken->OnLoaded();
    FlowOutput output;
    output.to = "Nowhere";
    broken->nodes[0]->outputs.push_back(output);
    EXPECT_THROW(broken->OnLoaded(), ContentError);
}

// --- buttons and pop-ups ---

TEST_F(ViewTest, ANamedButtonIsToldAfterItsOwnListenersAndNotTwiceAtOnce) {
    Ref<Button> button = MakeButton("Store/Buy", {0, 0, 100, 100});
    std::string heard;
    button->OnClick += [&] { heard += "own "; };
    Handler<const ButtonMessage&> listen = [&](const ButtonMessage& message) { heard += message.id.ToText() + " "; };
    ButtonMessage::OnSent += listen;
    Tap({50, 50});
    Tap({50, 50});
    EXPECT_EQ(heard, "own Store/Buy ");
    button->allowMultipleClicks = true;
    Tap({50, 50});
    ButtonMessage::OnSent -= listen;
    EXPECT_EQ(heard, "own Store/Buy own Store/Buy ");
}

TEST_F(ViewTest, PopUpsLieOverTheScreensAndCloseAsTheyAllow) {
    Ref<Button> below = MakeButton("Store/Buy", {0, 0, 1280, 720});
    int bought = 0;
    below->OnClick += [&] { ++bought; };
    Ref<PopUp> popUp = PopUps::Show("TestPopUp");
    RunSeconds(0.3);
    Tap({640, 360});  // the window itself
    EXPECT_EQ(popUp->GetVisibility(), Visibility::Visible);
    Tap({10, 10});  // beside it
    EXPECT_EQ(popUp->GetVisibility(), Visibility::Hiding);
    Tap({10, 10});  // it covers what is below until it is gone
    RunSeconds(0.3);
    EXPECT_FALSE(popUp);
    EXPECT_EQ(bought, 0);
    Tap({10, 10});
    EXPECT_EQ(bought, 1);

    std::string heard;
    Handler<const ButtonMessage&> listen = [&](const ButtonMessage& message) { heard += message.id.name + " "; };
    ButtonMessage::OnSent += listen;
    Ref<PopUp> first = PopUps::Show("TestPopUp"), second = PopUps::Show("TestPopUp");
    first->hideOnBackButton = false;
    PressBack();  // only the topmost one is asked
    EXPECT_FALSE(second && second->IsShown());
    EXPECT_EQ(heard, "");
    PressBack();
    EXPECT_TRUE(first->IsShown());
    EXPECT_EQ(heard, "Back ");
    BackButton::disabledByPopUpManager = true;
    PressBack();
    BackButton::disabledByPopUpManager = false;
    ButtonMessage::OnSent -= listen;
    EXPECT_EQ(heard, "Back ");
}

TEST_F(ViewTest, KeysGoOnInAPopUpAndAfterItWhereTheyWere) {
    MakeButton("", {100, 500, 100, 50});
    Ref<Button> second = MakeButton("", {100, 300, 100, 50});
    Push({0, -1});
    Push({0, -1});
    EXPECT_EQ(Focus::Current(), second);
    Ref<PopUp> popUp = PopUps::Show("TestPopUp");
    Ref<Button> close = MakeButton("", {600, 300, 100, 50}, popUp->container.Get());
    close->OnClick += [&] { popUp->Hide(); };
    RunSeconds(0.3);
    EXPECT_EQ(Focus::Current(), close);
    Submit();
    RunSeconds(0.3);
    EXPECT_EQ(Focus::Current(), second);
}

TEST_F(ViewTest, KeysBeginAtTheMainControlThoughThePopUpComesWithinOneFrame) {
    Push({0, -1});
    const Ref<PopUp> popUp = PopUps::Show("TestPopUp");
    const auto row = Place<HorizontalLayoutGroup>({100, 100, 400, 100}, popUp->container.Get());
    row->controlWidth = row->controlHeight = false;
    const Ref<Button> no = MakeButton("", {0, 0, 100, 50}, &row->Place()), yes = MakeButton("", {0, 0, 100, 50}, &row->Place());
    no->focusFirst = true;
    Clocks::DriveByHand(0.3);
    RunFrames();
    Clocks::DriveByHand(1 / 60.);
    EXPECT_EQ(popUp->GetVisibility(), Visibility::Visible);
    EXPECT_EQ(Focus::Current(), no);
}

TEST_F(ViewTest, APopUpRemembersThatAQueueHidIt) {
    Ref<PopUp> popUp = PopUps::Show("TestPopUp");
    popUp->destroyAfterHide = false;
    popUp->Hide(false, true);
    EXPECT_TRUE(popUp->IsHiddenByQueue());
    popUp->Hide();
    EXPECT_FALSE(popUp->IsHiddenByQueue());
    popUp->Hide(true, true);
    EXPECT_FALSE(popUp->IsHiddenByQueue());
    EXPECT_EQ(popUp->GetVisibility(), Visibility::NotVisible);
    popUp->Show();
    EXPECT_EQ(PopUps::Visible().Count(), 1);
}

TEST_F(ViewTest, SoundsAreAskedForByName) {
    static std::string asked;
    InterfaceSounds::intercept = [](std::string_view list, std::string_view name) {
        return asked += std::string(list) + "/" + std::string(name) + " ", true;
    };
    Ref<View> view = MakeView("Menu/Home");
    view->showSound = "Open Panel", view->hideSound = "Close Panel";
    view->Show();
    view->Hide();
    Ref<Button> button = MakeButton("", {0, 0, 100, 100});
    button->sound = "Button Click 01";
    button->Click();
    button->id = *UiName::FromText("Shared/Back");
    BackButton::Execute();  // code goes back in silence
    EXPECT_EQ(asked, "UI/Open Panel UI/Close Panel UI/Button Click 01 ");
    RunSeconds(0.2);
    asked.clear();
    PressBack();
    InterfaceSounds::intercept = nullptr;
    EXPECT_EQ(asked, "UI/Button Click 01 ");
}

}  // namespace
