#include "engine/render/frame_timings.h"

#include "engine/app/loop.h"
#include "engine/render/gl.h"
#include "engine/render/screen.h"

namespace {

constexpr size_t kMost = 8;  // records that are kept, and that may wait for the graphics card

struct Frame {
    FrameTiming timing;
    unsigned query = 0;
};
std::deque<Frame> waiting;
std::deque<FrameTiming> known;  // the newest first
std::optional<Frame> now;
bool wanted = false, measuring = false;
uint64_t presentFrom = 0;

uint64_t Now() {
    return static_cast<uint64_t>(
        std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch()).count());
}
double Since(uint64_t from, uint64_t to = Now()) { return static_cast<double>(to - from) * 1e-6; }

// The oldest frame, once the graphics card has told its time.
bool TakeOldest() {
    Frame& frame = waiting.front();
    if (frame.query) {
        int ready = 0;
        gl.GetQueryObjectiv(frame.query, GL_QUERY_RESULT_AVAILABLE, &ready);
        if (!ready && waiting.size() < kMost) return false;
        GLuint64 nanoseconds = 0;
        if (ready) gl.GetQueryObjectui64v(frame.query, GL_QUERY_RESULT, &nanoseconds);
        gl.DeleteQueries(1, &frame.query);
        frame.timing.gpu = static_cast<double>(nanoseconds) * 1e-6;
    }
    known.push_front(frame.timing);
    if (known.size() > kMost) known.pop_back();
    waiting.pop_front();
    return true;
}

void Begin() {
    const uint64_t begin = Now();  // to ask the graphics card takes a while, which belongs to the new frame
    if (now) {
        now->timing.frame = Since(now->timing.start, begin);
        waiting.push_back(*std::exchange(now, std::nullopt));
    }
    while (!waiting.empty() && TakeOldest()) {
    }
    if (std::exchange(wanted, false)) now = Frame{{.start = begin}};
}

void BeginPicture() {
    if (!now || now->query || !Screen::IsDrawn() || !HasGl()) return;
    gl.GenQueries(1, &now->query);
    gl.BeginQuery(GL_TIME_ELAPSED, now->query);
    measuring = true;
}
void EndPicture() {
    if (std::exchange(measuring, false)) gl.EndQuery(GL_TIME_ELAPSED);
    presentFrom = Now();
}

const Loop::Part begin(Phase::Input, Begin, -2000);
const Loop::Part beginPicture(Phase::Picture, BeginPicture, -2000);
const Loop::Part endPicture(Phase::Picture, EndPicture, 999);
const Loop::Part presented(
    Phase::Picture,
    [] {
        if (now) now->timing.presentWait += Since(presentFrom);
    },
    1001);
const Loop::Part end(
    Phase::Flush,
    [] {
        if (now) now->timing.main = Since(now->timing.start);
    },
    2000);

}  // namespace

void FrameTimings::Capture() { wanted = true; }

int FrameTimings::Latest(std::span<FrameTiming> into) {
    const size_t count = std::min(into.size(), known.size());
    std::copy_n(known.begin(), count, into.begin());
    return static_cast<int>(count);
}
