#include "bench/run/arm_cycle.h"

#include "bench/camera_motion_blur_bench.h"
#include "engine/text/words.h"

ArmCycle::ArmCycle(const std::string& spec, float block, float settle, int settleFrames, double now)
    : candidates(Split(spec, "|")), block(block), settle(settle), settleFrames(settleFrames) {
    BenchLog("ABKNOBS arms=base|{0} block={1:0} settle={2:0} settleFrames={3}", spec, block, settle, settleFrames);
    Next(now);
}

std::string ArmCycle::NextArm() {
    const int count = candidates.Count();
    if (++index == 2 * count) {
        index = 0;
        ++cycle;
    }
    if (index % 2 == 0) return "base";
    return candidates[cycle % 2 == 0 ? index / 2 : count - 1 - index / 2];
}

void ArmCycle::Next(double now) {
    arm = NextArm();
    baseline.Restore();
    if (arm != "base") LowKnobs::Apply(arm);
    blockStart = now;
    blockFrame = Time::Frame();
    ++blockNo;
    settled = settle <= 0 && settleFrames < 1;
    Label();
    BenchLog("KNOBS arm={0} block={1} cycle={2} thermal={3} {4}", arm, blockNo, cycle, CameraMotionBlurBench::ThermalState(),
             LowKnobs::Readback());
}

void ArmCycle::Label() { CameraMotionBlurBench::CurrentArm = Format("{0}#{1}", settled ? arm : "settle", blockNo); }

void ArmCycle::Tick(double now) {
    if (!settled && now - blockStart >= settle && Time::Frame() - blockFrame >= settleFrames) {
        settled = true;
        Label();
    }
    if (now - blockStart >= block) Next(now);
}

void ArmCycle::End() {
    baseline.Restore();
    CameraMotionBlurBench::CurrentArm.clear();
    BenchLog("ABKNOBS end cycles={0} {1}", cycle, LowKnobs::Readback());
}

List<std::string> ArmCycle::CarPaintArms(const std::string& spec) {
    List<std::string> arms;
    for (const std::string& candidate : Split(spec, "|")) {
        std::optional<std::string> paint;
        LowKnobs::SplitCarPaint(candidate, paint);
        if (paint && !arms.Contains(*paint)) arms.push_back(*paint);
    }
    return arms;
}
