// Awaited work with a result.
//
//     Task<Reply> Client::Fetch(std::string path) {
//         Reply reply = co_await http.Get(path);    // goes on later, on the main thread
//         co_return reply;
//     }
//
// A task begins at once. Any number of coroutines can wait for its result, and code that cannot wait can ask for it with
// Then. Nobody who waits is called from inside the call that finishes the task. A failure reaches everybody who waits; one
// that nobody waits for is logged.
#pragma once

#include "engine/routines/routine.h"

// Runs functions on the main thread, in their order, in the next frame's part for finished work. Callable from any thread.
void RunOnMainThread(std::function<void()> function);

namespace detail {

class TaskStateBase {
public:
    ~TaskStateBase();
    void Publish();  // the result is there: everybody who waits goes on soon
    void Wait(std::function<void()> waiter);
    void WaitWith(Strand& strand, std::coroutine_handle<> at);
    void Rethrow();

    bool done = false;
    std::exception_ptr error;

private:
    bool observed = false;
    std::vector<std::function<void()>> waiters;
};

template <class T>
struct TaskState : TaskStateBase {
    std::optional<T> value;
};
template <>
struct TaskState<void> : TaskStateBase {};

struct TaskPromise : StrandPromise {
    using StrandPromise::StrandPromise;
    void Begin(std::coroutine_handle<> self);
    static void End(std::coroutine_handle<> self, Strand* strand, std::shared_ptr<TaskStateBase> state);
    std::suspend_never initial_suspend() noexcept { return {}; }
};

}  // namespace detail

template <class T = void>
class Task {
    using State = detail::TaskState<T>;

    struct PromiseBase : detail::TaskPromise {
        using TaskPromise::TaskPromise;
        std::shared_ptr<State> state = std::make_shared<State>();
        void unhandled_exception() { state->error = std::current_exception(); }
    };
    struct ValuePromise : PromiseBase {
        using PromiseBase::PromiseBase;
        template <class U>
        void return_value(U&& value) { this->state->value.emplace(std::forward<U>(value)); }
    };
    struct VoidPromise : PromiseBase {
        using PromiseBase::PromiseBase;
        void return_void() {}
    };

public:
    struct promise_type : std::conditional_t<std::is_void_v<T>, VoidPromise, ValuePromise> {
        using std::conditional_t<std::is_void_v<T>, VoidPromise, ValuePromise>::conditional_t;
        promise_type() = default;
        template <class Self, class... Arguments>
        explicit promise_type(Self& self, Arguments&...) {
            if constexpr (std::is_base_of_v<Object, std::remove_cvref_t<Self>>) this->Host(self);
        }
        Task get_return_object() {
            this->Begin(std::coroutine_handle<promise_type>::from_promise(*this));
            return Task(this->state);
        }
        struct Final {
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<promise_type> at) noexcept {
                detail::TaskPromise::End(at, at.promise().strand, at.promise().state);
            }
            void await_resume() noexcept {}
        };
        Final final_suspend() noexcept { return {}; }
    };

    Task() = default;
    explicit operator bool() const { return static_cast<bool>(state); }
    bool IsDone() const { return state && state->done; }
    bool HasFailed() const { return state && state->done && state->error; }

    // The result of a task that is done; throws what the task threw.
    decltype(auto) Result() const {
        if (!IsDone()) throw std::logic_error("the result of an unfinished task was asked for");
        state->Rethrow();
        if constexpr (!std::is_void_v<T>) return static_cast<const T&>(*state->value);
    }
    // Calls the function, on the main thread and never at once, when the task is done or has failed.
    void Then(std::function<void(const Task&)> function) const {
        state->Wait([task = *this, function = std::move(function)] { function(task); });
    }

    struct Awaiter {
        Task task;
        bool await_ready() const { return task.state->done; }
        template <OfStrand Promise>
        void await_suspend(std::coroutine_handle<Promise> at) { task.state->WaitWith(*at.promise().strand, at); }
        T await_resume() const { return task.Result(); }
    };
    Awaiter operator co_await() const { return {*this}; }

private:
    template <class>
    friend class Completion;
    explicit Task(std::shared_ptr<State> state) : state(std::move(state)) {}
    std::shared_ptr<State> state;
};

// A task that code finishes by hand, once.
template <class T = void>
class Completion {
public:
    Task<T> GetTask() const { return Task<T>(state); }
    bool IsDone() const { return state->done; }
    // False when it was finished before; nothing changes then.
    template <class... Value>
    bool Complete(Value&&... value) {
        if (state->done) return false;
        if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
        state->Publish();
        return true;
    }
    bool Fail(std::exception_ptr error) {
        if (state->done) return false;
        state->error = std::move(error);
        state->Publish();
        return true;
    }
    template <class E>
        requires std::is_base_of_v<std::exception, E>
    bool Fail(E error) {
        return Fail(std::make_exception_ptr(std::move(error)));
    }

private:
    std::shared_ptr<detail::TaskState<T>> state = std::make_shared<detail::TaskState<T>>();
};

// Lets the frame loop finish what came in since the last frame.
void RunFinishedWork();
void DropFinishedWork();  // when the program ends
