#pragma once

#include "engine/tween/tween.h"

// Tweens, calls and pauses on one timeline, which plays forward and backward. What is part of one no longer runs by itself.
// Its calls fire whenever the timeline passes them, in both directions.
class Sequence : public Tween {
public:
    Sequence();
    ~Sequence() override;

    Sequence* Append(const Ref<Tween>& tween);               // after everything else
    Sequence* Join(const Ref<Tween>& tween);                 // together with what joined last
    Sequence* Insert(float second, const Ref<Tween>& tween);
    Sequence* AppendInterval(float seconds);
    Sequence* AppendCall(std::function<void()> call);
    Sequence* InsertCall(float second, std::function<void()> call);
    Sequence* SetInverted(bool on = true);                   // plays from its end to its start

protected:
    void Capture() override;
    void Place(Movement& movement, double from, double to, bool forward) override;
    void Release() override;

private:
    struct Item {
        double at;
        Ref<Tween> tween;                                    // or
        std::function<void()> call;
    };
    Sequence* Add(double at, Ref<Tween> tween, std::function<void()> call);
    bool IsTurned(double pass) const;                        // it runs from the end to the start
    // Within a pass, in its seconds. Ahead: towards the end.
    void Walk(Movement& movement, double from, double to, bool ahead);
    void SetTweens(double to, bool ahead);                   // without notices
    static void PlaceTween(Movement& movement, Item& item, double to, bool ahead);
    template <class Use>
    void ForItems(bool ahead, Use use);

    std::vector<Item> items;                                 // by their start
    double lastStart = 0;
    bool inverted = false;
};

Ref<Sequence> NewSequence();                                 // it runs; Pause holds it back
// A call after so many seconds.
Ref<Sequence> DelayedCall(float seconds, std::function<void()> call, bool unscaled = false);
