#include "engine/tween/sequence.h"

#include "engine/core/log.h"
#include "engine/tween/value_tween.h"

Sequence::Sequence() : Tween(0) { ease = Ease::Linear; }
Sequence::~Sequence() {
    for (Item& item : items)
        if (item.tween) item.tween->parent = nullptr;
}

Sequence* Sequence::Append(const Ref<Tween>& tween) { return Insert(static_cast<float>(length), tween); }
Sequence* Sequence::Join(const Ref<Tween>& tween) { return Insert(static_cast<float>(lastStart), tween); }
Sequence* Sequence::Insert(float second, const Ref<Tween>& tween) {
    if (tween->loops == kEndless) {
        LogWarning("An endless tween within a sequence runs once");
        tween->loops = 1;
    }
    tween->Pause();
    tween->parent = this;
    double at = second + std::exchange(tween->delay, 0);
    tween->delayLeft = 0;
    tween->startInParent = at;
    return Add(at, tween, nullptr);
}
Sequence* Sequence::AppendInterval(float seconds) { return lastStart = length, length += std::max(0.f, seconds), this; }
Sequence* Sequence::AppendCall(std::function<void()> call) { return Add(length, nullptr, std::move(call)); }
Sequence* Sequence::InsertCall(float second, std::function<void()> call) { return Add(second, nullptr, std::move(call)); }
Sequence* Sequence::SetInverted(bool on) { return inverted = on, this; }

Sequence* Sequence::Add(double at, Ref<Tween> tween, std::function<void()> call) {
    at = std::max(0.0, at);
    lastStart = at;
    length = std::max(length, at + (tween ? tween->FullDuration() : 0));
    auto place = std::upper_bound(items.begin(), items.end(), at, [](double a, const Item& item) { return a < item.at; });
    items.insert(place, {at, std::move(tween), std::move(call)});
    return this;
}

void Sequence::Capture() {
    if (inverted) SetTweens(length, true);
}

bool Sequence::IsTurned(double pass) const { return inverted != (loop == Loop::Yoyo && std::fmod(pass, 2) == 1); }

void Sequence::Place(Movement& movement, double from, double to, bool forward) {
    // The border between two passes belongs to the one through which it is reached.
    double first = length > 0 ? std::floor(from / length) : 0, last = length > 0 ? std::floor(to / length) : 0;
    if (forward && last > 0 && to == last * length && (last > first || from == to)) first = std::min(first, --last);
    if (!forward && first > last && from == first * length) --first;
    double step = forward ? 1 : -1;
    for (double pass = first; (last - pass) * step >= 0 && !movement.IsVoid(); pass += step) {
        double begin = pass * length;
        double a = pass == first ? Clamp(from - begin, 0.0, length) : forward ? 0 : length;
        double b = pass == last ? Clamp(to - begin, 0.0, length) : forward ? length : 0;
        bool turned = IsTurned(pass), ahead = forward != turned;
        if (turned) a = length - a, b = length - b;
        if (pass != first && loop == Loop::Restart) SetTweens(a, !ahead);
        Walk(movement, a, b, ahead);
    }
}

template <class Use>
void Sequence::ForItems(bool ahead, Use use) {
    for (size_t i = 0; i < items.size(); ++i)
        if (!use(items[ahead ? i : items.size() - 1 - i])) return;
}

void Sequence::SetTweens(double to, bool ahead) {
    Movement quiet{*this, movements, false};
    ForItems(ahead, [&](Item& item) { return PlaceTween(quiet, item, to, ahead), true; });
}

void Sequence::Walk(Movement& movement, double from, double to, bool ahead) {
    // Under an ease the tweens may go to and fro; the calls stay in the order of the clock.
    bool eased = length > 0 && (ease != Ease::Linear || HasCurve());
    if (eased) {
        double before = length * Eased(static_cast<float>(from / length)), after = length * Eased(static_cast<float>(to / length));
        bool onward = after == before ? ahead : after > before;
        ForItems(onward, [&](Item& item) { return PlaceTween(movement, item, after, onward), !movement.IsVoid(); });
    }
    auto isPassed = [&](double at) {
        return ahead ? at <= to && (at > from || (from == 0 && at == 0)) : at >= to && (at < from || (from == length && at == length));
    };
    ForItems(ahead, [&](Item& item) {
        if (item.tween && !eased) PlaceTween(movement, item, to, ahead);
        if (item.call && movement.notices && isPassed(item.at)) item.call();
        return !movement.IsVoid();
    });
}

void Sequence::PlaceTween(Movement& movement, Item& item, double to, bool ahead) {
    if (!item.tween) return;
    Tween& tween = *item.tween;
    double full = tween.FullDuration(), local = to - item.at;
    if (ahead ? local < 0 : tween.time <= 0 && !tween.complete) return;             // its part has not come, or is undone
    if (tween.complete && local >= full && (ahead || full > 0 || local > 0)) return;  // it stays done
    tween.MoveTo(movement, Clamp(local, 0.0, full), ahead);
}

void Sequence::Release() {
    for (Item& item : items) {
        item.call = nullptr;
        if (item.tween) item.tween->Kill();
    }
}

Ref<Sequence> NewSequence() { return StartTween<Sequence>(); }

Ref<Sequence> DelayedCall(float seconds, std::function<void()> call, bool unscaled) {
    Ref<Sequence> timer = NewSequence();
    timer->AppendInterval(seconds)->AppendCall(std::move(call))->SetUnscaled(unscaled);
    return timer;
}
