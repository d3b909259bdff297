// Work that waits for the outside world. Each piece has a thread of its own, which nothing waits for: not even the end of the
// program.
#pragma once

#include "engine/routines/task.h"

namespace detail {

void StartBeside(std::function<void()> work);
// From such a thread to the main one; nothing happens any more when the program is ending.
void HandOver(std::function<void()> function);

template <class F>
auto Beside(F function) -> Task<std::invoke_result_t<F&>> {
    using T = std::invoke_result_t<F&>;
    auto completion = std::make_shared<Completion<T>>();
    StartBeside([completion, function = std::move(function)]() mutable {
        std::shared_ptr<T> value;
        std::exception_ptr error;
        try {
            value = std::make_shared<T>(function());
        } catch (...) {
            error = std::current_exception();
        }
        HandOver([completion = std::move(completion), value = std::move(value), error = std::move(error)] {
            error ? completion->Fail(error) : completion->Complete(std::move(*value));
        });
    });
    return completion->GetTask();
}

}  // namespace detail
