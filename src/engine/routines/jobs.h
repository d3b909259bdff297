// Work for the other processor cores. It gets plain data: nothing there touches objects, references or the clocks.
#pragma once

#include "engine/routines/task.h"

// Splits 0 up to count into ranges of at least `least` and runs them on all cores, this one included. Returns when all
// are done. An error of a range reaches the caller.
void ForRanges(size_t count, size_t least, const std::function<void(size_t begin, size_t end)>& range);

// Runs a function on another core; its result comes back on the main thread. While the clocks are driven by hand it is
// there in the same frame, so that the same run twice gives the same result. Nothing here may wait for the network.
template <class F>
auto InBackground(F function) -> Task<std::invoke_result_t<F&>>;

void StartBackgroundWork(std::function<void()> work);
void WaitForBackgroundWork();  // while the clocks are driven by hand; returns at once otherwise

template <class F>
auto InBackground(F function) -> Task<std::invoke_result_t<F&>> {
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
    });
    return completion.GetTask();
}
