/*
 * Fills the widgets of a timed event and hides them when there is none. ShowEventCountdown works
 * on the event it is given, while the component uses its own raceEvent: enabling it sets the name,
 * info and icon, and disabling it releases the icon.
 */
#include "ui/race/menu/panels/event_pieces.h"

#include "engine/ui/label.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/countdown_text.h"

DESCRIBE(EventRaceCategoryUIComponentBasicElements) {
    FIELD(nameText);
    FIELD(infoText);
    FIELD(iconImageAddressed);
}

void ShowEventCountdown(const Ref<CounterTimeTextSetter>& countdown, const Ref<RaceEvent>& event) {
    if (!countdown) return;
    // A missing event and one that has run out are treated alike: the countdown is hidden and Init
    // is not called.
    const bool runs = event && UnbiasedTimerObjectNullCheckHelper::NotNullAndNotCompleted(event->EndTime);
    countdown->object->SetActive(runs);
    if (runs) countdown->Init(event->EndTime);
}

void EventRaceCategoryUIComponentBasicElements::OnEnableInit() {
    RaceCategoryUIComponent::OnEnableInit();
    object->SetActive(static_cast<bool>(raceEvent));
    if (!raceEvent) return;
    SetNameText();
    SetInfoText();
    SetIcon();
}

void EventRaceCategoryUIComponentBasicElements::OnDisableInit() {
    RaceCategoryUIComponent::OnDisableInit();
    // Runs without a raceEvent too, when enabling had skipped SetIcon.
    iconImageAddressed->ReleaseAddressed();
}

void EventRaceCategoryUIComponentBasicElements::SetNameText() { nameText->SetText(raceEvent->EventName()); }
void EventRaceCategoryUIComponentBasicElements::SetInfoText() { infoText->SetText(raceEvent->EventInfo()); }
void EventRaceCategoryUIComponentBasicElements::SetIcon() { iconImageAddressed->Init(raceEvent->EventIcon()); }
