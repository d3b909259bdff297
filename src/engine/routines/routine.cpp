/*
 * Keeps the strands that the frame loop advances, in a list without a lock that belongs to one
 * thread. StartRoutine enlists a strand and resumes it to its first wait. Each wait is stored in
 * the strand by BeginWait, and the Routines functions, called at their points of the frame, resume
 * the strands whose wait is due. A strand ends through Finish, whether its coroutine ran out or
 * was stopped, and leaves the list in a later sweep. Stepped routines use the same strands but are
 * never enlisted.
 */
#include "engine/routines/routine.h"

#include "engine/core/log.h"
#include "engine/objects/component.h"
#include "engine/routines/strand.h"
#include "engine/time/clock.h"

namespace {

// In the order in which they started.
std::vector<std::shared_ptr<Strand>>& Strands() {
    // Never destroyed, so no strand is torn down among the other statics when the program exits.
    static auto& strands = *new std::vector<std::shared_ptr<Strand>>;
    return strands;
}

WaitAwaiter For(Wait::Kind kind, double until = 0) {
    Wait wait;
    wait.kind = kind;
    wait.until = until;
    return {std::move(wait)};
}

// Resumes the strands for which isDue holds, each once, in their order; those that start meanwhile wait for the next time.
template <class IsDue>
void ResumeDue(IsDue isDue) {
    auto& strands = Strands();
    // A resumed strand may start others and make the vector grow, hence the fixed count, the index
    // and the copied pointer below.
    size_t count = strands.size();
    bool ended = false;
    for (size_t i = 0; i < count; ++i) {
        std::shared_ptr<Strand> strand = strands[i];
        try {
            if (!strand->HasEnded() && isDue(strand->wait)) strand->Resume();
        } catch (const std::exception& error) {  // a condition failed
            LogError("A wait of " + strand->name + " failed: " + error.what());
            strand->Stop();
        }
        // Also notices strands that were stopped between passes. Erasing waits until after the
        // loop, so that the indexes hold.
        ended |= strand->HasEnded();
    }
    if (ended) std::erase_if(strands, [](const auto& strand) { return strand->HasEnded(); });
}

}  // namespace

WaitAwaiter NextFrame() { return For(Wait::Kind::NextFrame); }
// The end is fixed when this is called, not when it is awaited: 2 seconds asked for at 10 are over
// at 12.
WaitAwaiter Seconds(double seconds) { return For(Wait::Kind::Seconds, Time::Now() + seconds); }
WaitAwaiter RealSeconds(double seconds) { return For(Wait::Kind::RealSeconds, Time::UnscaledNow() + seconds); }
WaitAwaiter PhysicsStep() { return For(Wait::Kind::PhysicsStep); }
WaitAwaiter LateUpdates() { return For(Wait::Kind::LateUpdates); }
WaitAwaiter EndOfFrame() { return For(Wait::Kind::EndOfFrame); }
WaitAwaiter Until(std::function<bool()> condition) {
    WaitAwaiter awaiter = For(Wait::Kind::Until);
    awaiter.wait.condition = std::move(condition);
    return awaiter;
}

void BeginWait(Strand& strand, std::coroutine_handle<> at, Wait wait) {
    strand.at = at;
    strand.wait = std::move(wait);
    strand.wait.begunInFrame = Time::Frame();
}

// --- strands ---

Strand::Strand(Routine started) : at(started.handle), routine(std::move(started)) { routine.handle.promise().strand = this; }
// `at` stays empty here: a task begins by itself, and its first wait fills it in.
Strand::Strand(std::coroutine_handle<> task) : name("a task"), task(task) {}
Strand::~Strand() = default;

void Strand::Enlist(std::shared_ptr<Strand> strand) { Strands().push_back(std::move(strand)); }

void Strand::Resume() {
    // The coroutine may drop the last other reference to this strand while it runs.
    auto keep = shared_from_this();
    wait = Wait();
    running = true;
    // Emptied before the coroutine goes on. A new wait fills it again through BeginWait, so if it
    // is still empty afterwards, the coroutine has ended.
    std::exchange(at, nullptr).resume();
    running = false;
    if (stopped || !at) Finish();
}

void Strand::Finish() {
    // Clean-ups below may call Stop on this same strand, and a task that ended has been here
    // before Resume comes to it; the second call does nothing.
    if (std::exchange(ended, true)) return;
    at = nullptr;
    // An error of a routine stepped by hand is not logged, and its frame is kept, because Step
    // reads the error from there.
    if (routine && routine.handle.done() && routine.handle.promise().error && !byHand) {
        try {
            RethrowError();
        } catch (const std::exception& error) {
            LogError("A routine of " + name + " failed: " + error.what());
        }
    }
    if (!byHand) Routine over = std::move(routine);  // the clean-ups of an abandoned routine run here
    // Only a task that was stopped at a wait is destroyed here. One that ran to its end has
    // destroyed its frame already, and TaskHasEnded cleared the handle.
    if (task) std::exchange(task, nullptr).destroy();
}

