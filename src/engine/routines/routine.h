// Work that spreads over frames.
//
//     Routine RaceView::Countdown() {          // a routine of this RaceView: it ends when its object is deactivated
//         for (int i = 3; i > 0; --i) {
//             label->SetText(std::to_string(i));
//             co_await Seconds(1);
//         }
//     }
//     StartRoutine(Countdown());               // runs to the first wait at once
//
// Pass arguments by value, and never make a coroutine of a lambda with captures: both would outlive what they refer to.
#pragma once

#include "engine/core/object.h"

class Strand;

// One wait of a routine or task.
struct Wait {
    enum class Kind { None, NextFrame, Seconds, RealSeconds, PhysicsStep, LateUpdates, EndOfFrame, Until, Outside };
    Kind kind = Kind::None;
    double until = 0;                 // on the kind's clock
    int begunInFrame = 0;
    std::function<bool()> condition;  // of Until
};

// What every coroutine knows of the flow of control that it belongs to.
struct StrandPromise {
    StrandPromise() = default;
    template <class Self, class... Arguments>
    explicit StrandPromise(Self& self, Arguments&...) {
        if constexpr (std::is_base_of_v<Object, std::remove_cvref_t<Self>>) Host(self);
    }
    StrandPromise(const StrandPromise&) = delete;
    ~StrandPromise() {
        if (host) Lifetimes::Unpin(host);
    }
    void Host(const Object& object) { Lifetimes::Pin(host = Lifetimes::Of(&object)); }

    Strand* strand = nullptr;
    Identity* host = nullptr;  // the object whose member the coroutine is
    std::exception_ptr error;
};

template <class Promise>
concept OfStrand = std::is_base_of_v<StrandPromise, Promise>;

// Begins a wait of the strand; it goes on when the frame loop finds the wait over.
void BeginWait(Strand& strand, std::coroutine_handle<> at, Wait wait);

struct WaitAwaiter {
    Wait wait;
    bool await_ready() const { return wait.kind == Wait::Kind::Until && wait.condition(); }
    template <OfStrand Promise>
    void await_suspend(std::coroutine_handle<Promise> at) {
        BeginWait(*at.promise().strand, at, std::move(wait));
    }
    void await_resume() const {}
};

WaitAwaiter NextFrame();
WaitAwaiter Seconds(double seconds);        // of game time
WaitAwaiter RealSeconds(double seconds);    // of unscaled time
WaitAwaiter PhysicsStep();                  // after the solver of the next step
WaitAwaiter LateUpdates();                  // after the hooks LateUpdate
WaitAwaiter EndOfFrame();                   // after the picture
WaitAwaiter Until(std::function<bool()> condition);  // asked at once, then each frame

class Routine {
public:
    struct promise_type : StrandPromise {
        using StrandPromise::StrandPromise;
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Final {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> at) noexcept {
                return at.promise().caller ? at.promise().caller : std::noop_coroutine();
            }
            void await_resume() noexcept {}
        };
        Final final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
        std::coroutine_handle<> caller;
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }
    explicit operator bool() const { return static_cast<bool>(handle); }

    // Another routine or a task waits for this one: it starts now, and its caller goes on in the frame in which it ends.
    struct Nested {
        std::coroutine_handle<promise_type> inner;
        bool await_ready() const { return !inner || inner.done(); }
        template <OfStrand Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> outer) {
            inner.promise().strand = outer.promise().strand;
            inner.promise().caller = outer;
            return inner;
        }
        void await_resume() const {
            if (inner && inner.promise().error) std::rethrow_exception(inner.promise().error);
        }
    };
    Nested operator co_await() && { return {handle}; }
    Nested operator co_await() & { return {handle}; }

private:
    friend class Strand;
    explicit Routine(std::coroutine_handle<promise_type> handle) : handle(handle) {}
    std::coroutine_handle<promise_type> handle;
};

// A started routine. Letting go of it does not stop it.
class RunningRoutine {
public:
    RunningRoutine() = default;
    explicit RunningRoutine(std::shared_ptr<Strand> strand) : strand(std::move(strand)) {}
    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    void Stop();  // at once; at its next wait when it is running just now
    bool operator==(const RunningRoutine&) const = default;

    // So that others can wait for its end.
    WaitAwaiter operator co_await() const;

private:
    std::shared_ptr<Strand> strand;
};

// Runs the routine to its first wait and leaves the rest to the frame loop. It ends with the deactivation of its host's
// object: the component whose member it is, else the one that starts it, else nothing ends it.
RunningRoutine StartRoutine(Routine routine, Object* starter = nullptr);

// A routine that somebody advances by hand; its waits only mark where it pauses.
class SteppedRoutine {
public:
    explicit SteppedRoutine(Routine routine);
    SteppedRoutine(SteppedRoutine&&) noexcept = default;
    ~SteppedRoutine();
    bool Step();        // to the next wait; false when it has ended. Its errors reach the caller
    void RunThrough();  // to the end, past all waits
    const Wait& At() const;

private:
    std::shared_ptr<Strand> strand;
};

// The frame loop's side.
class Routines {
public:
    static void AfterUpdates();
    static void AfterPhysicsStep();
    static void AfterLateUpdates();
    static void AtEndOfFrame();
    static void StopAllOf(const Object& host);
    static int Count();
    static void StopEverything();  // when the program ends
};
