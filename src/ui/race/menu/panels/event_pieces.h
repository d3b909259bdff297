// What screens show of a timed event.
#pragma once

#include "career/catalogue/race_event.h"
#include "ui/race/menu/race_category_ui_component.h"

class CounterTimeTextSetter;
class Label;
class SpriteUIAddressedAtlas;

// Shows the time that the event has left; hides the countdown when there is none. Either may be empty.
void ShowEventCountdown(const Ref<CounterTimeTextSetter>& countdown, const Ref<RaceEvent>& event);

// Its name, what it is about, and its picture. Hidden outside of events.
class EventRaceCategoryUIComponentBasicElements : public EventRaceCategoryUIComponent<RaceEvent> {
public:
    Ref<Label> nameText, infoText;
    Ref<SpriteUIAddressedAtlas> iconImageAddressed;

    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    virtual void SetNameText();
    virtual void SetInfoText();
    virtual void SetIcon();
};
