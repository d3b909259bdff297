/*
 * Hands work to one pool of threads that is built at its first use and lives until the program
 * ends. Background functions get a number and go to the pool directly or through a gate that holds
 * some back. A split range is worked on by the pool and the calling thread together, and so is a
 * job once somebody completes it. Jobs first collect in a list without a lock, and the background
 * counter has none either, so both belong to one thread.
 */
#include "engine/routines/jobs.h"

#include <condition_variable>

#include "engine/time/clock.h"

namespace {

class Workers {
public:
    Workers() {
        // With 8 processors this makes 7 threads, with one processor still 1.
        for (int i = 0; i < std::max(ProcessorCount() - 1, 1); ++i) threads.emplace_back([this] { Run(); });
    }
    ~Workers() {
        {
            std::lock_guard guard(lock);
            ending = true;
        }
        wake.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    void Start(std::function<void()> work) {
        {
            std::lock_guard guard(lock);
            waiting.push_back(std::move(work));
            ++unfinished;
        }
        wake.notify_one();
    }
    void WaitForAll() {
        std::unique_lock guard(lock);
        idle.wait(guard, [this] { return unfinished == 0; });
    }
    size_t Count() const { return threads.size(); }

private:
    void Run() {
        std::unique_lock guard(lock);
        while (true) {
            wake.wait(guard, [this] { return ending || !waiting.empty(); });
            // Ending alone sends no thread home: the queue must be empty too, so work that was
            // queued before the destructor still runs.
            if (waiting.empty()) return;
            std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            guard.unlock();
            work();
            // What the function captured dies here, without the lock, because a destructor there
            // may call Start, and before the work counts as finished.
            work = nullptr;
            guard.lock();
            if (--unfinished == 0) idle.notify_all();
        }
    }

    std::mutex lock;
    std::condition_variable wake, idle;
    std::deque<std::function<void()>> waiting;
    size_t unfinished = 0;
    bool ending = false;
    // Comes last, so that the lock, the conditions and the queue exist before the constructor
    // starts a thread that uses them.
    std::vector<std::thread> threads;
};

Workers& AllWorkers() {
    static Workers workers;
    return workers;
}

uint64_t lastJob = 0;

}  // namespace

extern thread_local uint64_t currentJob;

int ProcessorCount() {
    static const int count = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    return count;
}

// The number is taken at the call, not when a gate lets the work through, so RunFinishedWork can
// sort results by the order of these calls.
void StartBackgroundWork(std::function<void()> work, WorkerGate* gate) {
    auto numbered = [work = std::move(work), job = ++lastJob] {
        currentJob = job;
        work();
        // The thread goes on to other work, whose calls of RunOnMainThread must not carry this
        // number.
        currentJob = 0;
    };
    if (gate) gate->Run(std::move(numbered));
    else AllWorkers().Start(std::move(numbered));
}

void WaitForBackgroundWork() {
    // Without any background work so far, the first test spares building the pool. The wait covers
    // everything in the pool, pieces of jobs included.
    if (lastJob > 0 && Clocks::DrivenByHand()) AllWorkers().WaitForAll();
}

void ForRanges(size_t count, size_t least, const std::function<void(size_t, size_t)>& range) {
    if (count == 0) return;
    // Rounding down keeps each part at `least` or more: 1000 with a least of 300 gives 3 parts,
    // 0-333, 333-666 and 666-1000, if there are 2 workers or more.
    size_t parts = std::min(AllWorkers().Count() + 1, std::max<size_t>(1, count / std::max<size_t>(1, least)));
    if (parts == 1) return range(0, count);

    // Shared with the workers: one that comes late finds nothing left to do, when this call may be long over.
    struct Shared {
        std::atomic<size_t> next = 0, done = 0;
        std::mutex lock;
        std::condition_variable finished;
        std::exception_ptr error;
    };
    auto shared = std::make_shared<Shared>();
    // `range` is only a reference to the caller's function. It is touched just for a part that was
    // taken, and the caller cannot return before that part is counted.
    auto help = [shared, parts, count, &range] {
        for (size_t i; (i = shared->next++) < parts;) {
            try {
                range(count * i / parts, count * (i + 1) / parts);
            } catch (...) {
                std::lock_guard guard(shared->lock);
                if (!shared->error) shared->error = std::current_exception();
            }
            // Counting under the lock keeps the caller from missing the notification between its
            // check and its sleep. A failed part counts too, and the others still run.
            std::lock_guard guard(shared->lock);
            if (++shared->done == parts) shared->finished.notify_all();
        }
    };
    for (size_t i = 1; i < parts; ++i) AllWorkers().Start(help);
    // The caller takes parts as well, so the call gets done even when every worker is busy
    // elsewhere.
    help();
    std::unique_lock guard(shared->lock);
    shared->finished.wait(guard, [&] { return shared->done == parts; });
    if (shared->error) std::rethrow_exception(shared->error);
}

// --- the gate ---

void WorkerGate::Run(std::function<void()> work) {
    std::lock_guard guard(lock);
    if (freeSlots == 0) return waiting.push_back(std::move(work));
    --freeSlots;
    Begin(std::move(work));
}

// A slot goes from hand to hand before its work counts as finished, so the workers are never idle while some of it waits.
void WorkerGate::Begin(std::function<void()> work) {
    // The work refers to the gate, which must therefore outlive all that was given to it.
    AllWorkers().Start([this, work = std::move(work)] {
        work();
        std::lock_guard guard(lock);
        // With one slot and two works, the count stays 0 while the first passes its slot on, and
        // becomes 1 only after the second.
        if (waiting.empty()) return void(++freeSlots);
        Begin(std::move(waiting.front()));
        waiting.pop_front();
    });
}

// --- jobs ---

class JobHandle::Job : public std::enable_shared_from_this<Job> {
public:
    // Rounds up: 10 in batches of 4 gives 0-4, 4-8 and 8-10. A count of 0 still makes one piece,
    // called with 0 and 0, so that the job can end and its followers begin.
    Job(size_t count, size_t batch, Range range, std::shared_ptr<Job> after)
        : count(count), batch(batch), pieces(std::max<size_t>(1, (count + batch - 1) / batch)), range(std::move(range)),
          after(std::move(after)) {}

