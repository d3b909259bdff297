// Tweens of any value that can be read and written.
#pragma once

#include "engine/math/shapes.h"
#include "engine/tween/tween.h"

// Part t of the way from a to b; t may leave 0 to 1. Whole numbers are rounded.
template <class V>
V Between(const V& a, const V& b, float t) {
    if constexpr (std::integral<V>) return static_cast<V>(RoundHalfEven(static_cast<double>(a) + (static_cast<double>(b) - static_cast<double>(a)) * t));
    else if constexpr (std::is_same_v<V, Quaternion>) return SlerpUnclamped(a, b, t);
    else return t == 1 ? b : a * (1 - t) + b * t;
}

template <class V>
class ValueTween : public Tween {
public:
    using Get = std::function<V()>;
    using Set = std::function<void(const V&)>;
    ValueTween(Get get, Set set, V to, float seconds) : Tween(seconds), get(std::move(get)), set(std::move(set)), to(std::move(to)) {}

    // Where it starts, in place of the value that it finds. At once: the value is written now, not only when it begins.
    ValueTween* From(V value, bool atOnce = true) {
        from = std::move(value);
        if (atOnce) set(*from);
        return this;
    }
    // It starts so far away from where it ends.
    ValueTween* FromOffset(const V& away, bool atOnce = true) { return From(Sum(to, away), atOnce); }
    ValueTween* Relative() { return relative = true, this; }  // the end counts from the start

protected:
    void Capture() override {
        if (!from) from = get();
        if (relative) to = Sum(*from, to);
    }
    void Place(Movement&, double, double point, bool) override { set(Between(*from, to, Eased(PartAt(point)))); }
    void Release() override { get = nullptr, set = nullptr; }

private:
    static V Sum(const V& a, const V& b) {
        if constexpr (std::is_same_v<V, Quaternion>) return a * b;
        else return a + b;
    }

    Get get;
    Set set;
    V to;
    std::optional<V> from;
    bool relative = false;
};

template <class T, class... Arguments>
Ref<T> StartTween(Arguments&&... arguments) {
    Ref<T> tween = New<T>(std::forward<Arguments>(arguments)...);
    tween->Play();
    return tween;
}

// From the value that it finds to another.
template <class V>
Ref<ValueTween<V>> TweenTo(std::type_identity_t<std::function<V()>> get, std::type_identity_t<std::function<void(const V&)>> set, V to, float seconds) {
    return StartTween<ValueTween<V>>(std::move(get), std::move(set), std::move(to), seconds);
}
// Counts from one value to another: `TweenValue(0, 1500, 1, [this](int cash) { ... })`.
template <class V>
Ref<ValueTween<V>> TweenValue(std::type_identity_t<V> from, V to, float seconds, std::type_identity_t<std::function<void(const V&)>> set) {
    Ref<ValueTween<V>> tween = StartTween<ValueTween<V>>(nullptr, std::move(set), std::move(to), seconds);
    tween->From(std::move(from), false);
    return tween;
}
