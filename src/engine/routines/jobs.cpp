#include "engine/routines/jobs.h"

#include <condition_variable>

#include "engine/time/clock.h"

namespace {

class Workers {
public:
    Workers() {
        size_t count = std::max(1u, std::thread::hardware_concurrency()) - 1;
        for (size_t i = 0; i < std::max<size_t>(count, 1); ++i) threads.emplace_back([this] { Run(); });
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
            if (waiting.empty()) return;
            std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            guard.unlock();
            work();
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
    std::vector<std::thread> threads;
};

Workers& AllWorkers() {
    static Workers workers;
    return workers;
}

uint64_t lastJob = 0;

}  // namespace

extern thread_local uint64_t currentJob;

void StartBackgroundWork(std::function<void()> work) {
    AllWorkers().Start([work = std::move(work), job = ++lastJob] {
        currentJob = job;
        work();
        currentJob = 0;
    });
}

void WaitForBackgroundWork() {
    if (lastJob > 0 && Clocks::DrivenByHand()) AllWorkers().WaitForAll();
}

void ForRanges(size_t count, size_t least, const std::function<void(size_t, size_t)>& range) {
    if (count == 0) return;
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
    auto help = [shared, parts, count, &range] {
        for (size_t i; (i = shared->next++) < parts;) {
            try {
                range(count * i / parts, count * (i + 1) / parts);
            } catch (...) {
                std::lock_guard guard(shared->lock);
                if (!shared->error) shared->error = std::current_exception();
            }
            std::lock_guard guard(shared->lock);
            if (++shared->done == parts) shared->finished.notify_all();
        }
    };
    for (size_t i = 1; i < parts; ++i) AllWorkers().Start(help);
    help();
    std::unique_lock guard(shared->lock);
    shared->finished.wait(guard, [&] { return shared->done == parts; });
    if (shared->error) std::rethrow_exception(shared->error);
}
