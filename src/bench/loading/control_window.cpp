/*
 * Gathers frame statistics from the end of loading through the intro to the first seconds of
 * control. Open starts a new count; Frame sorts each frame into intro or control, matches late
 * timings to long intro frames and decides whether the window stays open. OnIntro and OnControl
 * keep only the first moment until ForgetRace clears it.
 */
#include "bench/loading/control_window.h"

#include "engine/text/words.h"

void ControlWindow::IntroHitch::Match(const FrameTiming& timing) {
    const double error = std::abs(timing.frame - Dt);
    // The fit must beat the last one and lie within 5 ms or a fifth of the frame: for 60 ms that
    // is 12 ms.
    if (error >= Err || error > std::max(5.0, 0.2 * Dt)) return;
    Err = error;
    Main = timing.main - timing.presentWait;
    Gpu = timing.gpu;
    Rend = timing.render;
}

std::string ControlWindow::IntroHitch::ToText() const {
    // A GPU time of 0 counts as unknown, but 0 is a valid figure for the other two.
    const auto figure = [](double ms, bool known) { return known ? ::ToText(ms, "0.0") : "na"; };
    return Format("{0:0}:{1:0}/{2}/{3}/{4}", AtMs, Dt, figure(Main, Main >= 0), figure(Gpu, Gpu > 0), figure(Rend, Rend >= 0));
}

void ControlWindow::Open(double readyAt) {
    const ControlWindow before = std::exchange(*this, {});
    open = true;
    ready = readyAt;
    // Intro and control may have begun before the window opened, so their moments outlive the
    // reset.
    introAt = before.introAt;
    controlAt = before.controlAt;
    newestTiming = before.newestTiming;
}

void ControlWindow::OnIntro(double now) {
    if (introAt < 0) introAt = now;
}
void ControlWindow::OnControl(double now) {
    if (controlAt < 0) controlAt = now;
}

void ControlWindow::Frame(double now, double ms) {
    // A frame counts by its start: one of 60 ms that ends 30 ms after control began is still
    // intro.
    const bool isIntro = !HasControl() || now - ms / 1000 < controlAt;
    if (isIntro) IntroFrame(now, ms);
    else ControlFrame(now, ms);
    IntroTimings();
    open = HasControl() ? now - controlAt <= ControlWindowSeconds : now - ready <= IntroTimeout;
}

void ControlWindow::IntroFrame(double now, double ms) {
    ++introFrames;
    introMax = std::max(introMax, ms);
    if (ms <= 50) return;
    ++introN50;
    // Later hitches are counted but not kept. The moment is the frame's start: 80 ms ending at 3 s
    // gives 2920.
    if (introHitches.Count() < IntroHitchMax)
        introHitches.push_back({.AtMs = (now - ready) * 1000 - ms, .Dt = ms, .Frame = Time::Frame()});
}

void ControlWindow::ControlFrame(double now, double ms) {
    if (now - controlAt > ControlWindowSeconds) return;
    ++winFrames;
    if (ms > 50) ++winN50;
    if (ms > 100) ++winN100;
    if (ms <= winMax) return;
    winMax = ms;
    winMaxAt = now - controlAt;
}

void ControlWindow::IntroTimings() {
    std::array<FrameTiming, 8> timings;
    FrameTimings::Capture();
    const int count = FrameTimings::Latest(timings);
    uint64_t newest = newestTiming;
    for (const FrameTiming& timing : std::span(timings).first(static_cast<size_t>(count))) {
        // Compared with the old mark and not with newest, so the order of the timings does not
        // matter.
        if (timing.start <= newestTiming) continue;
        newest = std::max(newest, timing.start);
        for (IntroHitch& hitch : introHitches)
            if (Time::Frame() - hitch.Frame <= IntroTimingFrames) hitch.Match(timing);
    }
    newestTiming = newest;
}

std::string ControlWindow::SinceReady(double moment) const { return moment < 0 ? "-1" : ToText((moment - ready) * 1000, "0"); }

std::string ControlWindow::FrameText() const {
    return Format(
        "introMs={0} controlMs={1} introFrames={2} introN50={3} introMaxMs={4:0} win={5:0} winFrames={6} n50={7} n100={8} "
        "maxMs={9:0} maxAtS={10:0.00}",
        SinceReady(introAt), SinceReady(controlAt), introFrames, introN50, introMax, ControlWindowSeconds, winFrames, winN50,
        winN100, winMax, winMaxAt);
}

std::string ControlWindow::HitchText() const {
    List<std::string> texts;
    for (const IntroHitch& hitch : introHitches) texts.push_back(hitch.ToText());
    return "introFrames50=[" + Join(texts, ",") + "]";
}
