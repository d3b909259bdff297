// The events that one listener has joined, so that it can leave them all at once.
//
//     subscriptions.Add(EventManager::OnRaceStarted, Bind<&RaceClock::OnRaceStarted>(this));      // when it is enabled
//     subscriptions.Clear();                                                                      // when it is disabled
//
// Each event must last until then, as those of the hubs do.
#pragma once

#include "engine/events/event.h"
#include "foundation/events/priority_event.h"

class Subscriptions {
public:
    template <class... Arguments>
    void Add(Event<Arguments...>& event, std::type_identity_t<Handler<Arguments...>> listener) {
        event += listener;
        leaving.push_back([&event, listener] { event -= listener; });
    }
    void Add(PriorityEvent<Handler<>>& event, Handler<> listener, int priority) {
        event.Register(listener, priority);
        leaving.push_back([&event, listener] { event.Remove(listener); });
    }
    void Clear() {
        for (const auto& leave : std::exchange(leaving, {})) leave();
    }

private:
    std::vector<std::function<void()>> leaving;
};
