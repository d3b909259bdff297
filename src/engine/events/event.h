// Notices with any number of listeners.
//
//     hub.OnRaceEnd += Bind<&RaceView::OnRaceEnd>(this);   // equal by object and operation, so it can be taken off again
//     hub.OnRaceEnd -= Bind<&RaceView::OnRaceEnd>(this);
//
// Listeners are called in the order in which they joined, over the list as it was when the call began.
// One that throws ends that call, and its error reaches the caller. Those of ended objects drop out by themselves.
#pragma once

#include "engine/core/object.h"

template <class... Arguments>
class Handler {
public:
    Handler() = default;
    template <class F>
        requires std::convertible_to<F, void (*)(Arguments...)>
    Handler(F function) : invoke(&CallPlain), plain(function) {}
    // Any function object: equal only to its own copies. It stays until it is taken off, or until its owner has ended.
    template <class F>
        requires(std::invocable<F&, Arguments...> && !std::convertible_to<F, void (*)(Arguments...)>)
    Handler(F function) : Handler(Ref<Object>(), std::move(function)) {}
    template <class F>
    Handler(Ref<Object> owner, F function)
        : owner(std::move(owner)), owned(this->owner), invoke(&CallClosure<F>), closure(std::make_shared<F>(std::move(function))) {}

    void operator()(Arguments... arguments) const {
        if (!owned || owner) invoke(*this, arguments...);
    }
    bool IsOver() const { return owned && !owner; }
    Object* Target() const { return owner.Get(); }

    friend bool operator==(const Handler& a, const Handler& b) {
        return a.invoke == b.invoke && a.owner == b.owner && a.target == b.target && a.closure == b.closure &&
               a.plain == b.plain;
    }

private:
    template <auto, class>
    friend class Bound;

    static void CallPlain(const Handler& self, Arguments... arguments) { self.plain(arguments...); }
    template <class F>
    static void CallClosure(const Handler& self, Arguments... arguments) {
        auto keep = self.closure;  // it may take itself off
        (*static_cast<F*>(keep.get()))(arguments...);
    }
    template <auto operation, class T>
    static void CallMember(const Handler& self, Arguments... arguments) {
        T* target = static_cast<T*>(self.target);
        if constexpr (std::invocable<decltype(operation), T*, Arguments...>) (target->*operation)(arguments...);
        else Answer<operation>(target, arguments...);
    }
    template <auto operation, class T, class Result, class... Rest>
    static void Answer(T* target, Result& answer, Rest... arguments) {  // to a query
        answer = (target->*operation)(arguments...);
    }

    Ref<Object> owner;       // while it exists
    bool owned = false;      // there was an owner to begin with
    void* target = nullptr;  // the owner, as the operation wants it
    void (*invoke)(const Handler&, Arguments...) = nullptr;
    void (*plain)(Arguments...) = nullptr;
    std::shared_ptr<void> closure;
};

template <class F>
struct OperationOwner;
template <class F, class T>
struct OperationOwner<F T::*> { using Type = T; };

// An operation of an object, fit for every event and query whose arguments it takes.
template <auto operation, class T>
class Bound {
public:
    explicit Bound(T* target) : target(target) {}
    template <class... Arguments>
    operator Handler<Arguments...>() const {
        using Owner = typename OperationOwner<decltype(operation)>::Type;
        Handler<Arguments...> handler;
        handler.owner = dynamic_cast<Object*>(target);
        handler.owned = static_cast<bool>(handler.owner);
        handler.target = static_cast<Owner*>(target);
        handler.invoke = &Handler<Arguments...>::template CallMember<operation, Owner>;
        return handler;
    }

private:
    T* target;
};
template <auto operation, class T>
Bound<operation, T> Bind(T* target) {
    return Bound<operation, T>(target);
}
template <auto operation, class T>
Bound<operation, T> Bind(const Ref<T>& target) {
    return Bound<operation, T>(&*target);
}

template <class... Arguments>
class Event {
public:
    using Listener = Handler<Arguments...>;

    Event() = default;
    Event(const Event&) {}  // a copy of a thing begins without the listeners of the first
    Event& operator=(const Event&) { return *this; }
    ~Event() { Clear(); }

    void operator+=(Listener listener) { Change()->items.push_back(std::move(listener)); }
    // Takes off the one of the equal listeners that joined last.
    void operator-=(const Listener& listener) {
        if (!listeners) return;
        auto& items = listeners->items;
        for (size_t i = items.size(); i-- > 0;)
            if (items[i] == listener) {
                auto& own = Change()->items;
                own.erase(own.begin() + static_cast<ptrdiff_t>(i));
                return;
            }
    }
    void Clear() { Replace(nullptr); }
    bool HasListeners() const {
        return listeners && std::any_of(listeners->items.begin(), listeners->items.end(), [](const Listener& l) { return !l.IsOver(); });
    }
    std::vector<Listener> Listeners() const { return listeners ? listeners->items : std::vector<Listener>(); }

    void operator()(Arguments... arguments) {
        if (!listeners) return;
        struct Call {  // keeps the list as it is now
            explicit Call(Items* items) : items(items) { ++items->users; }
            ~Call() { Drop(items); }
            Items* items;
        } call(listeners);
        bool over = false;
        for (const Listener& listener : call.items->items) {
            if (listener.IsOver()) over = true;
            else listener(arguments...);
        }
        if (over && call.items->current) RemoveEnded();  // otherwise the event itself may have ended
    }

private:
    struct Items {
        std::vector<Listener> items;
        int users = 1;
        bool current = true;  // the event's own list
    };
    static void Drop(Items* items) {
        if (items && --items->users == 0) delete items;
    }
    void Replace(Items* next) {
        if (listeners) listeners->current = false;
        Drop(std::exchange(listeners, next));
    }
    // The list to change: a new one while a call walks the present one.
    Items* Change() {
        if (!listeners) return listeners = new Items;
        if (listeners->users > 1) Replace(new Items{listeners->items});
        return listeners;
    }
    void RemoveEnded() {
        if (listeners) std::erase_if(Change()->items, [](const Listener& listener) { return listener.IsOver(); });
    }

    Items* listeners = nullptr;
};

// A question: who listens answers it, by an operation with a result. The one who joined last is heard; without any, the
// answer is the empty value.
template <class Result, class... Arguments>
class Query : private Event<Result&, Arguments...> {
    using Base = Event<Result&, Arguments...>;

public:
    using Base::operator+=, Base::operator-=, Base::Clear, Base::HasListeners;
    template <class F>
        requires std::is_invocable_r_v<Result, F&, Arguments...>
    void operator+=(F function) {
        Base::operator+=([function](Result& answer, Arguments... arguments) mutable { answer = function(arguments...); });
    }
    Result operator()(Arguments... arguments) {
        Result answer{};
        Base::operator()(answer, arguments...);
        return answer;
    }
};