void Strand::RethrowError() {
    if (routine && routine.handle.promise().error) std::rethrow_exception(routine.handle.promise().error);
}

void Strand::Stop() {
    stopped = true;
    // A frame cannot be destroyed while its own code runs, so Resume finishes the strand once
    // control is back.
    if (!running) Finish();
}

RunningRoutine StartRoutine(Routine routine, Object* starter) {
    if (!routine) return {};
    auto strand = std::make_shared<Strand>(std::move(routine));
    Object* host = starter;
    // The routine of a plain thing ends with the component that starts it.
    if (Identity* own = strand->HostOfRoutine(); own && (!starter || dynamic_cast<Component*>(own->object))) host = own->object;
    strand->name = host ? host->DisplayName() : "the game";
    if (auto component = dynamic_cast<Component*>(host)) {
        // The strand was not enlisted yet, so returning drops it together with the routine, whose
        // body has not run.
        if (!component->IsObjectActive()) {
            LogError("A routine of " + strand->name + " could not start: its object is inactive");
            return {};
        }
        strand->host = component->Id();
    }
    // Before the first stretch runs, so that a routine started from within it comes later in the
    // list.
    Strand::Enlist(strand);
    strand->Resume();
    return RunningRoutine(strand);
}

bool RunningRoutine::IsRunning() const { return strand && !strand->HasEnded(); }
void RunningRoutine::Stop() {
    if (strand) strand->Stop();
}
WaitAwaiter RunningRoutine::operator co_await() const {
    // The copied pointer keeps the strand for the waiter even if the RunningRoutine is gone. A
    // failure does not reach the waiter, as it was logged.
    return Until([strand = strand] { return !strand || strand->HasEnded(); });
}

SteppedRoutine::SteppedRoutine(Routine routine) : strand(std::make_shared<Strand>(std::move(routine))) { strand->byHand = true; }
SteppedRoutine::~SteppedRoutine() {
    if (strand) strand->Stop();
}
// Does not ask whether the wait is over. A routine that pauses twice gives true, true, false; one
// that failed throws its error again at each further call.
bool SteppedRoutine::Step() {
    if (!strand->HasEnded()) strand->Resume();
    if (strand->HasEnded()) strand->RethrowError();
    return !strand->HasEnded();
}
void SteppedRoutine::RunThrough() {
    while (Step()) {}
}
const Wait& SteppedRoutine::At() const { return strand->wait; }

// --- the frame loop's side ---

void Routines::AfterUpdates() {
    int frame = Time::Frame();
    ResumeDue([frame](Wait& wait) {
        // A wait begun in frame 7 is looked at in frame 8 at the earliest, even one of 0 seconds.
        if (wait.begunInFrame == frame) return false;
        switch (wait.kind) {
            case Wait::Kind::NextFrame: return true;
            case Wait::Kind::Seconds: return Time::Now() >= wait.until;
            case Wait::Kind::RealSeconds: return Time::UnscaledNow() >= wait.until;
            case Wait::Kind::Until: return wait.condition();
            // The other hooks resume their own kinds, and a wait for a task is ended by the task.
            default: return false;
        }
    });
}
void Routines::AfterPhysicsStep() {
    // No frame check here: with three steps in one frame, a loop over PhysicsStep goes round three
    // times.
    ResumeDue([](Wait& wait) { return wait.kind == Wait::Kind::PhysicsStep; });
}
void Routines::AfterLateUpdates() {
    ResumeDue([](Wait& wait) { return wait.kind == Wait::Kind::LateUpdates; });
}
void Routines::AtEndOfFrame() {
    ResumeDue([](Wait& wait) { return wait.kind == Wait::Kind::EndOfFrame; });
}

void Routines::StopAllOf(const Object& host) {
    uint64_t id = host.Id();
    if (std::none_of(Strands().begin(), Strands().end(), [id](const auto& strand) { return strand->host == id; })) return;
    auto strands = Strands();  // clean-ups may start others
    for (const auto& strand : strands)
        if (strand->host == id) strand->Stop();
}

int Routines::Count() {
    // Ended strands stay in the list until the next sweep, so its size would be too high.
    return static_cast<int>(std::count_if(Strands().begin(), Strands().end(), [](const auto& strand) { return !strand->HasEnded(); }));
}

void Routines::StopEverything() {
    // Taken out first, so that a clean-up that starts a routine does not change the list being
    // walked.
    auto strands = std::move(Strands());
    Strands().clear();
    for (const auto& strand : strands) strand->Stop();
}
