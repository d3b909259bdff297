#pragma once

// A value of the whole program that tells when it really changes. It is read and written like the value itself.
template <class T>
class WatchedSetting {
public:
    constexpr WatchedSetting(T value, void (*onChanged)(), T (*limit)(T) = nullptr)
        : value(value), onChanged(onChanged), limit(limit) {}
    WatchedSetting(const WatchedSetting&) = delete;

    operator T() const { return value; }
    T Value() const { return value; }
    void operator=(T next) {
        if (limit) next = limit(next);
        const bool neitherIsANumber = next != next && value != value;
        if (next == value || neitherIsANumber) return;
        value = next;
        onChanged();
    }

private:
    T value;
    void (*onChanged)();
    T (*limit)(T);
};
