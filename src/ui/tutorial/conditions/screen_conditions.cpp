// What a step can wait for on the screen: views, pop-ups, animations.
#include "engine/tween/sequence.h"
#include "engine/ui/views/pop_up.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "foundation/helpers/ui_names.h"
#include "ui/framework/animation/tween_animation_base.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/tutorial/conditions/latched_condition.h"
#include "ui/tutorial/references/tutorial_reference.h"
#include "ui/tutorial/tutorial_events.h"

namespace TutorialHub = Quenbrel::UI::Tutorial::EventManager;

// The last notice of that view decides.
struct OnViewCondition : OnQuenbrelEventCondition {
    std::string categoryName, viewName;
    ViewBehavior behaviorType = ViewBehavior::None;
    bool ifConditionMetAtStartSkip = false;  // a view that is so already meets it

    void Listen() override {
        subscriptions.Add(View::OnMessage, Bind<&OnViewCondition::OnMessage>(this));
        if (!ifConditionMetAtStartSkip) return;
        // Both category and name have to match one of the shown views. A view that is not among
        // them counts as hidden, even if it has not been shown yet.
        const bool isShown = std::ranges::any_of(View::Shown(), [this](const Ref<View>& view) { return IsMeant(*view); });
        // For a shown view only Show is met here, for any other only Hide. The remaining
        // behaviours have to wait for a message.
        isEventInvoked = behaviorType == (isShown ? ViewBehavior::Show : ViewBehavior::Hide);
    }
    bool IsMeant(const View& view) const { return view.id.category == categoryName && view.id.name == viewName; }
    void OnMessage(View& view, ViewBehavior behavior) {
        // Assigned, not added to what was there, so this one can become unmet again. Waiting for
        // Show, the messages Show and then Hide leave it false, if it was not asked in between.
        // Messages of other views change nothing.
        if (IsMeant(view)) isEventInvoked = behavior == behaviorType;
    }
};
DESCRIBE(OnViewCondition) {
    FIELD(categoryName);
    FIELD(viewName);
    FIELD(behaviorType);
    FIELD(ifConditionMetAtStartSkip);
}

struct OnPopupCondition : OnQuenbrelEventCondition {
    std::string popUpName;
    PopUpAnimation animationType = PopUpAnimation::Undefined;
    bool ConditionMetAtStartSkip = false;

    void Listen() override {
        subscriptions.Add(PopUp::OnMessage, Bind<&OnPopupCondition::OnMessage>(this));
        if (!ConditionMetAtStartSkip) return;
        // Pop-ups that are there already are treated as if their message came now. One that is
        // still on its way in or out fits neither case and is left to its own message. A pop-up
        // that is not in this list does not count as hidden, unlike a view in OnViewCondition.
        for (const Ref<PopUp>& popUp : PopUps::Visible()) {
            if (popUp->IsShown()) OnMessage(*popUp, PopUpAnimation::Show);
            else if (popUp->GetVisibility() == Visibility::NotVisible) OnMessage(*popUp, PopUpAnimation::Hide);
        }
    }
    void OnMessage(PopUp& popUp, PopUpAnimation animation) {
        // Unlike OnViewCondition this keeps a match: a later message of the same pop-up does not
        // take it back.
        isEventInvoked |= animation == animationType && popUp.popUpName == popUpName;
    }
};
DESCRIBE(OnPopupCondition) {
    FIELD(popUpName);
    FIELD(animationType);
    FIELD(ConditionMetAtStartSkip);
}

// The tutorial's own count too.
struct IsAnyPopupVisibleCondition : TutorialStepCondition {
    bool metIfVisible = false;

    // Polled, so it follows the count both ways. With metIfVisible left false it holds while there
    // is no current pop-up.
    bool IsConditionMet() override { return Quenbrel::Common::EventManager::HasCurrentPopUp() == metIfVisible; }
};
DESCRIBE(IsAnyPopupVisibleCondition) { FIELD(metIfVisible); }

// Asked once, when it is enabled: whether the player is being told that he lacks this.
struct IsLocalCurrencyPopupCondition : OnQuenbrelEventCondition {
    LocalCurrencyType _localCurrencyType{};

    void Listen() override {
        for (const Ref<PopUp>& popUp : PopUps::Visible()) {
            if (popUp->popUpName != PopUpNameStrings::LocalCurrencyNotAvailablePopUp) continue;
            // The name is checked first, as only pop-ups of that name are expected to carry data
            // of this type. One without such data is passed over.
            const auto data = popUp->Get<PopUpBase>()->GetData<LocalCurrencyNotAvailablePopupData>();
            // Several of these pop-ups may be open for different currencies. One that matches is
            // enough, and a later one that does not match must not undo it.
            isEventInvoked |= data && data->localCurrencyType == _localCurrencyType;
        }
    }
};
DESCRIBE(IsLocalCurrencyPopupCondition) { FIELD(_localCurrencyType); }

// Any of the tutorial's pop-ups is gone.
struct OnTutorialPopupHideCondition : OnQuenbrelEventCondition {
    void Listen() override {
        // Updates the manager right away, so the step can move on while the closing is still being
        // told, without waiting for the next tick.
        subscriptions.Add(TutorialHub::OnTutorialPopupClosed, [this](Ref<TutorialPopupData>) { OnEventAndUpdate(); });
    }
};
DESCRIBE(OnTutorialPopupHideCondition) {}

struct OnTutorialYesNoCondition : OnQuenbrelEventCondition {
    bool target = false;  // yes

    // The flag of the event has to equal target, so with the default of false it is a "no" that
    // meets it.
    void Listen() override { Join(TutorialHub::OnTutorialYesNoClicked, target); }
};
DESCRIBE(OnTutorialYesNoCondition) { FIELD(target); }

struct OnTweenAnimationCompleteCondition : OnQuenbrelEventCondition {
    TutorialReference<TweenAnimationBase> TweenAnimationReference;

    void Listen() override {
        const Ref<TweenAnimationBase> animation = TweenAnimationReference.Find();
        if (!animation) return;
        // An animation that has already run through meets it at once, so that the step does not
        // wait for an end that lies in the past. Otherwise the animation reports its end to
        // OnEvent, and the step moves on at the next tick.
        if (animation->CreatedSequence()->IsComplete()) OnEvent();
        else animation->AddActionOnComplete(Bind<&OnTweenAnimationCompleteCondition::OnEvent>(this));
    }
};
DESCRIBE(OnTweenAnimationCompleteCondition) { FIELD(TweenAnimationReference); }
