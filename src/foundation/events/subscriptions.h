// The events that one listener has joined, so that it can leave them all at once.
//
//     Subscriptions subscriptions{this};
//     subscriptions.Add(EventManager::OnRaceStarted, Bind<&RaceClock::OnRaceStarted>(this));      // when it is enabled
//     subscriptions.Add(EventManager::OnRaceEnd, [this] { Stop(); });
//     subscriptions.Clear();                                                                      // when it is disabled
//
// Each event must last until then, as those of the hubs do.
#pragma once

#include "engine/events/event.h"
#include "foundation/events/priority_event.h"

class Subscriptions {
public:
    // Closures are heard only while the owner exists. Without one they are until Clear.
    explicit Subscriptions(Object* owner) : owner(owner) {}
    Subscriptions(const Subscriptions&) = delete;
    Subscriptions& operator=(const Subscriptions&) = delete;

    template <class... Arguments>
    void Add(Event<Arguments...>& event, std::type_identity_t<Handler<Arguments...>> listener) {
        event += listener;
        leaving.push_back([&event, listener] { event -= listener; });
    }
    template <class Result, class... Arguments>
    void Add(Query<Result, Arguments...>& query, std::type_identity_t<Handler<Result&, Arguments...>> answer) {
        query += answer;
        leaving.push_back([&query, answer] { query -= answer; });
    }
    template <class... Arguments, class Closure>
        requires(std::is_class_v<Closure> && std::invocable<Closure&, Arguments...> &&
                 !std::same_as<Closure, Handler<Arguments...>>)
    void Add(Event<Arguments...>& event, Closure listener) {
        Add(event,
            owner ? Handler<Arguments...>(Ref<Object>(owner), std::move(listener)) : Handler<Arguments...>(std::move(listener)));
    }
    void Add(PriorityEvent<Handler<>>& event, Handler<> listener, int priority) {
        event.Register(listener, priority);
        leaving.push_back([&event, listener] { event.Remove(listener); });
    }
    void Clear() {
        for (const auto& leave : std::exchange(leaving, {})) leave();
    }

private:
    Object* owner;
    std::vector<std::function<void()>> leaving;
};
