// Work for the other processor cores. It gets plain data: nothing there touches objects, references or the clocks.
#pragma once

#include "engine/routines/task.h"

// Splits 0 up to count into ranges of at least `least` and runs them on all cores, this one included. Returns when all
// are done. An error of a range reaches the caller.
void ForRanges(size_t count, size_t least, const std::function<void(size_t begin, size_t end)>& range);

// Work that the main thread will need within the frame. It begins at the next Flush, and not before the job that it follows
// has ended. Scheduling, flushing and completing are the main thread's business. An empty handle counts as done.
class JobHandle {
public:
    using Range = std::function<void(size_t begin, size_t end)>;

    static JobHandle Schedule(std::function<void()> work, const JobHandle& after = {});
    // 0 up to count, in pieces of `batch` that several cores may work on at once.
    static JobHandle ScheduleRanges(size_t count, size_t batch, Range range, const JobHandle& after = {});
    static void Flush();

    // Returns when it is done, and does itself what no other core has begun. An error of the work reaches the caller.
    void Complete() const;
    explicit operator bool() const { return static_cast<bool>(job); }

    class Job;

private:
    std::shared_ptr<Job> job;
};

// Lets only so much background work run at once. The rest waits in its order, without keeping a core.
class WorkerGate {
public:
    explicit WorkerGate(int slots) : freeSlots(slots) {}
    void Run(std::function<void()> work);

private:
    void Begin(std::function<void()> work);

    std::mutex lock;
    int freeSlots;
    std::deque<std::function<void()>> waiting;
};

int ProcessorCount();

// Runs a function on another core; its result comes back on the main thread. While the clocks are driven by hand it is
// there in the same frame, so that the same run twice gives the same result. Nothing here may wait for the network.
template <class F>
auto InBackground(F function, WorkerGate* gate = nullptr) -> Task<std::invoke_result_t<F&>>;

void StartBackgroundWork(std::function<void()> work, WorkerGate* gate = nullptr);
void WaitForBackgroundWork();  // while the clocks are driven by hand; returns at once otherwise

template <class F>
auto InBackground(F function, WorkerGate* gate) -> Task<std::invoke_result_t<F&>> {
    using T = std::invoke_result_t<F&>;
    Completion<T> completion;
    StartBackgroundWork([completion, function = std::move(function)]() mutable {
        std::exception_ptr error;
        if constexpr (std::is_void_v<T>) {
            try {
                function();
            } catch (...) {
                error = std::current_exception();
            }
            RunOnMainThread([completion = std::move(completion), error]() mutable { error ? completion.Fail(error) : completion.Complete(); });
        } else {
            std::shared_ptr<T> value;
            try {
                value = std::make_shared<T>(function());
            } catch (...) {
                error = std::current_exception();
            }
            RunOnMainThread([completion = std::move(completion), error, value]() mutable { error ? completion.Fail(error) : completion.Complete(std::move(*value)); });
        }
    }, gate);
    return completion.GetTask();
}
