// A piece of a screen about a race series. The screen tells it what to show before it enables it.
#pragma once

#include "ui/framework/core/element_base.h"

class Race_SO_Base;
class RaceCategoryListHolder_SO;
class RaceEvent;

class RaceCategoryUIComponent : public ElementBaseUpdate {
public:
    Ref<RaceCategoryListHolder_SO> raceCategoryListHolderSo;
    Ref<Race_SO_Base> race;  // may be empty

    virtual void Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown);
    void UpdateInit(float) override {}
};

// One that also shows the timed event to which the series belongs.
class EventRaceCategoryUIComponentBase : public RaceCategoryUIComponent {
public:
    using RaceCategoryUIComponent::Init;
    virtual void Init(Ref<RaceEvent> event, Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) = 0;
};

template <class T>
class EventRaceCategoryUIComponent : public EventRaceCategoryUIComponentBase {
public:
    Ref<T> raceEvent;  // empty outside of events

    using EventRaceCategoryUIComponentBase::Init;
    // Throws for an event of another kind.
    void Init(Ref<RaceEvent> event, Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) override {
        raceEvent = event ? &dynamic_cast<T&>(*event.Any()) : nullptr;
        RaceCategoryUIComponent::Init(std::move(series), std::move(shown));
    }
};
