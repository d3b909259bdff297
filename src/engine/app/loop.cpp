#include "engine/app/loop.h"

#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/platform/window.h"
#include "engine/routines/jobs.h"
#include "engine/time/clock.h"

Event<> Loop::OnQuit;
Event<bool> Loop::OnPause;
Event<bool> Loop::OnFocus;
Event<> Loop::OnLowMemory;

namespace {

bool quitting = false;
bool askedToQuit = false;
int holds = 0;
double heldFor = 0;  // s
bool isMinimised = false, hasFocus = true;  // a window that never hears of the focus has it

void Guarded(const std::function<void()>& part) {
    try {
        part();
    } catch (const std::exception& error) {
        LogError(std::string("A part of the frame failed: ") + error.what());
    }
}

struct Part {
    int order;
    std::function<void()> function;
};
template <class Key>
class Parts {
public:
    void Add(Key key, int order, std::function<void()> function) {
        auto& row = rows[key];
        auto at = std::upper_bound(row.begin(), row.end(), order, [](int o, const Part& part) { return o < part.order; });
        row.insert(at, {order, std::move(function)});
    }
    void Run(Key key) {
        for (Part& part : rows[key]) Guarded(part.function);
    }

private:
    std::map<Key, std::vector<Part>> rows;
};

Parts<Phase>& Phases() {
    static auto& parts = *new Parts<Phase>;
    return parts;
}
Parts<StartMoment>& Moments() {
    static auto& parts = *new Parts<StartMoment>;
    return parts;
}

// Also while the machine sleeps, which stops the clock of the frames.
double SinceBoot() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

// Whoever wakes his machine, or a program that was stopped, finds the game as after a pause.
void PauseAfterSleep() {
    constexpr double kSleep = 10;  // s
    static double latest = SinceBoot();
    const double now = SinceBoot(), passed = now - std::exchange(latest, now);
    if (passed < kSleep || Clocks::DrivenByHand()) return;
    Loop::OnPause(true);
    Loop::OnPause(false);
}
const Loop::Part pauseAfterSleep(Phase::Input, PauseAfterSleep);

const AtStart listen(StartMoment::ResetStatics, [] {
    Loop::OnPause += [](bool paused) { isMinimised = paused; };
    Loop::OnFocus += [](bool focused) { hasFocus = focused; };
});

}  // namespace

Loop::Part::Part(Phase phase, std::function<void()> function, int order) { Phases().Add(phase, order, std::move(function)); }
AtStart::AtStart(StartMoment moment, std::function<void()> function, int order) { Moments().Add(moment, order, std::move(function)); }
void AtStart::Run(StartMoment moment) { Moments().Run(moment); }

void Loop::RunFrame() {
    Clocks::BeginFrame();
    Phases().Run(Phase::Input);
    Guarded(&Scenes::Continue);
    Guarded(&Assets::Continue);
    FrameHooks::Start();

    while (Clocks::BeginStep()) {
        Phases().Run(Phase::BeforeStep);
        FrameHooks::FixedUpdate();
        Phases().Run(Phase::Solver);
        Routines::AfterPhysicsStep();
    }
    Clocks::EndSteps();
    Phases().Run(Phase::AfterSteps);

    FrameHooks::Update();
    Routines::AfterUpdates();
    RunFinishedWork();
    Phases().Run(Phase::Animation);
    FrameHooks::LateUpdate();
    Routines::AfterLateUpdates();
    Guarded(&Life::EndDelayed);

    Phases().Run(Phase::Cameras);
    Phases().Run(Phase::Picture);
    Phases().Run(Phase::Sound);

    Routines::AtEndOfFrame();
    Phases().Run(Phase::EndOfFrame);
    if (Lifetimes::AnyEnded()) {
        FrameHooks::RemoveEnded();
        Lifetimes::ReturnMemory();
    }
    Phases().Run(Phase::Flush);
}

void Loop::DrawPicture() { Phases().Run(Phase::Picture); }

void Loop::Run(double seconds) {
    const double end = Time::UnscaledNow() + seconds;
    while (!quitting) {
        RunFrame();
        Clocks::SleepUntilNextFrame(Window::MostFramesPerSecond());
        if (askedToQuit) heldFor += std::min(Time::UnscaledDelta(), Time::LongestDelta());  // nothing is settled in a stall
        if (askedToQuit || (seconds > 0 && Time::UnscaledNow() >= end)) Quit();
    }
}

Loop::Hold::Hold() { ++holds; }
Loop::Hold::~Hold() { --holds; }

void Loop::Quit() {
    constexpr double kLongestHold = 5;  // s
    askedToQuit = true;
    if (holds > 0 && heldFor < kLongestHold) return;  // Run asks again after each frame
    if (std::exchange(quitting, true)) return;
    try {
        OnQuit();
    } catch (const std::exception& error) {
        LogError(std::string("A listener to the end of the game failed: ") + error.what());
    }
}

bool Loop::IsQuitting() { return quitting; }
bool Loop::IsInFront() { return !isMinimised && hasFocus; }

void Loop::End() {
    Phases().Run(Phase::Flush);
    Routines::StopEverything();
    Scenes::EndAll();
    DropFinishedWork();
    FrameHooks::RemoveEnded();
    Lifetimes::ReturnMemory();
    Phases().Run(Phase::Flush);
}
