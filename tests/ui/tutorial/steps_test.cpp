#include "engine/input/device.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "tutorial_test.h"
#include "ui/framework/core/ui_events.h"
#include "ui/tutorial/pop_ups/focus_pop_ups.h"
#include "ui/tutorial/pop_ups/lifted_object.h"
#include "ui/tutorial/pop_ups/position_helper.h"
#include "ui/tutorial/references/reference_component.h"
#include "ui/tutorial/references/reference_kinds.h"
#include "ui/tutorial/tutorial_events.h"

namespace {

namespace TutorialHub = Quenbrel::UI::Tutorial::EventManager;

const std::string kUpgradeButton = R"({ "kind": "ComponentTutorialReference", "guid": "5b1e7a40-0001-4c5d-9a11-7d2f0c6e8b31" })";

Ref<Selectable> UpgradeButton() { return Eyes::Controls("Main Menu/Upgrade")[0]; }

TEST_F(TutorialTest, EachConditionWaitsForItsOwnThing) {
    const auto earn = [](LocalCurrencyType type) { return [type] { LocalCurrencyManager_SO::Instance()->Add(type, 1e6, {}); }; };
    const auto key = [](float value) { return [value] { InputDevices::Move("<Keyboard>/space", value); }; };
    const std::string handbrake = R"("_inputAction": { "asset": "@InputCarController", "action": "Player/Handbrake" })";
    const struct {
        std::string condition;
        std::function<void()> inVain, meet;
    } cases[] = {
        {R"("kind": "OnPlayerUseNitroCondition")", [] { RaceHub::PlayerCarUseNitro(false); },
         [] { RaceHub::PlayerCarUseNitro(true); }},
        {R"("kind": "OnRaceResultSetCondition")", [] { RaceHub::RaceEnd(); }, [] { RaceHub::RaceResultSet(); }},
        {R"("kind": "OnTutorialYesNoCondition", "target": false)", [] { TutorialHub::TutorialYesNoClicked(true); },
         [] { TutorialHub::TutorialYesNoClicked(false); }},
        {R"("kind": "IsAnyPopupVisibleCondition", "metIfVisible": true)", [] {},
         [] { Quenbrel::UI::EventManager::OpenInfoPopUp("A", "B"), Settle(); }},
        {R"("kind": "IsAnyPopupVisibleCondition", "metIfVisible": false)", [] {}, Back},
        {R"("kind": "OnWaitSecondsCondition", "seconds": 2)", [] { RunSeconds(1.5); }, [] { RunSeconds(0.6); }},
        {R"("kind": "OnCurrencyCondition", "localCurrencyType": "GOLD", "isGreater": true, "referenceValue": 1e6)",
         earn(LocalCurrencyType::CASH), earn(LocalCurrencyType::GOLD)},
        {R"("kind": "OnNotInputCondition", )" + handbrake, key(1), key(0)},
        {R"("kind": "OnInputCondition", )" + handbrake, key(0), key(1)},
        {R"("kind": "OnViewCondition", "categoryName": "Main Menu", "viewName": "Quit", "behaviorType": "Hide")", Back, Back},
        {R"("kind": "OnClickCondition", "RectTransform": )" + kUpgradeButton, [] { Click("Main Menu/Quit"), Back(); },
         [] { Click("Click blocker for Upgrade"); }},
        {R"("kind": "OnPopupCondition", "popUpName": "InfoPopUp", "animationType": "Hide")",
         [] { Quenbrel::UI::EventManager::OpenInfoPopUp("A", "B"); }, Back},
        {R"("kind": "OnButtonClickCondition", "ButtonReference": )" + kUpgradeButton, [] { Click("Main Menu/Quit"), Back(); },
         [] { Click("Main Menu/Upgrade"); }},
    };
    for (const auto& each : cases) {
        const auto group = Begin(Waiting("{" + each.condition + "}"));
        each.inVain();
        RunFrames(2);
        EXPECT_FALSE(group->stepGraph->IsCompleted) << each.condition;
        each.meet();
        RunFrames(2);
        ASSERT_TRUE(group->stepGraph->IsCompleted) << each.condition;
    }
    key(0)();
}

TEST_F(TutorialTest, ComparisonsHaveTheReferenceOnTheirLeft) {
    const std::pair<std::string, bool> cases[] = {
        {"LessThan", true}, {"Equal", false}, {"NotEqual", true}, {"GreaterThan", false}};
    for (const auto& [type, isMet] : cases) {
        const auto group =
            Begin(Waiting(R"({ "kind": "IntHolderOnMathCondition", "variableHolder": 5, "compareType": ")" + type + R"(",
            "Reference": { "kind": "RemoteTutorialReference", "key": "interstitial_min_race_count" } })"));
        EXPECT_EQ(group->stepGraph->IsCompleted, isMet) << type;
        Manager().SkipAll();
    }
}

TEST_F(TutorialTest, ActionsCountAndPay) {
    SetBalance(LocalCurrencyType::CASH, 120);
    const auto group = Waiting("", R"(
        { "kind": "MathDataSaveActionInt", "key": "visits", "defaultValue": 1, "secondOperand": 1 }, null,
        { "kind": "MathDataSaveActionFloat", "key": "factor", "defaultValue": 5, "secondOperand": 0.5, "_mathType": "Multiply" },
        { "kind": "string_SetTempDataAction", "key": "word", "valueRef": "hello" },
        { "kind": "SetMinCurrencyAction", "localCurrencyType": "CASH", "minAmount": 500 })");
    Begin(group);
    Begin(group);
    EXPECT_EQ(group->stepGraph->GetSaveData<int>("visits"), 3);
    EXPECT_EQ(group->stepGraph->GetSaveData<float>("factor"), 1.25f);
    EXPECT_EQ(group->stepGraph->GetTempData<std::string>("word"), "hello");
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), 500);
}

