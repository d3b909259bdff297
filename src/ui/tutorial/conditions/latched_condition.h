#pragma once

#include "ui/tutorial/graphs/step_graph.h"

// A condition that something meets once. It stays met until it is enabled again; what happens before that is missed.
class OnQuenbrelEventCondition : public TutorialStepCondition {
public:
    void OnEnableInit(TutorialStepGraph&) final {
        isEventInvoked = false;
        Listen();
    }
    bool IsConditionMet() final { return isEventInvoked; }

    void OnEvent() { isEventInvoked = true; }
    void OnEventAndUpdate() {  // the step moves on before the teller does
        OnEvent();
        UpdateTutorialManager();
    }

protected:
    virtual void Listen() = 0;

    // Met by that event, whatever it comes with.
    template <class... Arguments>
    void Join(Event<Arguments...>& event) {
        subscriptions.Add(event, [this](Arguments...) { OnEvent(); });
    }
    // Met when it comes with that flag.
    void Join(Event<bool>& event, bool wanted) {
        subscriptions.Add(event, [this, wanted](bool flag) { isEventInvoked |= flag == wanted; });
    }

    bool isEventInvoked = false;
};
