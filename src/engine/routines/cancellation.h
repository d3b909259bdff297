// Telling awaited work that nobody wants its result any more. The work looks for itself, at its waits.
#pragma once

#include "engine/routines/task.h"
#include "engine/text/date_time.h"

// How work ends that was cancelled.
class Cancelled : public std::runtime_error {
public:
    Cancelled() : std::runtime_error("cancelled") {}
};

// The side of the work. An empty one never fires.
class Cancellation {
public:
    bool HasFired() const;
    void ThrowIfFired() const;

private:
    friend class CancellationSource;
    struct State;
    std::shared_ptr<State> state;
};

// The side of who waits. It fires by hand, with the one that it is linked to, or when its time is up.
class CancellationSource {
public:
    explicit CancellationSource(Cancellation linkedTo = {}, std::optional<TimeSpan> timeLimit = {});
    void Cancel();
    const Cancellation& Token() const { return token; }

private:
    Cancellation token;
};

// Of real time. Throws Cancelled.
Task<> Delay(TimeSpan time, Cancellation cancel = {});

// Is over when the task is done or the cancellation has fired, whichever comes first. The task goes on in any case.
template <class T>
WaitAwaiter DoneOrCancelled(Task<T> task, Cancellation cancel) {
    return Until([task, cancel] { return task.IsDone() || cancel.HasFired(); });
}

// Lets a task run on by itself: its failure is dropped, not logged.
template <class T>
Task<> Observe(Task<T> task) {
    try {
        co_await task;
    } catch (const std::exception&) {
    }
}
