// Something that changes smoothly over time.
//
//     TweenScale(transform, 1, 0.3f)->From(Vector3::Zero())->SetEase(Ease::OutBack)->SetUnscaled();
//
// A tween runs from the next step on: after the frame's updates, before the hooks LateUpdate. It ends when it is complete,
// unless it is reusable, or when its target or owner has ended. A tween that has ended stays harmless: nothing moves it.
// Whoever pauses one keeps a Ref to it.
#pragma once

#include "engine/events/event.h"
#include "engine/routines/routine.h"
#include "engine/tween/ease.h"

class Sequence;

class Tween : public Object {
public:
    ~Tween() override;

    // --- How it runs. Each answers the tween itself. ---
    Tween* SetEase(Ease ease, float overshoot = 1.70158f);  // OutQuad to begin with; Linear for sequences
    Tween* SetEase(std::function<float(float)> curve);      // the part of the way by the part of the time
    Tween* SetDelay(float seconds);                         // before the first start
    enum class Loop { Restart, Yoyo };                      // Yoyo: every second pass goes back
    static constexpr int kEndless = -1;
    Tween* SetLoops(int passes, Loop kind = Loop::Restart);
    Tween* SetUnscaled(bool on = true);                     // it also runs while the game's time stands still
    Tween* SetLate(bool on = true);                         // it steps after the hooks LateUpdate
    Tween* SetReusable(bool on = true);                     // it stays when it is complete, and can be played again
    Tween* SetTarget(const Ref<Object>& target);            // what KillTweens finds it by; the shorthands set it
    Tween* SetId(std::string id);
    Tween* BindTo(const Ref<Object>& owner);                // it ends with this object
    Tween* Then(Handler<> call);                            // joins OnComplete

    // --- What moves it ---
    void Play();                                            // on, in the direction that it had
    void PlayForward();
    void PlayBackward();
    void Pause();
    void Rewind();                                          // to the start, paused, without notices
    void Restart();
    // To that second of its whole length, where it stays paused. Calls within a sequence and notices are skipped, or fire.
    void JumpTo(double seconds, bool withCalls = false);
    // To the end of the way on which it is, with all notices: to the start when it plays backward. Not for endless ones.
    void Complete();
    void Kill(bool complete = false);

    // --- Where it is ---
    double Duration() const { return length; }              // of one pass, in seconds
    double FullDuration() const;                            // of all passes; infinite for endless ones
    double Position() const { return time; }                // in the full duration
    bool IsPlaying() const { return playing; }
    bool IsComplete() const { return complete; }
    bool HasEnded() const { return ended; }
    Sequence* Parent() const { return parent; }             // the sequence that it is part of
    double StartInParent() const { return startInParent; }
    const Ref<Object>& Target() const { return target; }

    Event<> OnComplete;                                     // it has reached its end
    Event<> OnRewind;                                       // played backward, it has reached its start
    Event<> OnKill;

    // Waits until it has come to the end of its way, or was killed.
    WaitAwaiter operator co_await();

protected:
    explicit Tween(double seconds) : length(std::max(0.0, seconds)) { Register(); }

    // One movement of a tween with everything inside it. A call on the way may move the outermost tween elsewhere: then the
    // rest of this movement is void.
    struct Movement {
        Tween& root;
        uint32_t number;
        bool notices;
        bool IsVoid() const { return root.ended || root.movements != number; }
    };
    void MoveTo(Movement& movement, double to, bool forward);
    virtual void Capture() {}                               // once, before its first value
    virtual void Place(Movement& movement, double from, double to, bool forward) = 0;
    virtual void Release() {}                               // of functions that may hold references

    float Eased(float part) const { return curve ? curve(part) : Evaluate(ease, part, overshoot); }
    bool HasCurve() const { return static_cast<bool>(curve); }
    // How far a point of the full duration is within its pass, 0 to 1, the way back turned round.
    float PartAt(double point) const;

    double length;                                          // of one pass
    int loops = 1;
    Loop loop = Loop::Restart;
    Ease ease = Ease::OutQuad;
    bool ended = false;

private:
    friend class Sequence;
    friend class Tweens;

    void Register();
    bool IsOrphaned() const { return (bound && !owner) || (targeted && !target); }
    void Step(double delta);

    float overshoot = 1.70158f;
    std::function<float(float)> curve;
    double time = 0;
    double delay = 0, delayLeft = 0;
    bool playing = false, backward = false;
    bool begun = false;                                     // its start values are known
    bool complete = false;
    bool unscaled = false, late = false, reusable = false;
    bool listed = false;                                    // among those that are stepped
    uint32_t movements = 0;
    Ref<Object> target, owner;
    bool targeted = false, bound = false;
    std::string id;
    Sequence* parent = nullptr;
    double startInParent = 0;
    size_t slot = 0;
};
