#include "engine/routines/cancellation.h"

#include "engine/time/clock.h"

struct Cancellation::State {
    Cancellation linkedTo;
    double deadline = 0;  // s of real time
};

bool Cancellation::HasFired() const { return state && (Time::Real() >= state->deadline || state->linkedTo.HasFired()); }

void Cancellation::ThrowIfFired() const {
    if (HasFired()) throw Cancelled();
}

CancellationSource::CancellationSource(Cancellation linkedTo, std::optional<TimeSpan> timeLimit) {
    const double deadline = timeLimit ? Time::Real() + timeLimit->TotalSeconds() : std::numeric_limits<double>::infinity();
    token.state = std::make_shared<Cancellation::State>(Cancellation::State{std::move(linkedTo), deadline});
}

void CancellationSource::Cancel() { token.state->deadline = -std::numeric_limits<double>::infinity(); }

Task<> Delay(TimeSpan time, Cancellation cancel) {
    co_await Until([over = CancellationSource(cancel, time).Token()] { return over.HasFired(); });
    cancel.ThrowIfFired();
}
