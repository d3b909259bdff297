/*
 * Keeps game time, unscaled time, real time and the date in one shared state, which Time reads and
 * Clocks moves. BeginFrame comes first in a frame; then BeginStep is called until it returns
 * false, each true standing for one physics step. While a step runs, Now and Delta answer with the
 * step's time instead of the frame's. Driven by hand, real time and the date come from the state
 * and not from the system.
 */
#include "engine/time/clock.h"

#include <ctime>

namespace {

using SteadyClock = std::chrono::steady_clock;
constexpr int64_t kTicksPerSecond = 10'000'000;
constexpr int64_t kUnixEpoch = 621'355'968'000'000'000;  // 1970 in ticks

struct State {
    double now = 0, unscaledNow = 0, real = 0;
    float delta = 0, unscaledDelta = 0;
    int64_t utcTicks = 0;
    int frame = 0;

    float scale = 1, physicsDelta = 0.02f, longestDelta = 0.1f;
    int targetFrameRate = -1;

    double physicsNow = 0;  // how far the physics steps have come
    bool inStep = false;

    double byHand = 0;      // seconds a frame
    SteadyClock::time_point began = SteadyClock::now(), frameBegan = began;
} state;

int64_t SystemTicks() {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return kUnixEpoch + std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, kTicksPerSecond>>>(now).count();
}

}  // namespace

double Time::Now() { return state.inStep ? state.physicsNow : state.now; }
float Time::Delta() { return state.inStep ? state.physicsDelta : state.delta; }
double Time::UnscaledNow() { return state.unscaledNow; }
float Time::UnscaledDelta() { return state.unscaledDelta; }

double Time::Real() {
    if (state.byHand > 0) return state.real;
    return std::chrono::duration<double>(SteadyClock::now() - state.began).count();
}

int64_t Time::UtcTicks() { return state.byHand > 0 ? state.utcTicks : SystemTicks(); }

// Asks for the offset at the moment that UtcTicks tells, so a date set by hand gets the summer or
// winter time of its own day. One hour east of UTC gives 3600 s, or 36,000,000,000 ticks.
int64_t Time::LocalOffsetTicks() {
    std::time_t seconds = static_cast<std::time_t>((UtcTicks() - kUnixEpoch) / kTicksPerSecond);
    std::tm local{};
    localtime_r(&seconds, &local);
    return local.tm_gmtoff * kTicksPerSecond;
}

int Time::Frame() { return state.frame; }
float Time::Scale() { return state.scale; }
// A negative scale counts as 0, so game time never runs backwards.
void Time::SetScale(float scale) { state.scale = std::max(0.f, scale); }
float Time::PhysicsDelta() { return state.physicsDelta; }
// The lower limit keeps the steps finite: with a length of 0, BeginStep would never catch up with
// game time.
void Time::SetPhysicsDelta(float seconds) { state.physicsDelta = std::max(0.0001f, seconds); }
float Time::LongestDelta() { return state.longestDelta; }
void Time::SetLongestDelta(float seconds) { state.longestDelta = std::max(0.0001f, seconds); }
int Time::TargetFrameRate() { return state.targetFrameRate; }
void Time::SetTargetFrameRate(int perSecond) { state.targetFrameRate = perSecond; }

void Clocks::DriveByHand(double secondsPerFrame) {
    // Date and real time are taken over before the mode changes, because both functions answer by
    // the old mode until then. Real time is rounded up to a full second only on entering, say from
    // 3.2 to 4; a later change of the frame length leaves it alone.
    state.utcTicks = Time::UtcTicks();
    state.real = DrivenByHand() ? Time::Real() : std::ceil(Time::Real());  // however long the start took
    state.byHand = secondsPerFrame;
}

bool Clocks::DrivenByHand() { return state.byHand > 0; }
void Clocks::SetDate(int64_t utcTicks) { state.utcTicks = utcTicks; }

void Clocks::BeginFrame() {
    ++state.frame;
    double passed = state.byHand;
    if (state.byHand > 0) {
        state.real += passed;
        // Rounds to the nearest tick: a sixtieth of a second is 166,666.67 ticks and counts as
        // 166,667.
        state.utcTicks += static_cast<int64_t>(passed * kTicksPerSecond + 0.5);
    } else {
        auto now = SteadyClock::now();
        passed = std::chrono::duration<double>(now - state.frameBegan).count();
        state.frameBegan = now;
    }
    state.unscaledDelta = static_cast<float>(passed);
    state.unscaledNow += passed;
    // The limit comes before the scale: a frame of 0.5 s at scale 2 moves game time by 0.1 * 2 =
    // 0.2 s. Unscaled time above takes the full 0.5 s.
    double scaled = std::min(passed, static_cast<double>(state.longestDelta)) * state.scale;
    state.delta = static_cast<float>(scaled);
    state.now += scaled;
}

// With steps of 0.02 s and game time at 0.05, two steps run and the third call returns false. The
// remaining 0.01 s is not lost, as physics time stays at 0.04 until the next frame.
bool Clocks::BeginStep() {
    // A hair of tolerance: a step due exactly now must not wait for the next frame because of rounding.
    state.inStep = state.scale > 0 && state.physicsNow + state.physicsDelta <= state.now + 1e-9;
    if (state.inStep) state.physicsNow += state.physicsDelta;
    return state.inStep;
}

// Needed when a loop over the steps stops before BeginStep returns false; Time would otherwise go
// on telling the step's time.
void Clocks::EndSteps() { state.inStep = false; }

// Counts from the beginning of the frame, so the work already done is part of the wait: at a rate
// of 50, a frame that took 12 ms sleeps for 8 more. If the time is already over, it returns at
// once.
void Clocks::SleepUntilNextFrame(double rate) {
    if (state.byHand > 0 || rate <= 0) return;
    std::this_thread::sleep_until(state.frameBegan + std::chrono::duration_cast<SteadyClock::duration>(
                                                         std::chrono::duration<double>(1.0 / rate)));
}

// A new State also takes a new beginning for real time and puts scale, limits and frame rate back
// to their defaults.
void Clocks::Reset() { state = State(); }
