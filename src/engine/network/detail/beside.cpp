#include "engine/network/detail/beside.h"

namespace detail {

namespace {

// Never ends, because some thread may still ask when everything else has ended.
struct Gate {
    std::mutex lock;
    bool closed = false;
};
Gate& TheGate() {
    static Gate& gate = *new Gate;
    return gate;
}
struct CloseAtEnd {
    CloseAtEnd() { TheGate(); }
    ~CloseAtEnd() {
        std::lock_guard guard(TheGate().lock);
        TheGate().closed = true;
    }
};

}  // namespace

void StartBeside(std::function<void()> work) {
    static const CloseAtEnd close;
    std::thread(std::move(work)).detach();
}

void HandOver(std::function<void()> function) {
    std::lock_guard guard(TheGate().lock);
    if (!TheGate().closed) RunOnMainThread(std::move(function));
}

}  // namespace detail