    static inline std::vector<std::shared_ptr<Job>> unflushed;

    void BeginWhenDue() {
        if (after) {
            // EndPiece counts and empties the followers under this same lock, so a follower either
            // sees the end or is on the list in time.
            std::lock_guard guard(after->lock);
            if (!after->IsDone()) return after->followers.push_back(shared_from_this());
        }
        Begin();
    }

    std::exception_ptr Finish() {
        // The predecessor comes first, since Help would otherwise run pieces before it has ended.
        // Its failure does not keep this job from running, but is the one reported.
        const std::exception_ptr earlier = after ? after->Finish() : nullptr;
        Help();
        std::unique_lock guard(lock);
        ended.wait(guard, [this] { return IsDone(); });
        return earlier ? earlier : error;
    }

private:
    bool IsDone() const { return done == pieces; }

    void Begin() {
        constexpr size_t kPiecesPerHelper = 8;  // waking a core costs more than a few pieces do
        // 20 pieces ask for 3 helpers, fewer if the pool is smaller.
        const size_t helpers = std::min(AllWorkers().Count(), 1 + pieces / kPiecesPerHelper);
        for (size_t i = 0; i < helpers; ++i) AllWorkers().Start([self = shared_from_this()] { self->Help(); });
    }

    void Help() {
        for (size_t piece; (piece = next++) < pieces;) {
            std::exception_ptr failure;
            try {
                range(piece * batch, std::min(count, (piece + 1) * batch));
            } catch (...) {
                failure = std::current_exception();
            }
            EndPiece(std::move(failure));
        }
    }

    void EndPiece(std::exception_ptr failure) {
        std::lock_guard guard(lock);
        if (!error) error = std::move(failure);
        if (++done < pieces) return;
        ended.notify_all();
        // A follower holds this job and this list holds the follower; emptying the list breaks the
        // circle. Begin only queues, so calling it under the lock does not run any work here.
        for (const std::shared_ptr<Job>& follower : std::exchange(followers, {})) follower->Begin();
    }

    const size_t count, batch, pieces;
    const Range range;
    const std::shared_ptr<Job> after;
    std::atomic<size_t> next = 0;  // the piece that nobody has taken yet

    std::mutex lock;  // of what follows
    std::condition_variable ended;
    size_t done = 0;
    std::exception_ptr error;
    std::vector<std::shared_ptr<Job>> followers;
};

JobHandle JobHandle::Schedule(std::function<void()> work, const JobHandle& after) {
    return ScheduleRanges(1, 1, [work = std::move(work)](size_t, size_t) { work(); }, after);
}

JobHandle JobHandle::ScheduleRanges(size_t count, size_t batch, Range range, const JobHandle& after) {
    JobHandle handle;
    handle.job = std::make_shared<Job>(count, std::max<size_t>(batch, 1), std::move(range), after.job);
    Job::unflushed.push_back(handle.job);
    return handle;
}

void JobHandle::Flush() {
    for (const std::shared_ptr<Job>& job : Job::unflushed) job->BeginWhenDue();
    Job::unflushed.clear();
}

void JobHandle::Complete() const {
    // Without this, a job not yet flushed would get no helpers, and this thread would do all its
    // pieces alone.
    Flush();
    if (!job) return;
    if (const std::exception_ptr error = job->Finish()) std::rethrow_exception(error);
}
