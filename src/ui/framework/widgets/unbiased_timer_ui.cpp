/*
 * Shows a countdown text and its companion objects while a timer is set and not completed.
 * Visibility is worked out when a timer is set and at enabling, not in each update. Once the timer
 * reports that the user has seen it, it is let go and all of them are hidden.
 */
#include "ui/framework/widgets/unbiased_timer_ui.h"

#include "foundation/time/unbiased_timer.h"
#include "ui/framework/widgets/countdown_text.h"

DESCRIBE(UnbiasedTimerNewUI) {
    FIELD(sceneObjectsActiveWhenTimerIsActive);
    FIELD(counterTimeTextSetter);
}

void UnbiasedTimerNewUI::SetUnbiasedTimerObject(const Ref<UnbiasedTimerObject>& timer) {
    // Before the assignment, because Listen works on the timer that is held at that moment.
    Listen(false);
    unbiasedTimerObject = timer;
    counterTimeTextSetter->Init(timer);
    Listen(Enabled);
    ShowWhileRunning();
}

void UnbiasedTimerNewUI::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    Listen(true);
    counterTimeTextSetter->OnEnableInit();
    ShowWhileRunning();
}

void UnbiasedTimerNewUI::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    Listen(false);
    counterTimeTextSetter->OnDisableInit();
}

void UnbiasedTimerNewUI::UpdateInit(float deltaTime) { counterTimeTextSetter->UpdateInit(deltaTime); }

void UnbiasedTimerNewUI::Listen(bool on) {
    if (!unbiasedTimerObject) return;
    // Removing first keeps it to one subscription, even if Listen(true) is called twice.
    unbiasedTimerObject->OnUserHasSeen -= Bind<&UnbiasedTimerNewUI::OnUserHasSeen>(this);
    if (on) unbiasedTimerObject->OnUserHasSeen += Bind<&UnbiasedTimerNewUI::OnUserHasSeen>(this);
}

void UnbiasedTimerNewUI::ShowWhileRunning() {
    const bool runs = UnbiasedTimerObjectNullCheckHelper::NotNullAndNotCompleted(unbiasedTimerObject);
    counterTimeTextSetter->object->SetActive(runs);
    for (const Ref<SceneObject>& companion : sceneObjectsActiveWhenTimerIsActive) companion->SetActive(runs);
}
