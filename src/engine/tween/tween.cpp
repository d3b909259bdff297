#include "engine/tween/tween.h"

#include "engine/math/numbers.h"
#include "engine/tween/running.h"
#include "engine/tween/sequence.h"

void Tween::Register() { Tweens::Register(*this); }
Tween::~Tween() { Tweens::Unregister(*this); }

Tween* Tween::SetEase(Ease kind, float by) { return ease = kind, overshoot = by, curve = nullptr, this; }
Tween* Tween::SetEase(std::function<float(float)> function) { return curve = std::move(function), this; }
Tween* Tween::SetDelay(float seconds) { return delay = delayLeft = std::max(0.f, seconds), this; }
Tween* Tween::SetLoops(int passes, Loop kind) { return loops = passes < 0 ? kEndless : std::max(1, passes), loop = kind, this; }
Tween* Tween::SetUnscaled(bool on) { return unscaled = on, this; }
Tween* Tween::SetLate(bool on) { return late = on, this; }
Tween* Tween::SetReusable(bool on) { return reusable = on, this; }
Tween* Tween::SetTarget(const Ref<Object>& to) { return target = to, targeted = static_cast<bool>(to), this; }
Tween* Tween::SetId(std::string name) { return id = std::move(name), this; }
Tween* Tween::BindTo(const Ref<Object>& to) { return owner = to, bound = true, this; }
Tween* Tween::Then(Handler<> call) { return OnComplete += std::move(call), this; }

double Tween::FullDuration() const {
    return loops == kEndless && length > 0 ? std::numeric_limits<double>::infinity() : length * std::max(1, loops);
}

void Tween::Play() {
    if (ended) return;
    playing = true;
    if (!std::exchange(listed, true)) Tweens::List(*this);
}

void Tween::PlayForward() {
    backward = false;
    if (!complete) Play();
}

void Tween::PlayBackward() {
    if (time <= 0 && !complete && !playing) return;
    backward = true;
    Play();
}

void Tween::Pause() { playing = false; }

void Tween::Rewind() {
    JumpTo(0);
    backward = false;
    delayLeft = delay;
}

void Tween::Restart() {
    Rewind();
    Play();
}

void Tween::JumpTo(double seconds, bool withCalls) {
    if (ended) return;
    playing = false;
    delayLeft = 0;
    double to = Clamp(seconds, 0.0, FullDuration());
    Movement movement{*this, ++movements, withCalls};
    MoveTo(movement, to, to > time || (to == time && !(complete && to == 0)));  // one without length has its end at 0 too
}

void Tween::Complete() {
    bool toStart = playing && backward;
    if (ended || (toStart ? time <= 0 && !complete : complete || std::isinf(FullDuration()))) return;
    uint32_t next = movements + 1;
    JumpTo(toStart ? 0 : FullDuration(), true);
    if (complete && !reusable && !parent && !playing && movements == next) Kill();
}

void Tween::Kill(bool first) {
    if (first) Complete();
    if (std::exchange(ended, true)) return;
    playing = false;
    Ref<Tween> keep = this;
    OnKill();
    Tweens::ReleaseSoon(*this);
}

void Tween::Step(double delta) {
    if (!backward && delayLeft > 0) {
        delayLeft -= delta;
        if (delayLeft > 0) return;
        delta = -delayLeft;
        delayLeft = 0;
    }
    double end = FullDuration(), to = backward ? std::max(0.0, time - delta) : std::min(end, time + delta);
    bool over = backward ? to <= 0 : to >= end;
    if (over) playing = false;  // before the notices: they may play it again
    Movement movement{*this, ++movements, true};
    MoveTo(movement, to, !backward);
    if (!movement.IsVoid() && over && complete && !playing && !reusable && !parent) Kill();
}

void Tween::MoveTo(Movement& movement, double to, bool forward) {
    if (ended || IsOrphaned()) return;
    if (!std::exchange(begun, true)) Capture();
    double from = std::exchange(time, to);
    bool wasComplete = std::exchange(complete, forward && to >= FullDuration());
    Place(movement, from, to, forward);
    if (!movement.notices || movement.IsVoid()) return;
    if (complete && !wasComplete) OnComplete();
    else if (!forward && to <= 0 && (from > 0 || wasComplete)) OnRewind();
}

float Tween::PartAt(double point) const {
    if (length <= 0) return complete ? 1 : 0;
    double pass = std::floor(point / length);
    if (complete) pass = loops - 1;  // its last moment belongs to the last pass
    double part = Clamp(point / length - pass, 0.0, 1.0);
    bool back = loop == Loop::Yoyo && std::fmod(pass, 2) == 1;
    return static_cast<float>(back ? 1 - part : part);
}

WaitAwaiter Tween::operator co_await() {
    return Until([self = Ref<Tween>(this)] {
        return self->ended || (!self->playing && (self->backward ? self->time <= 0 : self->complete));
    });
}
