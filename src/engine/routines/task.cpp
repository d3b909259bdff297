#include "engine/routines/task.h"

#include "engine/core/log.h"
#include "engine/routines/jobs.h"
#include "engine/routines/strand.h"

namespace {

struct HandedOver {
    uint64_t job;  // the background job that hands it over; 0 for none
    std::function<void()> function;
};
std::mutex lock;
std::vector<HandedOver> handedOver;

}  // namespace

thread_local uint64_t currentJob = 0;

void RunOnMainThread(std::function<void()> function) {
    std::lock_guard guard(lock);
    handedOver.push_back({currentJob, std::move(function)});
}

void RunFinishedWork() {
    WaitForBackgroundWork();
    std::vector<HandedOver> functions;
    {
        std::lock_guard guard(lock);
        functions.swap(handedOver);
    }
    // Jobs end in any order; their results come in the order in which the jobs were started.
    std::stable_sort(functions.begin(), functions.end(), [](const auto& a, const auto& b) { return a.job < b.job; });
    for (auto& [job, function] : functions) {
        try {
            function();
        } catch (const std::exception& error) {
            LogError(std::string("Handed-over work failed: ") + error.what());
        }
        function = nullptr;  // what it holds ends now, not after the others
    }
}

void DropFinishedWork() {
    std::vector<HandedOver> functions;
    std::lock_guard guard(lock);
    functions.swap(handedOver);
}

namespace detail {

TaskStateBase::~TaskStateBase() {
    if (!error || observed) return;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& failure) {
        LogError(std::string("A task failed: ") + failure.what());
    } catch (...) {
        RunOnMainThread([error = error] { std::rethrow_exception(error); });  // it ends the program from there
    }
}

void TaskStateBase::Publish() {
    done = true;
    for (auto& waiter : std::exchange(waiters, {})) RunOnMainThread(std::move(waiter));
}

void TaskStateBase::Wait(std::function<void()> waiter) {
    if (done) RunOnMainThread(std::move(waiter));
    else waiters.push_back(std::move(waiter));
}

void TaskStateBase::WaitWith(Strand& strand, std::coroutine_handle<> at) {
    ::Wait outside;
    outside.kind = ::Wait::Kind::Outside;
    BeginWait(strand, at, std::move(outside));
    observed = true;  // it throws there; if that has ended until then, nobody is left who would want to know
    Wait([strand = strand.shared_from_this()] {
        if (!strand->HasEnded()) strand->Resume();
    });
}

void TaskStateBase::Rethrow() {
    observed = true;
    if (error) std::rethrow_exception(error);
}

void TaskPromise::Begin(std::coroutine_handle<> self) {
    auto made = std::make_shared<Strand>(self);
    strand = made.get();
    Strand::Enlist(std::move(made));
}

void TaskPromise::End(std::coroutine_handle<> self, Strand* strand, std::shared_ptr<TaskStateBase> state) {
    auto keep = strand->shared_from_this();
    self.destroy();
    keep->TaskHasEnded();
    state->Publish();
}

}  // namespace detail
