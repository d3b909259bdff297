/*
 * Shares frames out among arms and credits each time to the arm that it belongs to. MeasureBlocks
 * keeps the schedule and calls back on a switch, a frame, a timing and a full window; Measure and
 * MeasureArms supply these callbacks and do the adding up. Since times are known only later, a
 * ring of recent blocks tells what an earlier frame was drawn for.
 */
#include "bench/flight/bench_flight.h"
#include "bench/knobs/low_knobs.h"
#include "graphics/quality/camera_motion_blur_runtime.h"

std::optional<FrameTiming> BenchFlight::NewTiming() {
    FrameTimings::Capture();
    FrameTiming latest;
    // The same timing can be the latest for several frames; its start stamp keeps it from being
    // counted twice.
    if (FrameTimings::Latest({&latest, 1}) < 1 || std::exchange(lastTimingStamp, latest.start) == latest.start) return {};
    return latest;
}

// The arms take turns, a block of frames each, so that heat and the road touch all of them alike.
Routine BenchFlight::MeasureBlocks(double seconds, int armCount, Measuring measuring) {
    // Clears the arms to -1, so late timings of frames from before the measurement belong to no
    // arm.
    history.fill({});
    current = {0, 0};
    measuring.onSwitch(0);
    const double end = Time::UnscaledNow() + seconds;
    double windowStart = Time::UnscaledNow();
    float windowFrom = travelled;
    do {
        co_await NextFrame();
        // The delta known now is the length of the frame before, hence one frame back.
        if (History(1).arm >= 0) measuring.onFrame(History(1));
        // With GpuLag at 4, a time that arrives in frame 100 goes to the block of frame 96. The
        // ring reaches back 64 frames; a longer lag would find a newer frame's block.
        if (const auto timing = NewTiming()) measuring.onTiming(*timing, History(config.GpuLag));
        if (++current.frame >= config.BlockFrames) {
            current = {(current.arm + 1) % armCount, 0};
            measuring.onSwitch(current.arm);
        }
        History(0) = current;
        if (Time::UnscaledNow() - windowStart >= config.WindowSeconds) {
            // Wrapped twice for windows across the end: on 1000 m, from 980 to 20, the way is 40
            // and the middle 1000, which is 0.
            measuring.onWindow(path.Wrap(windowFrom + path.Wrap(travelled - windowFrom) / 2));
            windowStart = Time::UnscaledNow(), windowFrom = travelled;
        }
    } while (Time::UnscaledNow() < end);
}

Routine BenchFlight::Measure(double seconds, ArmStats& total, std::function<void(const ArmStats&, float middle)> onWindow,
                             std::vector<Phase>* lagProfile) {
    using Blur = CameraMotionBlurRuntime;
    const double capMs = FrameBudget(Bench::TargetFrameRate);
    ArmStats window;
    Measuring measuring;
    measuring.onSwitch = [](int arm) { Blur::ProbeSuppressed = arm == 0; };
    measuring.onFrame = [&](const Block& of) {
        for (ArmStats* stats : {&total, &window}) {
            if (IsSettled(of)) stats->Add(of.arm == 1, Time::UnscaledDelta(), capMs);
            // Not limited to settled frames, unlike the times. A negative value means unknown and
            // is left out.
            if (Blur::LastSceneOnBackbuffer >= 0) stats->AddInter(of.arm == 1, Blur::LastSceneOnBackbuffer == 0);
        }
    };
    measuring.onTiming = [&](const FrameTiming& timing, const Block& of) {
        if (timing.gpu <= 0) return;
        ++total.GpuSamples;
        for (ArmStats* stats : {&total, &window})
            if (IsSettled(of)) stats->AddTiming(of.arm == 1, timing.gpu, timing.main - timing.presentWait, timing.render);
        if (!lagProfile) return;
        // Filed under the phase in which the time arrived, not the one it was drawn in, so the
        // delay after a switch can be read from it. Needs two blocks' worth of entries: with 12
        // frames a block, arm 1 at frame 3 is entry 15.
        Phase& phase = lagProfile->at(static_cast<size_t>(current.arm * config.BlockFrames + current.frame));
        phase.gpuSum += timing.gpu, ++phase.count;
    };
    measuring.onWindow = [&](float middle) {
        if (onWindow) onWindow(window, middle);
        window = {};
    };
    co_await MeasureBlocks(seconds, 2, measuring);
    Blur::ProbeSuppressed = false;
}

Routine BenchFlight::MeasureArms(double seconds, const List<BenchArmSpec>& specs, List<ArmAcc>& total,
                                 std::function<void(const List<ArmAcc>&, float middle)> onWindow) {
    const double capMs = FrameBudget(Bench::TargetFrameRate);
    List<ArmAcc> window(specs.size());
    Measuring measuring;
    measuring.onSwitch = [&](int arm) { arms.ApplyArmSpec(specs[arm]); };
    measuring.onFrame = [&](const Block& of) {
        if (IsSettled(of))
            for (List<ArmAcc>* all : {&total, &window}) (*all)[of.arm].AddFrame(Time::UnscaledDelta(), capMs);
        // Once a block, at its first settled frame.
        if (current.frame == config.SettleFrames && LowKnobs::SandbagMode >= 0) LowKnobs::SampleSandbags();
    };
    measuring.onTiming = [&](const FrameTiming& timing, const Block& of) {
        if (timing.gpu > 0 && IsSettled(of))
            for (List<ArmAcc>* all : {&total, &window}) (*all)[of.arm].AddGpu(timing.gpu);
    };
    measuring.onWindow = [&](float middle) {
        onWindow(window, middle);
        window.assign(specs.size(), {});
    };
    co_await MeasureBlocks(seconds, specs.Count(), measuring);
}