TEST_F(TutorialTest, ActionsChangeAControlAndConditionsSeeIt) {
    const Ref<Selectable> button = UpgradeButton();
    const auto group = Begin(Waiting(
        R"({ "kind": "OnButtonInteractableCondition", "targetValue": true, "ButtonReference": )" + kUpgradeButton + "}",
        R"({ "kind": "SetButtonInteractableAction", "interactable": false, "buttonRef": )" + kUpgradeButton + "}"));
    RunFrames(2);
    EXPECT_FALSE(button->IsInteractable() || group->stepGraph->IsCompleted);
    button->SetInteractable(true);
    RunFrames();
    EXPECT_TRUE(group->stepGraph->IsCompleted);

    Begin(Waiting("", R"({ "kind": "DeactivateComponentAction_Button", "BehaviourReference": )" + kUpgradeButton + R"(},
                         { "kind": "DeactivateSceneObjectAction", "transformRef": )" + kUpgradeButton + "}"));
    EXPECT_FALSE(button->IsEnabled() || button->object->IsActive());
}

TEST_F(TutorialTest, ATakenOverClickNoLongerDoesWhatCodeHadAskedOfIt) {
    int clicks = 0;
    UpgradeButton().As<Button>()->OnClick += [&clicks] { ++clicks; };
    const auto group =
        Begin(Waiting(R"({ "kind": "OnAnyChildrenButtonClickCondition", "disableDefaultClick": true, "ParentRefrence": )" +
                      kUpgradeButton + "}"));
    Click("Main Menu/Upgrade");
    EXPECT_TRUE(group->stepGraph->IsCompleted);
    EXPECT_EQ(clicks, 0);
}

TEST_F(TutorialTest, AControlThatIsNotInTheSceneIsLoggedOnceAndTrapsNobody) {
    LogCapture log;
    const std::string nowhere = R"({ "kind": "ComponentTutorialReference", "guid": "00000000-0000-0000-0000-000000000001" })";
    Begin(Waiting(R"({ "kind": "OnTutorialPopupHideCondition" })", R"({ "kind": "ShowTutorialPopupAction", "tutorialPopupData": {
        "kind": "TutorialPopupData_ButtonFocusWithMessage", "showSkipButton": true, "objectToFocusReference": )" +
                                                                       nowhere + "} }"));
    Settle();
    Click("Tutorial/Skip");
    EXPECT_EQ(log.messages.size(), 1u);
    EXPECT_EQ(Holder(), "");
    EXPECT_TRUE(Focus::IsUncovered(*UpgradeButton()));
}

TEST_F(TutorialTest, ATimerCountsRealSecondsAndTouchesComeBackAfterTheStep) {
    const auto group = Begin(Group("Timed", R"({ "id": "wait", "updateInits": ["#timer"], "tutorialStepActions": [
        { "kind": "TimeScaleAction", "revertOnReturn": true },
        { "kind": "IncreaseTimerAction", "id": "timer", "timerTempKey": "time" },
        { "kind": "DisableRaycastAction", "graphics": [)" +
                                                kUpgradeButton + R"(] }],
        "nextNodes": [{ "to": "#end", "conditions": [{ "kind": "OnWaitSecondsCondition", "seconds": 1 }] }] },
        { "id": "end" })"));
    EXPECT_FALSE(UpgradeButton()->Get<Graphic>()->raycastTarget);
    RunSeconds(2);
    EXPECT_NEAR(group->stepGraph->GetTempData<float>("time"), 1, 0.05);
    EXPECT_TRUE(UpgradeButton()->Get<Graphic>()->raycastTarget);
}

TEST_F(TutorialTest, AReferenceKeepsItsObjectUntilThatEnds) {
    const auto marked = New<ComponentTutorialReference>();
    marked->id = SerializableGuid::Parse("00112233-4455-6677-8899-aabbccddeeff");
    EXPECT_EQ(marked->id.ToBytes().Text(), "[51,34,17,0,85,68,119,102,136,153,170,187,204,221,238,255]");
    EXPECT_EQ(SerializableGuid::FromBytes(marked->id.ToBytes()).ToString(), "00112233-4455-6677-8899-aabbccddeeff");
    const auto mark = [&] {
        const Ref<SceneObject> object = SceneObject::Make("Marked", nullptr, false);
        object->Add<ReferenceComponent>()->id = marked->id;
        object->SetActive(true);
        return object;
    };
    const TutorialReference<Transform> reference{marked};
    EXPECT_FALSE(reference.GetObject());
    const Ref<SceneObject> first = mark();
    EXPECT_EQ(reference.GetObject().Get(), first->transform);
    first->SetActive(false);
    const Ref<SceneObject> second = mark();
    EXPECT_EQ(reference.GetObject().Get(), first->transform);
    DestroyNow(first);
    EXPECT_EQ(reference.GetObject().Get(), second->transform);

    const auto child = New<ChildButtonTutorialReference>();
    child->transformReference = reference;
    child->indexReference.source = TutorialReferenceSource::Literal(1);
    SceneObject::Make("Eldest", second->transform);
    EXPECT_FALSE(TutorialReference<Transform>{child}.GetObject());
    SceneObject::Make("Youngest", second->transform);
    EXPECT_EQ(TutorialReference<Transform>{child}.GetObject()->object->name, "Youngest");
}

TEST_F(TutorialTest, OnlyTheControlInFocusAnswersAndIsPutBackAfterwards) {
    for (const std::string kind : {"TutorialPopupData_ButtonFocusWithMessage", "TutorialPopupData_ButtonFocusFocusWithTutor"}) {
        const Ref<Selectable> button = UpgradeButton(), other = Eyes::Controls("Main Menu/Garage")[0];
        const int children = button->transform->ChildCount();
        Begin(Waiting(
            R"({ "kind": "OnTutorialPopupHideCondition" })", R"({ "kind": "ShowTutorialPopupAction", "tutorialPopupData": {
            "kind": ")" + kind + R"(", "arrowOffset": 0.2, "showSkipButton": true, "objectToFocusReference": )" +
                                                                 kUpgradeButton + "} }"));
        Settle();
        EXPECT_TRUE(Focus::IsUncovered(*button));
        EXPECT_FALSE(Focus::IsUncovered(*other));
        const auto bounds = TutorialPositionHelper::GetBoundMinMaxValues(button->Place().WorldCorners());
        EXPECT_NEAR(Scenes::FindFirst<TutorialPopUp_ButtonFocusWithMessage>()->arrowRect->Position().x,
                    bounds.minX - 0.2 * (bounds.maxX - bounds.minX), 0.1);

        OldObjectToFocusData::Lift(button->Place());  // as the next step's pop-up would
        Click("Tutorial/Skip");
        EXPECT_TRUE(button->Get<Canvas>()->overrideSorting);
        OldObjectToFocusData::PutBack(button->Place());
        EXPECT_FALSE(button->Get<Canvas>());
        EXPECT_FALSE(button->Get<Raycaster>());
        EXPECT_EQ(button->transform->ChildCount(), children);
        EXPECT_TRUE(Focus::IsUncovered(*other));
    }
}

}  // namespace
